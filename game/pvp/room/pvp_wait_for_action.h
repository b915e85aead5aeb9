#pragma once
#include <cstdint>
#include <functional>
#include "base/ref.h"

class ZelmotGameClient;

// A handshake: each player shows what he wants, and it happens once the room has seen both wishes. Whoever
// sees them first writes so into the room, and neither goes by his own word alone: his line may be dead.
class PVPWaitForAction : public Referable {
public:
    enum class Action : uint8_t { None, Rematch, ReadyForGame };

    explicit PVPWaitForAction(ZelmotGameClient& client);

    void SetAndWait(Action action, int match, std::function<void()> onComplete);
    Action Awaited() const { return _action; }
    void Complete();  // without the other

private:
    ZelmotGameClient& _client;
    Action _action = Action::None;
    std::string _agreement;  // the room's property that says so
    std::function<void()> _onActionComplete;

    void Check();
};
