#pragma once
#include <optional>
#include <string>
#include <string_view>

class Database;
struct ServerTransaction;

struct Dispatched {
    std::string id;
    std::string answer;
};

// Reads one message, runs its call whole or not at all, and stores the answer. None for bytes that are no
// message. Throws only when the database can't go on.
std::optional<Dispatched> Dispatch(ServerTransaction& transaction, std::string_view message);

// What a message of this id gets from now on, also when it has never come: its call doesn't run. Throws a
// Refusal when no message can have that id, or another one has it.
void StoreAnswer(Database& db, int64_t account, std::string_view id, std::string_view call,
                 std::string_view answer);

std::string ScriptErrorAnswer(std::string_view id, std::string what);
