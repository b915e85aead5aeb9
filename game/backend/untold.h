#pragma once
#include <optional>
#include <string>
#include "protocol/player/chests.h"

// What an answer of the server has brought the player. A defeat takes trophies.
struct Grant : ChestReward {
    int Trophies = 0;
    std::string ChestId;  // of a chest that now lies in one of his slots

    BOOST_DESCRIBE_CLASS(Grant, (ChestReward), (Trophies, ChestId), (), ())
};

// What the server has booked for the player, or why it has booked no duel, and nobody has told him yet.
// Whoever hears of it notes it at once, and the screen that tells it strikes it out. The menu tells what is
// left, which may take a match, a login or a restart: the notes are on the disk, for their server and
// account.
struct Untold {
    std::string Reason, About = {};  // the key of a text in GUI.csv, and whom or what that names
    Grant Brought = {};
    std::string Id = {};  // of the message that has brought it. Else by what it brought: two alike read alike

    static void Note(Untold grant);
    static void StrikeOut(const std::string& id);
    static void StrikeOut(const ChestReward& shown);
    static std::optional<Untold> Oldest();

    BOOST_DESCRIBE_CLASS(Untold, (), (Reason, About, Brought, Id), (), ())
};
