#pragma once
#include "base/event.h"
#include "pvp/online/sync.h"

namespace rooms {
struct Message;
}

// Where an interrupted duel rests, just before a shot, until both players go on from one snapshot.
class GameplayStateReconnect : public GameplayStateSync {
public:
    static constexpr float ReconnectTime = 40;  // seconds

    // Whose line is down. Either of the two replaces all popups by its own; they may follow each other in any
    // order, also before the duel has begun.
    static inline Event<> onDisconnected, onOpponentDisconnected;
    // Every frame: seconds left. All of them, and once, when the line is back and play has still to go on.
    static inline Event<float> onDisconnectedTimer, onOpponentDisconnectedTimer;
    // Play goes on, and any number may have changed. Raised is the one that answers the last of the two
    // above.
    static inline Event<> onReconnected, onOpponentReconnected;

    void OnEnter() override;
    void OnExit() override;

private:
    Routine Rest();
    void Judge();
    void OnPropertiesChanged(const rooms::Message& event);
    void GoOn();

    BOOST_DESCRIBE_CLASS(GameplayStateReconnect, (GameplayStateSync), (), (), ())
};
