#pragma once
#include "match/states/shoot.h"

// The shot of a duel. The time for it is limited, and a charged skill follows it.
class GameplayStateShootPVP : public GameplayStateShoot {
public:
    static inline Event<PlayerController*, float, float> onTimer;  // every frame: seconds left, of how many
    static inline Event<> onTimerResume;                           // a skill is over
    // Now use your skill: the turn waits for its end.
    static inline Event<PlayerController*> onShootCompleted;

    void OnEnter() override;
    void OnExit() override;
    void OnPause(bool paused) override;
    void Update() override;
    bool HidesOwnBricks() const override { return true; }

    int TurnTime() const;  // seconds
    virtual void OnSkillUsed();
    void SetBricksHiddenStatus(bool hidden);

protected:
    void OnShootStart(PlayerController* player) override;
    void OnSkillEffectComplete() override;
    void BallsContainerOnAllBallsDestroyed(PlayerController* player) override;
    virtual void OnTimerComplete();

private:
    double _timerStart = 0;  // real seconds
    bool _timerRunning = false;

    bool SkillCanAct() const;

    BOOST_DESCRIBE_CLASS(GameplayStateShootPVP, (GameplayStateShoot), (), (), ())
};
