/*
 * Sends the ids of messages chosen on the screen or by the local player to the room, and raises an
 * event for those that arrive from it.
 */
#include "pvp/online/game_chat.h"
#include "base/register.h"
#include "engine/ui/text.h"
#include "match/gameplay_controller.h"
#include "match/player_controller.h"
#include "pvp/room/zelmot_game_client.h"

namespace {
constexpr size_t longestId = 64;  // bytes
}

void GameChat::Awake() {
    auto send = [this](const std::string& id) {
        if (_client) _client->SendPlayerMessage(id);
    };
    onMessageSelected.Add(this, [send](const Message& message) { send(message.MessageId); });
    // Every match has new sides.
    GameplayController::onGameStarted.Add(this, [this, send](GameplayController* match) {
        match->LocalPlayerController()->onMessageSend.Add(this, send);
    });
}

void GameChat::Initialize(ZelmotGameClient* client) {
    // A second call with the same client must not add the handler again, or each message would be
    // shown twice.
    if (std::exchange(_client, client) == client || !client) return;
    client->On(ZelmotGameClient::GameEvent::Message).Add(this, [](const rooms::Message& event) {
        const auto* id = std::get_if<std::string>(&event.content);
        // Content that isn't a string leaves the pointer null and is refused, as is an id of 65
        // bytes or more.
        if (!id || id->size() > longestId) return LogWarning("A message of the other player was refused");
        onMessageRecieved({Text::Escape(*id)});
    });
}

REGISTER(GameChat);
