#pragma once
#include "base/event.h"

// The step of a mission's turn in which its bricks advance.
class GameplayStateMoveObjectsPVE {
public:
    static inline Event<> OnBlocksStartMoving;
};
