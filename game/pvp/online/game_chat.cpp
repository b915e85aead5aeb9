#include "pvp/online/game_chat.h"
#include "base/register.h"
#include "engine/ui/text.h"
#include "pvp/room/zelmot_game_client.h"

namespace {
constexpr size_t longestId = 64;  // bytes
}

void GameChat::Awake() {
    onMessageSelected.Add(this, [this](const Message& message) {
        if (_client) _client->SendPlayerMessage(message.MessageId);
    });
}

void GameChat::Initialize(ZelmotGameClient* client) {
    if (std::exchange(_client, client) == client || !client) return;
    client->On(ZelmotGameClient::GameEvent::Message).Add(this, [](const rooms::Message& event) {
        const auto* id = std::get_if<std::string>(&event.content);
        if (!id || id->size() > longestId) return LogWarning("A message of the other player was refused");
        onMessageRecieved({Text::Escape(*id)});
    });
}

REGISTER(GameChat);
