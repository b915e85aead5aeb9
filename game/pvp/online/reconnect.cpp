#include "pvp/online/reconnect.h"
#include "base/register.h"
#include "engine/app/time.h"
#include "match/gameplay_controller.h"
#include "pvp/online/online_duel.h"
#include "pvp/room/zelmot_game_client.h"

namespace {
constexpr const char *readyKey = "ready", *resumeKey = "resume";
constexpr double delayAfterReturn = 1;  // seconds

bool Shows(const rooms::Properties& properties, const char* key, int actor) {
    const int32_t* number = rooms::Find<int32_t>(properties, key);
    return number && *number == actor;
}
}  // namespace

void GameplayStateReconnect::OnEnter() {
    if (!_online->IsInterrupted()) return _controller->NextState();
    _online->Client().On(rooms::propertiesChanged).Add(this, &GameplayStateReconnect::OnPropertiesChanged);
    StartRoutine(Rest());
}

void GameplayStateReconnect::OnExit() { _online->Client().On(rooms::propertiesChanged).RemoveAll(this); }

Routine GameplayStateReconnect::Rest() {
    while (true) {
        co_await NextFrame{};
        Judge();
    }
}

// Every return brings a new and higher actor number. So the lower one has been there longer, and his board
// counts; and the higher number tells this interruption from all earlier ones.
void GameplayStateReconnect::Judge() {
    if (_online->EndIfDecided() || _online->HasClaimed() || _online->Disconnected()) return;
    ZelmotGameClient& client = _online->Client();
    const rooms::Player* other = client.OtherPlayer();
    if (!other) {
        _online->CountDownForOpponent();
    } else if (!client.IsMasterClient()) {
        if (!Shows(client.LocalProperties(), readyKey, client.LocalActor()))
            client.SetLocalProperties({{readyKey, client.LocalActor()}});
    } else if (Shows(other->properties, readyKey, other->actor) &&
               Time::SinceStart() - _online->ReturnTime() >= delayAfterReturn) {
        _online->Sync().SaveBoardToProperties({{resumeKey, other->actor}});
        return GoOn();
    }
    _online->WaitForOpponent();  // also while he is away
}

// At once: the very next message may be a move of the resumed turn.
void GameplayStateReconnect::OnPropertiesChanged(const rooms::Message& event) {
    const ZelmotGameClient& client = _online->Client();
    if (client.IsMasterClient() || !Shows(event.room, resumeKey, client.LocalActor())) return;
    if (!_online->Sync().SyncRecieved()) return;
    _online->Sync().AdoptBoard();
    GoOn();
}

void GameplayStateReconnect::GoOn() {
    _controller->GenerateSeed();
    _online->Resume();
    _controller->NextState();
}

REGISTER(GameplayStateReconnect);
