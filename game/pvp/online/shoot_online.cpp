/*
 * Runs the shooting phase of an online duel, for either player's turn. On the local turn, aim,
 * shots, skills and the turn's end are sent as they happen. On the other's turn, his shots, skills
 * and turn end wait in _remoteInputs, and Update plays them in order whenever no skill or volley
 * is running; his aim skips the queue. An interruption stops both sending and queueing, and Update
 * then leaves this state.
 */
#include "pvp/online/shoot_online.h"
#include <cmath>
#include "base/register.h"
#include "match/aiming/drag_handler.h"
#include "match/aiming/shoot_handler.h"
#include "match/player_controller.h"
#include "match/skill.h"
#include "pvp/gameplay_controller_pvp.h"
#include "pvp/online/online_duel.h"
#include "pvp/online/online_events.h"
#include "pvp/online/reconnect.h"
#include "pvp/room/zelmot_game_client.h"

using CustomTypes::Code;
using GameEvent = ZelmotGameClient::GameEvent;

namespace {
constexpr size_t mostRemoteInputs = 8;  // an honest turn has three at most
}

void GameplayStateShootOnline::OnInitialize() {
    _online = static_cast<GameplayControllerPVP&>(*_controller).Online();
    ZelmotGameClient& client = _online->Client();
    client.On(GameEvent::Move).Add(this, &GameplayStateShootOnline::OnMove);
    client.On(GameEvent::Shoot).Add(this, &GameplayStateShootOnline::OnShoot);
    client.On(GameEvent::UseSkill).Add(this, &GameplayStateShootOnline::OnUseSkill);
    client.On(GameEvent::TurnTimerEnd).Add(this, [this](const rooms::Message&) {
        Keep({RemoteInput::TurnTimerEnd});
    });

    // What was held when the line broke, or a match ended, belongs to a board that is gone.
    for (Event<>* event :
         {&GameplayStateReconnect::onReconnected, &GameplayStateReconnect::onOpponentReconnected})
        event->Add(this, [this] { _remoteInputs.clear(); });
    GameplayController::onGameStarted.Add(this, [this](GameplayController*) { _remoteInputs.clear(); });
}

void GameplayStateShootOnline::OnEnter() {
    _isEntered = true;
    _isVolleyOver = false;
    if (PlayerController* player = CurrentPlayer(); player->IsLocal()) {
        // Cleared only for an own turn: inputs of the other player that came before this board
        // reached his turn must survive to be played in it.
        _remoteInputs.clear();
        player->dragHandler->onAimChanged.Add(this, [this](const NetworkMove& move) {
            if (!_online->IsInterrupted()) _online->Client().SendMove(move);
        });
        player->shootHandler->onMadeShoot.Add(this, [this](float angle, PlayerType) {
            if (!_online->IsInterrupted()) _online->Client().SendShoot(angle);
        });
    }
    GameplayStateShootPVP::OnEnter();
}

void GameplayStateShootOnline::OnExit() {
    _isEntered = false;
    // Needs the player that OnEnter subscribed to still be current; left in place, the handlers
    // would send everything twice in his next turn.
    CurrentPlayer()->dragHandler->onAimChanged.RemoveAll(this);
    CurrentPlayer()->shootHandler->onMadeShoot.RemoveAll(this);
    GameplayStateShootPVP::OnExit();
}

// A skill and a volley are always played to their end, also when a line is down.
void GameplayStateShootOnline::Update() {
    GameplayStateShootPVP::Update();
    // Read after the base Update, in case that has left this state. From the shot until the last
    // ball is gone, _playerShot is true and _isVolleyOver false, so nothing is played or left
    // here.
    if (!_isEntered || _skillInProgress || (_playerShot && !_isVolleyOver)) return;
    if (!_online->IsInterrupted()) {
        if (!CurrentPlayer()->IsLocal()) PlayRemoteTurn();
    } else if (_playerShot) {
        // After a shot the turn is over and the match moves on; before one, the duel rests in the
        // reconnect state.
        _controller->NextState();
    } else {
        _controller->GoToState<GameplayStateReconnect>();
    }
}

void GameplayStateShootOnline::BallsContainerOnAllBallsDestroyed(PlayerController* player) {
    _isVolleyOver = true;
    GameplayStateShootPVP::BallsContainerOnAllBallsDestroyed(player);
}

// ---- The own turn

void GameplayStateShootOnline::OnSkillUsed() {
    // First, for a skill may end the turn, and with it the match, before it returns.
    if (!_online->IsInterrupted()) _online->Client().SendSkill({CurrentPlayer()->CurrentSkill()->Id()});
    GameplayStateShootPVP::OnSkillUsed();
}

void GameplayStateShootOnline::OnTimerComplete() {
    PlayerController* player = CurrentPlayer();
    // On the other player's turn this clock ends nothing; his own TurnTimerEnd does.
    if (!player->IsLocal() || _online->IsInterrupted()) return;
    if (player->dragHandler->IsDragging()) return GameplayStateShootPVP::OnTimerComplete();
    _online->Client().SendTurnEnd();
    _controller->NextState();
}

// ---- The other's turn

void GameplayStateShootOnline::OnMove(const rooms::Message& event) {
    // Aim is never queued: what comes outside his turn, or after his shot, is dropped, for the
    // shot brings its own angle.
    if (!_isEntered || CurrentPlayer()->IsLocal() || _playerShot || _online->IsInterrupted()) return;
    std::string_view bytes = ZelmotGameClient::BytesOf(event.content, Code::NetworkMove);
    if (auto move = CustomTypes::ObjectFromByteArray<NetworkMove>(bytes))
        CurrentPlayer()->dragHandler->ApplyNetworkInput(*move);
}

void GameplayStateShootOnline::OnShoot(const rooms::Message& event) {
    const float* angle = std::get_if<float>(&event.content);
    if (!angle || !std::isfinite(*angle))
        return LogWarning("A shot of the other player was refused: it has no angle");
    Keep({RemoteInput::Shot, *angle});
}

void GameplayStateShootOnline::OnUseSkill(const rooms::Message& event) {
    std::string_view bytes = ZelmotGameClient::BytesOf(event.content, Code::NetworkSkill);
    if (auto skill = CustomTypes::ObjectFromByteArray<NetworkSkill>(bytes))
        Keep({.kind = RemoteInput::Skill, .skillId = skill->Id});
}

void GameplayStateShootOnline::Keep(RemoteInput input) {
    // With eight held, the ninth is refused, so a flood of messages can't grow the queue.
    if (_remoteInputs.size() == mostRemoteInputs)
        return LogWarning("A move of the other player was refused: too many");
    if (!_online->IsInterrupted()) _remoteInputs.push_back(std::move(input));
}

void GameplayStateShootOnline::PlayRemoteTurn() {
    // What is refused is no move: one who sends only that lets this player wait, too.
    while (!_remoteInputs.empty()) {
        // Taken out before it is played, for playing runs code that may clear the queue.
        RemoteInput input = std::move(_remoteInputs.front());
        _remoteInputs.pop_front();
        if (input.kind == RemoteInput::TurnTimerEnd) return _controller->NextState();
        // One accepted input ends the loop, and the next waits until its skill or volley is over.
        // A refused one costs no frame: when a second shot is followed by a valid skill, PlayShot
        // returns false and the skill is played at once.
        if (input.kind == RemoteInput::Shot ? PlayShot(input.angle) : PlaySkill(input.skillId)) return;
    }
    // Behind his snapshot nothing more comes, though this board may expect a skill.
    _online->Sync().SyncRecieved() ? _controller->NextState() : _online->WaitForOpponent(float(TurnTime()));
}

bool GameplayStateShootOnline::PlayShot(float angle) {
    // Can be reached, for once the volley is over Update goes on playing the queue while
    // _playerShot is still set.
    if (_playerShot) {
        LogWarning("A shot of the other player was refused: it is his second");
        return false;
    }
    PlayerController* player = CurrentPlayer();
    player->dragHandler->LetGo();
    OnShootStart(player);
    player->shootHandler->MakeNetworkShoot(angle);
    OnlineEvents::onNetworkShoot(player);
    return true;
}

bool GameplayStateShootOnline::PlaySkill(const std::string& id) {
    PlayerController* player = CurrentPlayer();
    // The skill played is the one this board holds; the id sent must only agree with it.
    if (!player->CanUseSkill() || id != player->CurrentSkill()->Id()) {
        LogWarning("A skill of the other player was refused: it is not his, or not charged");
        return false;
    }
    UseSkill(player->CurrentSkill());
    return true;
}

REGISTER(GameplayStateShootOnline);
