#pragma once
#include "trials/monkey/diary.h"

class Account;

// What a player has, and by which figures he plays, by name.
namespace Statement {
Diary::Notes OfGame();  // as he sees it; he must be logged in
Diary::Notes OfServer(const Account& account);

std::vector<std::string> Compare(const Diary::Notes& shown, const Diary::Notes& booked);  // the faults
}  // namespace Statement
