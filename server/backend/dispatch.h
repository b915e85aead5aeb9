#pragma once
#include <optional>
#include <string>
#include <string_view>

struct ServerTransaction;

struct Dispatched {
    std::string id;
    std::string answer;
};

// Reads one message, runs its call whole or not at all, and stores the answer. None for bytes that are no
// message. Throws only when the database can't go on.
std::optional<Dispatched> Dispatch(ServerTransaction& transaction, std::string_view message);

std::string ScriptErrorAnswer(std::string_view id, std::string what);
