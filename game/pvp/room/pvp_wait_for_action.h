#pragma once
#include <cstdint>
#include <functional>
#include "base/ref.h"

class ZelmotGameClient;

// A handshake: each player shows what he wants, and it happens when both show the same.
class PVPWaitForAction : public Referable {
public:
    enum class Action : uint8_t { None, Rematch, ReadyForGame };

    explicit PVPWaitForAction(ZelmotGameClient& client);

    void SetAndWait(Action action, std::function<void()> onComplete);
    Action Awaited() const { return _action; }
    void Complete();  // without the other

private:
    ZelmotGameClient& _client;
    Action _action = Action::None;
    std::function<void()> _onActionComplete;

    void Check();
};
