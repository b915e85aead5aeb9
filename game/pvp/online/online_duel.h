#pragma once
#include <memory>
#include "base/event.h"
#include "engine/objects/behaviour.h"
#include "match/player_type.h"
#include "protocol/player/match_result.h"
#include "pvp/online/game_sync.h"
#include "pvp/room/pvp_wait_for_action.h"
#include "pvp/room/room_client.h"

// What a duel against a person has beside its board: the handshakes, the watch over both lines, and the
// result, which the room decides. The folder's README tells how it works with the online states.
class OnlineDuel : public Behaviour {
public:
    // When the search ends.
    void Attach(GameplayControllerPVP* duel, std::shared_ptr<ZelmotGameClient> client);
    void Update() override;
    void OnPause(bool paused) override;
    void OnDisable() override;

    ZelmotGameClient& Client() const { return *_client; }
    GameSync& Sync() { return *_gameSync; }

    // The fee. Asks the room, until it has answered: a machine that wakes up doesn't know yet that it is
    // gone.
    bool MayPay();
    void AwaitReady(std::function<void()> start);
    void AskForRematch(std::function<void()> onAgreed);
    // Also while either line is down: it may be agreed, and he or the other one has yet to hear of it.
    bool AwaitsRematch() const { return _action->Awaited() == PVPWaitForAction::Action::Rematch; }
    bool MayGoOn() const { return _isUnderWay || AwaitsRematch(); }
    void OnMatchEnded();

    bool Disconnected() const { return _disconnectedTime.has_value(); }
    // From a loss on either side until both go on from one snapshot. Meanwhile nothing of the play travels.
    bool IsInterrupted() const { return _isInterrupted; }
    double ReturnTime() const { return _returnTime; }  // real seconds: when somebody last entered the room
    void CountDownForOpponent();                       // in every frame in which the duel rests without him
    void Resume();

    // At the match's start, with every turn that has been played, and after an own loss; not when he returns,
    // for one who comes and goes holds nobody for ever.
    void BeginWait() { _waited = _rested = 0; }
    // In every frame in which there is nothing to play but what he sends. Either may end the match.
    void WaitForOpponent(float turnTime = 0);  // seconds that he has for it
    bool EndIfDecided();

    void Claim(PlayerType winner);  // None for a draw. The match ends with the result that then stands.
    bool HasClaimed() const { return _claim.has_value(); }
    void Surrender();

private:
    enum class Popup { None, OwnLine, Opponent };

    std::shared_ptr<ZelmotGameClient> _client;
    Ref<GameplayControllerPVP> _duel;
    std::optional<GameSync> _gameSync;
    std::optional<PVPWaitForAction> _action;
    bool _isUnderWay = false;  // from the search's end, or the agreed rematch, to the match's end
    bool _isInterrupted = false;
    bool _isRoomLost = false;          // closed, unknown to the server, or left for good before a rematch
    std::optional<bool> _hasAnswered;  // the room, to the question before the fee; none until that is asked
    std::optional<double> _disconnectedTime, _opponentLeftTime;  // real seconds: the countdowns' starts
    double _returnTime = 0, _startPauseTime = 0;
    float _waited = 0, _rested = 0;  // seconds: for a move of his, and for both to go on
    std::optional<PlayerType> _claim;
    Popup _popup = Popup::None;

    void OnDisconnect(RoomClient::Status status);
    void OnReconnect();
    void OnPlayerLeaveRoom(const rooms::Message&);
    void OnOpponentSurrendered(const rooms::Message& event);

    void WaitForRematch();
    void EndRematches(const Event<>& reason);
    const Event<>& WhyHeIsMissed() const;
    void Interrupt();
    void Show(Popup popup);
    float SecondsLeftForOpponent();
    void CountDownForOwnLine();
    void GiveUp();
    void WriteClaim();
    bool IsClaimHeld() const;
    void OnWriteAnswered(const rooms::Message& answer);
    MatchResult ResultOf(const rooms::Value& winner) const;
    std::string ResultKey() const;
    std::optional<MatchResult> StandingResult() const;
    bool IsWonUnplayed() const;  // the other player gave up before this one could begin, and left the room
    PlayerType LocalSide() const;

    BOOST_DESCRIBE_CLASS(OnlineDuel, (Behaviour), (), (), ())
};
