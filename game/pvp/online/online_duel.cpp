#include "pvp/online/online_duel.h"
#include <algorithm>
#include <boost/describe/enum_to_string.hpp>
#include "backend/untold.h"
#include "base/register.h"
#include "engine/app/time.h"
#include "match/player_controller.h"
#include "match/player_info.h"
#include "pvp/duel_books.h"
#include "pvp/gameplay_controller_pvp.h"
#include "pvp/network_game_controller.h"
#include "pvp/online/reconnect.h"
#include "pvp/room/zelmot_game_client.h"
#include "services/analytics/analytics_manager.h"

using Action = PVPWaitForAction::Action;

namespace {
// Seconds.
constexpr float longestWait = 60;   // for an opponent who plays nothing, there or not
constexpr float timeToReturn = 20;  // until a line that has died in silence is noticed, and back
// The room's property by which one who goes home differs from one whose line has died.
constexpr const char* farewell = "farewell";

float SecondsLeft(double since) {
    return GameplayStateReconnect::ReconnectTime - float(Time::SinceStart() - since);
}
}  // namespace

void OnlineDuel::Attach(GameplayControllerPVP* duel, std::shared_ptr<ZelmotGameClient> client) {
    _duel = duel;
    _client = std::move(client);
    _gameSync.emplace(*_client, *duel);
    _action.emplace(*_client);
    _isUnderWay = true;
    _client->onDisconnect.Add(this, &OnlineDuel::OnDisconnect);
    _client->onReconnect.Add(this, &OnlineDuel::OnReconnect);
    _client->onRoomClosed.Add(this, [this] {
        if (AwaitsRematch()) return EndRematches(NetworkGameController::onConnectionLost);
        _isRoomLost = _isUnderWay;
        _disconnectedTime.reset();  // nothing counts down any more
    });
    _client->onWriteAnswered.Add(this, &OnlineDuel::OnWriteAnswered);
    for (auto* newTurn : {&GameplayController::onGameStarted, &GameplayController::onTurnChanged})
        newTurn->Add(this, [this](GameplayController*) { BeginWait(); });
    _client->On(rooms::playerLeft).Add(this, &OnlineDuel::OnPlayerLeaveRoom);
    _client->On(rooms::playerJoined).Add(this, [this](const rooms::Message&) {
        _returnTime = Time::SinceStart();
        GameplayStateReconnect::onOpponentDisconnectedTimer(GameplayStateReconnect::ReconnectTime);
        WriteClaim();
    });
    _client->On(ZelmotGameClient::GameEvent::LetOpponentWin).Add(this, &OnlineDuel::OnOpponentSurrendered);
}

void OnlineDuel::Update() {
    _action->Update();
    if (AwaitsRematch()) return WaitForRematch();
    if (!_isUnderWay) return;
    if (_action->Awaited() == Action::ReadyForGame) {
        // The match is started also only to be ended, for its fee is paid.
        if (_isInterrupted || _claim || StandingResult())
            _action->Complete();
        else
            WaitForOpponent();
    }
    if (_claim && EndIfDecided()) return;
    if (_isRoomLost) return GiveUp();
    if (Disconnected())
        CountDownForOwnLine();
    else if (IsClaimHeld())
        CountDownForOpponent();
}

// ---- The handshakes

bool OnlineDuel::MayPay() {
    if (IsWonUnplayed()) return true;
    if (Disconnected()) return false;
    if (!_hasAnswered) {
        _hasAnswered = false;
        _client->SetIfAbsent(Concat("fee", _duel->RematchesCount()), true);
    }
    if (!*_hasAnswered) return false;
    // The opponent may have taken the rematch back, and gone home, before he heard that it begins.
    _isRoomLost |= _duel->IsRematch() && !_action->IsAgreed();
    return !_isRoomLost;
}

void OnlineDuel::AwaitReady(std::function<void()> start) {
    if (_isInterrupted) return start();
    BeginWait();
    _action->SetAndWait(Action::ReadyForGame, _duel->RematchesCount(), std::move(start));
}

void OnlineDuel::AskForRematch(std::function<void()> onAgreed) {
    if (LocalSide() == PlayerType::Bottom) _gameSync->Clear();
    _client->Props = _duel->PvpGameInfo()->LocalPlayer;
    _action->SetAndWait(Action::Rematch, _duel->RematchesCount(), [this, onAgreed = std::move(onAgreed)] {
        _isUnderWay = true;
        _duel->Network()->ReadOpponent();
        onAgreed();
    });
}

void OnlineDuel::OnMatchEnded() {
    _isUnderWay = _isInterrupted = _isRoomLost = false;
    _claim.reset();
    _disconnectedTime.reset();
    _hasAnswered.reset();
    _client->StopReconnecting();
    if (_client->OtherPlayer()) return;
    LogInfo("close the room");
    _client->CloseRoom();
}

// In every frame. Both sit on their results, and nobody has paid.
void OnlineDuel::WaitForRematch() {
    if (Disconnected()) {
        if (SecondsLeft(*_disconnectedTime) <= 0) EndRematches(NetworkGameController::onConnectionLost);
    } else if (!_client->OtherPlayer() && SecondsLeftForOpponent() <= 0) {
        EndRematches(NetworkGameController::onSecondPlayerQuit);
    }
}

// No rematch can come any more. An opponent who believes in one and returns must not find us sitting here.
void OnlineDuel::EndRematches(const Event<>& reason) {
    _action->TakeBack();
    _disconnectedTime.reset();
    _client->CloseRoom();
    _duel->Network()->Disconnect();
    reason();
}

const Event<>& OnlineDuel::WhyHeIsMissed() const {
    return _client->RoomProperties().contains(farewell) ? NetworkGameController::onSecondPlayerQuit
                                                        : NetworkGameController::onConnectionLost;
}

// The player goes home, or closes the game. The opponent need not pay for a rematch then, unless he has
// already.
void OnlineDuel::OnDisable() {
    if (_duel->IsRunning()) return;
    _client->SetRoomProperties({{farewell, true}});  // first: whoever finds no rematch looks for the reason
    _action->TakeBack();
}

// ---- The two lines

void OnlineDuel::OnDisconnect(RoomClient::Status status) {
    if (!MayGoOn() || Disconnected()) return;
    AnalyticsManager::LogDisconnect("room service", boost::describe::enum_to_string(status, ""));
    LogInfo("Disconnected");
    const int unnoticed = status == RoomClient::Status::TimeoutDisconnect ? rooms::silenceTime / 1000 : 0;
    _disconnectedTime = Time::SinceStart() - unnoticed;
    Interrupt();
    if (_isUnderWay) Show(Popup::OwnLine);
    LogInfo("Start waiting for reconnect");
    _client->TryToReconnect();
}

// Only for the log: the server has long dropped a line that was silent for so long.
void OnlineDuel::OnPause(bool paused) {
    if (paused)
        _startPauseTime = Time::SinceStart();
    else if (SecondsLeft(_startPauseTime) <= 0)
        LogInfo("Disconnect due to pause");
}

void OnlineDuel::OnReconnect() {
    LogInfo("Reconnected");
    LogInfo("Stop waiting for reconnect, reconnected");
    _disconnectedTime.reset();
    _hasAnswered.reset();
    if (AwaitsRematch() && !_action->IsAgreed()) return EndRematches(WhyHeIsMissed());
    GameplayStateReconnect::onDisconnectedTimer(GameplayStateReconnect::ReconnectTime);
    BeginWait();
    WriteClaim();
}

void OnlineDuel::OnPlayerLeaveRoom(const rooms::Message&) {
    LogInfo("Player left room");
    // The opponent may not have heard yet that a rematch was agreed. He reads it here when he is back.
    if (_isUnderWay || (AwaitsRematch() && _action->IsAgreed())) return Interrupt();
    EndRematches(NetworkGameController::onSecondPlayerQuit);
}

void OnlineDuel::Interrupt() {
    _isInterrupted = true;
    _opponentLeftTime.reset();
    _gameSync->Reset();
}

void OnlineDuel::Resume() {
    _duel->Get<DuelBooks>()->OnBegun(true);
    _isInterrupted = false;
    _gameSync->Reset();
    if (std::exchange(_popup, Popup::None) == Popup::OwnLine)
        GameplayStateReconnect::onReconnected();
    else
        GameplayStateReconnect::onOpponentReconnected();
}

void OnlineDuel::Show(Popup popup) {
    if (std::exchange(_popup, popup) == popup) return;
    if (popup == Popup::OwnLine)
        GameplayStateReconnect::onDisconnected();
    else
        GameplayStateReconnect::onOpponentDisconnected();
}

void OnlineDuel::CountDownForOwnLine() {
    const float left = SecondsLeft(*_disconnectedTime);
    GameplayStateReconnect::onDisconnectedTimer(left);
    if (left > 0) return;
    LogInfo("Stop waiting for reconnect, end game");
    GiveUp();
}

float OnlineDuel::SecondsLeftForOpponent() {
    if (_client->RoomProperties().contains(farewell)) return 0;  // the opponent has gone home
    if (!_opponentLeftTime) {
        LogInfo("Start waiting for the opponent's reconnect");
        _opponentLeftTime = Time::SinceStart();
    }
    return SecondsLeft(*_opponentLeftTime);
}

void OnlineDuel::CountDownForOpponent() {
    const float left = std::min(SecondsLeftForOpponent(), longestWait - _rested);
    if (left > 0) Show(Popup::Opponent);
    GameplayStateReconnect::onOpponentDisconnectedTimer(left);
    if (left <= 0) Claim(LocalSide());
}

// The player won't come back to the room. He knows how it has ended only if his board was played to his
// victory, for the opponent may have been told of it.
void OnlineDuel::GiveUp() {
    if (EndIfDecided()) return;
    if (_duel->IsRunning()) {
        const bool hasWon = _isRoomLost && _claim == LocalSide();
        _duel->PvpGameInfo()->IsUndecided = !hasWon;
        return _duel->DisconnectAndEndGame(hasWon ? MatchResult::Win : MatchResult::Draw,
                                           PlayerQuitReason::Disconnected);
    }
    // It begins, if only to be ended, when its fee is being paid, or the opponent has already given up.
    if (_duel->IsPaying() || IsWonUnplayed()) return;
    OnMatchEnded();
    if (!_duel->IsRematch()) {
        Untold::Note({"DUEL_INTERRUPTED"});
        return _duel->QuitToMainMenu();
    }
    // Nobody has paid for it. The player still sees his results, and reads there that there is no rematch.
    const Event<>& reason = WhyHeIsMissed();
    GameplayStateReconnect::onDisconnectedTimer(0);
    _duel->CancelStart();
    reason();
}

void OnlineDuel::WaitForOpponent(float turnTime) {
    if (EndIfDecided() || _claim || !_isUnderWay) return;
    float& waited = _isInterrupted ? _rested : _waited;
    waited += Time::UnscaledDelta();
    // A cut may come near the end of the opponent's turn, which then begins anew.
    if (waited < std::max(longestWait, 2 * turnTime + timeToReturn)) return;
    LogWarning("The opponent plays nothing");
    Interrupt();
    Claim(LocalSide());
}

// ---- The result

void OnlineDuel::Claim(PlayerType winner) {
    if (!_claim || IsClaimHeld()) _claim = winner;
    if (!EndIfDecided()) WriteClaim();
}

void OnlineDuel::WriteClaim() {
    if (_claim && !IsClaimHeld()) _client->SetIfAbsent(ResultKey(), uint8_t(*_claim));
}

// The last turn was played on without the opponent, and not to a victory. That counts once he is back: if he
// stays away he loses, and nobody would have won.
bool OnlineDuel::IsClaimHeld() const {
    return _claim && *_claim != LocalSide() && !Disconnected() && !_client->OtherPlayer();
}

// A room that the opponent has stuffed takes no result. It must not hold this one.
void OnlineDuel::OnWriteAnswered(const rooms::Message& answer) {
    if (_hasAnswered) _hasAnswered = true;
    if (_claim && !EndIfDecided() && answer.returnCode != rooms::ReturnCode::Ok)
        _duel->DisconnectAndEndGame(ResultOf(uint8_t(*_claim)), PlayerQuitReason::Disconnected);
}

bool OnlineDuel::EndIfDecided() {
    std::optional<MatchResult> result = StandingResult();
    if (!result || !_duel->IsRunning()) return false;
    _duel->LocalPlayerController()->Info->SetIsWinner(result == MatchResult::Win);
    _duel->RemotePlayerController()->Info->SetIsWinner(result == MatchResult::Lose);
    if (_isInterrupted)
        _duel->DisconnectAndEndGame(*result, PlayerQuitReason::Disconnected);
    else
        _duel->EndWith(*result);
    return true;
}

void OnlineDuel::Surrender() {
    // Without the server, or the opponent, the player can't know whether he has lost. An opponent who comes
    // back in time reads here that he has won.
    _duel->PvpGameInfo()->IsUndecided = Disconnected() || !_client->OtherPlayer();
    _client->SetIfAbsent(ResultKey(), uint8_t(Opponent(LocalSide())));
    _client->Surrender(false);
}

void OnlineDuel::OnOpponentSurrendered(const rooms::Message& event) {
    if (!_duel->IsRunning()) return;  // the result stands in the room
    if (event.content == rooms::Value(true))
        _duel->EndWith(MatchResult::Win);
    else
        _duel->DisconnectAndEndGame(MatchResult::Win, PlayerQuitReason::Disconnected);
}

std::string OnlineDuel::ResultKey() const { return Concat("result", _duel->RematchesCount()); }

std::optional<MatchResult> OnlineDuel::StandingResult() const {
    auto standing = _client->RoomProperties().find(ResultKey());
    if (standing == _client->RoomProperties().end()) return {};
    return ResultOf(standing->second);
}

bool OnlineDuel::IsWonUnplayed() const { return _isRoomLost && StandingResult() == MatchResult::Win; }

// Whoever writes what is no side has lost.
MatchResult OnlineDuel::ResultOf(const rooms::Value& winner) const {
    auto names = [&](PlayerType side) { return winner == rooms::Value(uint8_t(side)); };
    if (names(PlayerType::None)) return MatchResult::Draw;
    return names(Opponent(LocalSide())) ? MatchResult::Lose : MatchResult::Win;
}

PlayerType OnlineDuel::LocalSide() const { return _duel->Network()->LocalPlayerType(); }

REGISTER(OnlineDuel);
