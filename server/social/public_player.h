#pragma once
#include "protocol/functions/social.h"
#include "protocol/player/social.h"
#include "server/backend/account.h"

// All that others get to see of a player.
PublicPlayer PublicPlayerOf(const Account& account);
ShortUserInfo ShortInfoOf(const Account& account);  // id, name and avatar

// Friends see this login from now on, and he himself the one before: what they did since is news to him.
void NoteLogin(Account& account, UnixTime now);
