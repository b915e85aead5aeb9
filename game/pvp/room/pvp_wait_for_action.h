#pragma once
#include <cstdint>
#include <functional>
#include "base/ref.h"

class ZelmotGameClient;

// A handshake: each player shows what he wants, and it happens once the room has seen both wishes. Whoever
// sees them first writes so into the room, and neither goes by his own word alone: his line may be dead. A
// rematch also waits until the other one knows that it was agreed.
class PVPWaitForAction : public Referable {
public:
    enum class Action : uint8_t { None, Rematch, ReadyForGame };

    explicit PVPWaitForAction(ZelmotGameClient& client);

    void SetAndWait(Action action, int match, std::function<void()> onComplete);
    // In every frame, once all that has arrived is read: of what a machine finds when it wakes up, only the
    // last word on a rematch still holds.
    void Update();
    Action Awaited() const { return _action; }
    bool IsAgreed() const;  // as far as he has heard
    void Complete();        // without the other
    void TakeBack();        // the wish for a rematch, also when it was agreed; only until it begins

private:
    ZelmotGameClient& _client;
    Action _action = Action::None;
    std::string _agreement;  // the room's property that says so
    std::string _rematch;    // the same for the last rematch that he has wanted
    std::function<void()> _onActionComplete;
    bool _hasNews = false;

    void OnNews();
};
