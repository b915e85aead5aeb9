#pragma once
#include <string_view>
#include <vector>
#include "server/backend/account.h"

// Friends are direct ones, made by an invitation, and persons who have entered each other's id.

inline constexpr int socialRefusal = 1;  // the Status

bool AreFriends(const Account& account, const Account& other);
bool AreFriends(const Account& account, std::string_view otherId);
std::vector<Account> FriendsOf(const Account& account);

void MakeDirectFriends(const Account& account, const Account& other);
// After it has begun or ended. The chat service hears of it once the call is on disk.
void NoteChangedFriendship(ServerTransaction& transaction, const Account& one, const Account& other);
