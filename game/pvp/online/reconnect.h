#pragma once
#include "base/event.h"

// Where a duel rests while a line is down.
class GameplayStateReconnect {
public:
    static constexpr float ReconnectTime = 40;  // seconds

    // Whose line is down. Either of the two replaces all popups by its own; they may follow each other in any
    // order, also before the duel has begun.
    static inline Event<> onDisconnected, onOpponentDisconnected;
    static inline Event<float> onDisconnectedTimer, onOpponentDisconnectedTimer;  // every frame: seconds left
    // Play goes on, and any number may have changed. Raised is the one that answers the last of the two above.
    static inline Event<> onReconnected, onOpponentReconnected;
};
