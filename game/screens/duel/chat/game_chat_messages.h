#pragma once
#include <string>
#include <vector>
#include "engine/draw/sprite.h"
#include "engine/scenes/asset.h"

// All that players can say to each other. Only a message's id travels.
class GameChatMessages : public Asset {
public:
    struct Message {
        std::string Id;                    // also the key of its text
        const ::Sprite* Sprite = nullptr;  // shown in place of a text

        std::string GetLocalizedText() const;
        BOOST_DESCRIBE_CLASS(Message, (), (Id, Sprite), (), ())
    };

    const std::vector<Message>& Messages() const { return _messages; }
    Message GetById(const std::string& id) const;  // an unknown one is a text

private:
    std::vector<Message> _messages;

    BOOST_DESCRIBE_CLASS(GameChatMessages, (Asset), (), (), (_messages))
};
