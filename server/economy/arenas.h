#pragma once
#include <vector>
#include "protocol/player/duels.h"

class Account;
struct ArenaData;

inline constexpr const char* tutorialArena = "arena_tutorial";
inline constexpr const char* tutorialChest = "Chest_Tutorial";

// A record for every enabled arena in the configuration's order, and behind them those of arenas that are
// gone.
std::vector<ArenaProgress> ArenasOf(const Account& account);
std::vector<const ArenaData*> UnlockedArenas(const Account& account);  // of those that he can choose
int HighestUnlockedTier(const Account& account);
int TierOfTrophies(const Account& account);  // falls with them, while an arena stays unlocked
