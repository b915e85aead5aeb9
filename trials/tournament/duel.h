#pragma once
#include "trials/tournament/aim.h"
#include "trials/tournament/skull_check.h"

// Plain data: other processes write how a duel went.

struct Contestant {
    static constexpr int gamesBot = -1;

    Aim aim;
    int avatar;  // in the configuration's list; or the game equips its bot

    double score = 0;                                         // a draw counts half
    int health = 1;                                           // when it is full
    int volleys = 0, broken = 0;                              // bricks, by balls
    int toBricks = 0, toBullets = 0, toSkill = 0, drops = 0;  // health lost, also to sudden death
    int arrivals = 0;                                         // of enemy bricks
    double lastBlow = 0, worstSkill = 0;                      // shares of his full health
};

struct Duel {
    static constexpr int lesson = -1;  // a new player's first duel, in place of an arena

    Contestant first, second;
    bool firstIsOnTop;
    int pairing, arena, level;  // from 0

    bool hasEnded = false, isDraw = false, suddenDeath = false, firstStarted = false;
    double seconds = 0;  // without the time to aim
    int turns = 0;
    double bricksOnBoard = 0;  // before a volley, on average
    int firstArrival = 0;      // the round in which a brick first took health, or the last one
    Skulls skulls;

    bool IsLesson() const { return arena == lesson; }
    void Play(int seed);
};

double MeasureAiming();  // seconds that the bot's aim takes, on average
