#pragma once
#include <string_view>

class Account;

bool AreFriends(const Account& account, std::string_view otherId);
