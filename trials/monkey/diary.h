#pragma once
#include <algorithm>
#include <cstdint>
#include <map>
#include <string>
#include <vector>
#include "base/describe.h"
#include "protocol/player/duels.h"

// What is asked of one seed.
struct Plan {
    int seed = 1;
    double seconds = 0;     // of the game's time, in all
    bool isOneRun = false;  // the program is never ended, and its memory is weighed
    bool isPair = false;    // two games, which seek each other
    bool isHasty = false;   // he taps everything two or three times, on a good line
    bool tellsAll = false;  // every deed and every line of the log
    std::string folder;     // for the game's data and the server's

    std::string DiaryFile() const { return folder + "/diary.json"; }
    // For the chance in one run or seat. It wraps around, so any seed will do.
    int SeedOf(int part) const { return int(uint32_t(seed) * 1000u + uint32_t(part)); }
};

// One that a player was shown, and that the server must have booked by his next login.
struct ShownResult {
    std::string account;
    int64_t duel = 0;  // the server's name for it, or else
    std::string level;
    int result = 0;  // a MatchResult, or the mission's stars
    BOOST_DESCRIBE_CLASS(ShownResult, (), (account, duel, level, result), (), ())
};

// The host has closed an arena, by the server's clock.
struct Closure {
    std::string arena;
    int64_t time = 0;  // Unix milliseconds
    BOOST_DESCRIBE_CLASS(Closure, (), (arena, time), (), ())
};

// What outlasts a run of the program: each run is a process, which hands this to the next.
struct Diary {
    using Counts = std::map<std::string, int>;
    using Notes = std::map<std::string, std::string>;

    int runs = 0;
    double played = 0;    // seconds
    int64_t clock = 0;    // ticks of the device's clock
    int trace = 0;        // a digest of all that happened: equal in a replay
    Notes belongings;     // what the next run must find again
    std::string account;  // of the last start
    bool mayChangeAccount = false;
    std::vector<ShownResult> results;
    std::vector<ShownResult> unfinished;  // the duel under way: whoever leaves it has lost it
    Counts taps, views;                   // taps by button, and by menu or popup
    Counts calls;                         // to the server
    Counts counts;                        // of deeds, and what came of them
    std::vector<int> kibibytes;           // alive at each weighing
    std::vector<std::string> faults;
    // The ids of what the server has booked: what no screen has told yet, by account, and what was told.
    std::map<std::string, std::vector<std::string>> untold;
    std::vector<std::string> told;
    std::vector<Closure> closures;  // also of arenas that are open again
    bool isStuck = false;

    // Then nobody wins it.
    bool HasClosedArenaDuring(const GameLog& duel) const {
        return std::ranges::any_of(closures, [&](const Closure& closure) {
            return closure.arena == duel.ArenaId && duel.StartTimeEpoch <= closure.time &&
                   closure.time <= duel.EndTimeEpoch;
        });
    }

    BOOST_DESCRIBE_CLASS(Diary, (),
                         (runs, played, clock, trace, belongings, account, mayChangeAccount, results,
                          unfinished, taps, views, calls, counts, kibibytes, faults, untold, told, closures,
                          isStuck),
                         (), ())
};
