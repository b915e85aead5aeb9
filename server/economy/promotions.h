#pragma once
#include "server/backend/account.h"

// Notes the purchase of a promotion's bundle. False when the player has bought it before, or his time for it
// is over. True for every item that no promotion sells.
[[nodiscard]] bool TakePromotion(Account& account, const std::string& itemId, UnixTime now);
