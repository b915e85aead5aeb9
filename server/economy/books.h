#pragma once
#include "protocol/player/currency.h"
#include "protocol/player/record_keys.h"
#include "server/backend/account.h"

// What the functions of the economy share.

constexpr int refused = 2;  // the Status, where a function has no other

constexpr UnixTime second = 1000;
constexpr UnixTime minute = 60 * second;
constexpr UnixTime hour = 60 * minute;

// The game's clock may be a little ahead of ours.
constexpr bool IsDue(UnixTime time, UnixTime now) { return time <= now + second; }

int AvatarLevel(const ItemInstance& avatar);
// Adds pieces of an item of the catalogue, and answers the instance as the game wants it.
ItemInstance Grant(Account& account, const std::string& itemId, int64_t count);
// The same for several, with one instance for each id.
using ItemCounts = std::vector<std::pair<std::string, int>>;
std::vector<ItemInstance> Grant(Account& account, const ItemCounts& counts);

// A record of the account, or an empty one.
template <class Record>
Record StoredRecord(const Account& account, const char* key) {
    return account.Record<Record>(key).value_or(Record{});
}
