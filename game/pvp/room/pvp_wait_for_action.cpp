/*
 * Lets two players agree on a step through properties of the player and the room. SetAndWait shows
 * the own wish, and messages from the client mark that there is news. Update then compares both
 * sides, asks the room to record the agreement, and completes once the record is there.
 * ReadyForGame is checked at once on each piece of news, a rematch only when Update is called.
 */
#include "pvp/room/pvp_wait_for_action.h"
#include "pvp/room/zelmot_game_client.h"

namespace {
const char* NameOf(PVPWaitForAction::Action action) {
    return action == PVPWaitForAction::Action::Rematch ? "Rematch" : "ReadyForGame";
}

bool Shows(const rooms::Properties& player, PVPWaitForAction::Action action) {
    const uint8_t* shown = rooms::Find<uint8_t>(player, ZelmotGameClient::ACTION);
    return shown && *shown == uint8_t(action);
}
}  // namespace

PVPWaitForAction::PVPWaitForAction(ZelmotGameClient& client) : _client(client) {
    for (uint8_t event : {rooms::propertiesChanged, rooms::playerJoined})
        client.On(event).Add(this, [this](const rooms::Message&) { OnNews(); });
    // The answer to SetIfAbsent brings the recorded agreement, so it counts as news like a change
    // by the other player.
    client.onWriteAnswered.Add(this, [this](const rooms::Message&) { OnNews(); });
    client.On(rooms::playerLeft).Add(this, [this](const rooms::Message&) {
        if (_action == Action::Rematch) LogInfo("Other player left during waiting for Action.Rematch");
        if (_action == Action::ReadyForGame) LogInfo("Other player left entering game to end it");
    });
}

void PVPWaitForAction::SetAndWait(Action action, int match, std::function<void()> onComplete) {
    LogInfo("waiting for action: ", NameOf(action));
    _action = action;
    // The match number, as in "agreedRematch2", keeps the agreement on an earlier match from
    // counting for this one.
    _agreement = Concat("agreed", NameOf(action), match);
    if (action == Action::Rematch) _rematch = _agreement;
    _onActionComplete = std::move(onComplete);
    _client.SetAction(uint8_t(action));
    // The other player may have shown his wish already, and then no further message need come.
    OnNews();
}

// A duel starts at once: the very next message may be its first shot.
void PVPWaitForAction::OnNews() {
    _hasNews = true;
    if (_action == Action::ReadyForGame) Update();
}

void PVPWaitForAction::Update() {
    if (_action == Action::None || !std::exchange(_hasNews, false)) return;
    const rooms::Player* other = _client.OtherPlayer();
    const bool isWishShown = other && Shows(other->properties, _action);
    if (!IsAgreed()) {
        // This only asks. Completion waits until the record is among the room's properties.
        if (isWishShown) _client.SetIfAbsent(_agreement, true);
        return;
    }
    if (_action == Action::Rematch) {
        // Whoever knows of it shows his wish no longer, so that the other one can see it.
        if (Shows(_client.LocalProperties(), _action)) _client.SetAction(uint8_t(Action::None));
        // The other one's wish disappears once he knows of the agreement, so a wish still shown
        // means that he has not got there.
        if (!other || isWishShown) return;
    }
    Complete();
}

bool PVPWaitForAction::IsAgreed() const { return _client.RoomProperties().contains(_agreement); }

void PVPWaitForAction::Complete() {
    LogInfo("action completed: ", NameOf(_action));
    // Cleared before the callback runs, which is moved out as well, so that the callback can start
    // the next SetAndWait. A callback must be set, as calling an empty std::function throws.
    _action = Action::None;
    _client.SetAction(uint8_t(Action::None));
    std::exchange(_onActionComplete, nullptr)();
}

void PVPWaitForAction::TakeBack() {
    _action = Action::None;
    if (!_rematch.empty()) _client.SetRoomProperties({{_rematch, rooms::None{}}});
}
