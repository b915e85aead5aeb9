#pragma once
#include <string_view>

class Account;
struct GameLog;

bool IsCountedSubquest(std::string_view kind);  // whether duels can fulfil it

// Counts an ended duel for the running quest, if there is one.
void CountForQuest(Account& account, const GameLog& duel, int bricks, int prizeCoins);
