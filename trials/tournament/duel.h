#pragma once
#include "trials/tournament/aim.h"

// Plain data: other processes write how a duel went.

struct Contestant {
    static constexpr int gamesBot = -1;

    Aim aim;
    int avatar;  // in the configuration's list; or the game equips its bot

    double score = 0;                                         // a draw counts half
    int volleys = 0, broken = 0;                              // bricks, by balls
    int toBricks = 0, toBullets = 0, toSkill = 0, drops = 0;  // health lost, also to sudden death
};

struct Duel {
    Contestant first, second;
    bool firstIsOnTop;
    int pairing, arena, level;  // from 0

    bool hasEnded = false, isDraw = false, suddenDeath = false, firstStarted = false;
    bool oneBlow = false;  // one brick or skill took all of somebody's health
    double seconds = 0;    // without the time to aim
    int turns = 0;
    double bricksOnBoard = 0;  // before a volley, on average

    void Play(int seed);
};

double MeasureAiming();  // seconds that the bot's aim takes, on average
