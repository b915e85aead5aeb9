#pragma once
#include "engine/app/per_run.h"

// How the running match is played. Whoever finds the opponent says so; the board and its pictures only ask.
struct MatchMode {
    static inline PerRun<bool> isOnline = false;    // a person plays on the other side
    static inline PerRun<bool> isRotated = false;   // the player of this device sits at the top
    static inline PerRun<bool> inTestMode = false;  // the level editor tries a level
};
