#include "pvp/room/pvp_wait_for_action.h"
#include "pvp/room/zelmot_game_client.h"

namespace {
const char* NameOf(PVPWaitForAction::Action action) {
    return action == PVPWaitForAction::Action::Rematch ? "Rematch" : "ReadyForGame";
}
}  // namespace

// At each change by itself: the other takes his wish back as soon as he has seen ours.
PVPWaitForAction::PVPWaitForAction(ZelmotGameClient& client) : _client(client) {
    client.On(rooms::propertiesChanged).Add(this, [this](const rooms::Message&) { Check(); });
}

void PVPWaitForAction::SetAndWait(Action action, std::function<void()> onComplete) {
    LogInfo("waiting for action: ", NameOf(action));
    _action = action;
    _onActionComplete = std::move(onComplete);
    _client.SetAction(uint8_t(action));
    Check();
}

void PVPWaitForAction::Check() {
    const rooms::Player* other = _client.OtherPlayer();
    const uint8_t* shown =
        other ? rooms::Find<uint8_t>(other->properties, ZelmotGameClient::ACTION) : nullptr;
    if (_action != Action::None && shown && Action(*shown) == _action) Complete();
}

void PVPWaitForAction::Complete() {
    LogInfo("action completed: ", NameOf(_action));
    _action = Action::None;
    _client.SetAction(uint8_t(Action::None));
    std::exchange(_onActionComplete, nullptr)();
}
