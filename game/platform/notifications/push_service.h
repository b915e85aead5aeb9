#pragma once
#include <map>
#include <string>
#include "base/event.h"
#include "engine/objects/behaviour.h"

// Push messages, which come over the backend's connection: a game that is closed gets none.
class PushService : public Behaviour {
public:
    using Data = std::map<std::string, std::string>;

    Event<const std::string&> onTokenReceived;   // in a later frame than Register
    Event<const Data&, bool> onMessageReceived;  // with whether it came while the window was hidden

    void Register();

    void Awake() override;
    void OnPause(bool isPaused) override;
    void LateUpdate() override { _wasHidden = _isHidden; }

private:
    // A hidden window has no frames: what came meanwhile is read in the first one after it.
    bool _isHidden = false, _wasHidden = false;

    void OnPush(const std::string& name, const std::string& json);

    BOOST_DESCRIBE_CLASS(PushService, (Behaviour), (), (), ())
};
