/*
 * Finds a chat message by its id and gives its text in the player's language.
 */
#include "screens/duel/chat/game_chat_messages.h"
#include <algorithm>
#include "base/register.h"
#include "ui/localization/localization_service.h"

std::string GameChatMessages::Message::GetLocalizedText() const {
    return LocalizationService::Instance()->Get(Id);
}

GameChatMessages::Message GameChatMessages::GetById(const std::string& id) const {
    auto message = std::ranges::find(_messages, id, &Message::Id);
    // An unknown id yields a message without a sprite.
    return message == _messages.end() ? Message{id} : *message;
}

REGISTER(GameChatMessages);
