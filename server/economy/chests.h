#pragma once
#include "protocol/player/chests.h"
#include "server/backend/account.h"

struct ArenaData;

// What a duel brings the player's chests.

// Puts a chest of the arena into the first free slot. None when all are full.
std::optional<ChestSlotData> AwardChest(Account& account, const ArenaData& arena);
void CountForBrickChest(Account& account, int bricks, UnixTime now);
