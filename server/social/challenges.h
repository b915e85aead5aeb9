#pragma once
#include <string_view>

class Account;

void RemoveChallenge(const Account& account, std::string_view otherId);  // whichever of the two made it
