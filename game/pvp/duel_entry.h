#pragma once
#include <string>

class Arena;
class UserProfile;

// What the player lacks for a duel there, a ball, the fee or fresh books, in his language. Empty when he can
// play.
std::string WhatDuelLacks(const UserProfile& profile, const Arena& arena);

// Whether he can play. If not, a floating text tells him what he lacks.
bool CheckDuelEntry(const UserProfile& profile, const Arena& arena);
