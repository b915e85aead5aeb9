#pragma once
#include "server/backend/account.h"

// Lives, chests, the quest and promotions run from a stored time on. A clock that was ahead for an evening
// leaves one that lies in the future. Such a wait begins now, so that nobody waits longer than one period.
void SetWaitsRight(Account& account, UnixTime now);
