#include "pvp/room/pvp_wait_for_action.h"
#include "pvp/room/zelmot_game_client.h"

namespace {
const char* NameOf(PVPWaitForAction::Action action) {
    return action == PVPWaitForAction::Action::Rematch ? "Rematch" : "ReadyForGame";
}
}  // namespace

PVPWaitForAction::PVPWaitForAction(ZelmotGameClient& client) : _client(client) {
    client.On(rooms::propertiesChanged).Add(this, [this](const rooms::Message&) { Check(); });
    client.onWriteAnswered.Add(this, [this](const rooms::Message&) { Check(); });
    client.On(rooms::playerLeft).Add(this, [this](const rooms::Message&) {
        if (_action == Action::Rematch) LogInfo("Other player left during waiting for Action.Rematch");
        if (_action == Action::ReadyForGame) LogInfo("Other player left entering game to end it");
    });
}

void PVPWaitForAction::SetAndWait(Action action, int match, std::function<void()> onComplete) {
    LogInfo("waiting for action: ", NameOf(action));
    _action = action;
    _agreement = Concat("agreed", NameOf(action), match);
    _onActionComplete = std::move(onComplete);
    _client.SetAction(uint8_t(action));
    Check();
}

void PVPWaitForAction::Check() {
    if (_action == Action::None) return;
    if (_client.RoomProperties().contains(_agreement)) return Complete();
    const rooms::Player* other = _client.OtherPlayer();
    const uint8_t* shown =
        other ? rooms::Find<uint8_t>(other->properties, ZelmotGameClient::ACTION) : nullptr;
    if (shown && Action(*shown) == _action) _client.SetIfAbsent(_agreement, true);
}

void PVPWaitForAction::Complete() {
    LogInfo("action completed: ", NameOf(_action));
    _action = Action::None;
    _client.SetAction(uint8_t(Action::None));
    std::exchange(_onActionComplete, nullptr)();
}
