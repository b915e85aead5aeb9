#pragma once
#include "server/backend/account.h"

// An empty battery leaves a clock that shows a time before this program was built.
bool IsKnownToBeWrong(UnixTime now);

// Lives, chests, the quest and promotions run from a stored time on. A clock that was ahead for an evening
// leaves one that lies in the future. Such a wait begins now, so that nobody waits longer than one period.
// Does nothing when it is the present clock that is wrong.
void SetWaitsRight(Account& account, UnixTime now);
