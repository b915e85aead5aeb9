#pragma once
#include <deque>
#include <string>
#include "pvp/shoot_pvp.h"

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
    struct RemoteInput {
        enum { Shot, Skill, TurnTimerEnd } kind;
        float angle = 0;
        std::string skillId;
    };

    Ref<OnlineDuel> _online;
    std::deque<RemoteInput> _remoteInputs;
    bool _isEntered = false, _isVolleyOver = false;

    void OnMove(const rooms::Message& event);
    void OnShoot(const rooms::Message& event);
    void OnUseSkill(const rooms::Message& event);
    void Keep(RemoteInput input);

    void PlayRemoteTurn();
    bool PlayShot(float angle);
    bool PlaySkill(const std::string& id);

    BOOST_DESCRIBE_CLASS(GameplayStateShootOnline, (GameplayStateShootPVP), (), (), ())
};
