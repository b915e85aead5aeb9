#pragma once
#include "base/event.h"

class PlayerController;

// At the health bars of a duel.
struct Skulls {
    int kept = 0;     // came true
    int untrue = 0;   // he lived on
    int missing = 0;  // he fell to bricks or shots, and not every frame had one
};

// Holds them against what comes of them. A skull speaks of the board as it is: whoever has one in his enemy's
// turn must fall at its end, unless a ball or a skill changes something.
class SkullCheck : public Referable {
public:
    explicit SkullCheck(Skulls& found);

    void LookAtFrame();

private:
    Skulls& _found;
    bool _hasSkull[2]{};  // the lower player, the upper one
    const PlayerController* _threatened = nullptr;
    bool _isMoving = false, _wasSeen = false, _wasMissed = false;

    void BeginAnew();
    void Judge();
};
