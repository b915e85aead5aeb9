#pragma once
#include <optional>
#include <string>
#include "protocol/player/chests.h"

// What an answer of the server has brought the player. A defeat takes trophies.
struct Grant : ChestReward {
    int Trophies = 0;
    std::string ChestId;  // of a chest that now lies in one of his slots
};

// A grant that is booked, and that no screen has told him. The menu does it once he can read it there, which
// may take a match, a login or a reload.
struct Untold {
    std::string Reason, About;  // the key of a text in GUI.csv, and whom or what that names
    Grant Brought;

    static void Add(Untold grant);
    static std::optional<Untold> Take();  // the oldest one of the player who is logged in: once
};
