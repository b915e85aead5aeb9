#pragma once

class Arena;
class UserProfile;

// Whether the player has a ball and the fee for a duel there. If not, a floating text tells him what he
// lacks.
bool CheckDuelEntry(const UserProfile& profile, const Arena& arena);
