#pragma once
#include "base/event.h"

class PlayerController;

// What a duel against a person tells the screen.
struct OnlineEvents {
    static inline Event<PlayerController*> onNetworkShoot;  // the other player's shot has arrived
};
