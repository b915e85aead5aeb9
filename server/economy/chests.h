#pragma once
#include "protocol/player/chests.h"
#include "server/economy/books.h"

struct ArenaData;

// What a duel brings the player's chests.

constexpr UnixTime brickChestPause = 24 * hour;

// Puts a chest of the arena into the first free slot. None when all are full.
std::optional<ChestSlotData> AwardChest(Account& account, const ArenaData& arena);
void CountForBrickChest(Account& account, int bricks, UnixTime now);
