#pragma once
#include <string>
#include "base/event.h"
#include "engine/objects/behaviour.h"

class ZelmotGameClient;

// Carries the quick chat's messages between the screen and the room.
class GameChat : public Behaviour {
public:
    struct Message {
        std::string MessageId;
    };

    static inline Event<const Message&> onMessageSelected;  // the screen raises it; sent only to a person
    static inline Event<const Message&> onMessageRecieved;  // its id has been through Text::Escape

    void Awake() override;
    void Initialize(ZelmotGameClient* client);  // none against the bot

private:
    Ref<ZelmotGameClient> _client;

    BOOST_DESCRIBE_CLASS(GameChat, (Behaviour), (), (), ())
};
