#pragma once
#include "pvp/tutorial/tutorial_state.h"

// The states of the script in which a side acts. The screen hears of them through TutorialEvents.

// A shot without a time limit. The bot needs a forced angle.
class TutorialStateShoot : public TutorialState {
public:
    void OnEnter() override;
    void OnExit() override;
    bool HidesOwnBricks() const override { return true; }

private:
    bool _forceShootAngle = false;
    float _forcedShootAngle = 0;  // degrees
    RoutineHandle _countdown;     // until the shot

    Routine CountDown();
    void OnShot(PlayerController* player);
    void OnAllBallsDestroyed(PlayerController* player);
    void SetOwnBricksHidden(bool hidden);

    BOOST_DESCRIBE_CLASS(TutorialStateShoot, (TutorialState), (), (), (_forceShootAngle, _forcedShootAngle))
};

// The learner taps his skill; the bot uses its own by itself. It doesn't wait for the effect.
class TutorialStateUseSkill : public TutorialState {
public:
    void OnEnter() override;
    void OnExit() override;

private:
    void UseSkill();

    BOOST_DESCRIBE_CLASS(TutorialStateUseSkill, (TutorialState), (), (), ())
};
