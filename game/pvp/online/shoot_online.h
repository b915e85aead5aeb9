#pragma once
#include <deque>
#include <variant>
#include "pvp/shoot_pvp.h"
#include "pvp/wire/custom_types.h"

class OnlineDuel;
namespace rooms {
struct Message;
}

// The shot of a duel against a person. What the own player does goes to the other, and what the other has
// done is played here, as soon as the board is ready for it.
class GameplayStateShootOnline : public GameplayStateShootPVP {
public:
    void OnInitialize() override;
    void OnEnter() override;
    void OnExit() override;
    void OnPause(bool) override {}
    void Update() override;
    void OnSkillUsed() override;

protected:
    void BallsContainerOnAllBallsDestroyed(PlayerController* player) override;
    void OnTimerComplete() override;

private:
    struct TurnTimerEnd {};
    using RemoteInput = std::variant<float, NetworkSkill, TurnTimerEnd>;  // the first is a shot's angle

    Ref<OnlineDuel> _online;
    std::deque<RemoteInput> _remoteInputs;
    bool _isEntered = false, _isVolleyOver = false;

    void OnMove(const rooms::Message& event);
    void OnShoot(const rooms::Message& event);
    void OnUseSkill(const rooms::Message& event);
    void Keep(RemoteInput input);

    void PlayRemoteTurn();
    void Play(float angle);
    void Play(const NetworkSkill& skill);
    void Play(TurnTimerEnd);

    BOOST_DESCRIBE_CLASS(GameplayStateShootOnline, (GameplayStateShootPVP), (), (), ())
};
