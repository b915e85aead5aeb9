#pragma once
#include "server/backend/account.h"

// A season is a week from Monday at 00:00 UTC. They count from 0, in the server's first one.
namespace Seasons {
void NoteServerStart(Database& db, UnixTime now);
int At(Database& db, UnixTime time);
UnixTime NextTurn(UnixTime now);
}  // namespace Seasons
