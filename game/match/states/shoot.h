#pragma once
#include "base/event.h"
#include "match/gameplay_state.h"

class Skill;

// The current side aims and fires, or uses its skill. The last ball of the volley ends the state.
class GameplayStateShoot : public GameplayState {
public:
    static inline Event<PlayerController*> onTurnStarted;
    // The volley starts; or, without one, as the turn ends.
    static inline Event<PlayerController*> onPlayerShoot;
    static inline Event<PlayerController*> onTurnEnded;

    void OnEnter() override;
    void OnExit() override;
    void ClearEvents() override;

    virtual void UseSkill(Skill* skill);
    void DelayedOnSkillEffectComplete();
    bool PlayerShot() const { return _playerShot; }
    // Spare from here on: no caller in the game yet.
    bool SkillInProgress() const { return _skillInProgress; }

protected:
    virtual void OnShootStart(PlayerController* player);
    virtual void OnSkillEffectComplete();
    void EndSkill();
    virtual void BallsContainerOnAllBallsDestroyed(PlayerController* player);

    Ref<Skill> _usedSkill;
    bool _skillInProgress = false;
    double _skillStartTime = 0, _skillTime = 0;  // real seconds
    bool _playerShot = false;

private:
    void ForgetSkill();
    void ShootStart(PlayerController* player) { OnShootStart(player); }
    void SkillEffectComplete() { OnSkillEffectComplete(); }
    void AllBallsDestroyed(PlayerController* player) { BallsContainerOnAllBallsDestroyed(player); }

    BOOST_DESCRIBE_CLASS(GameplayStateShoot, (GameplayState), (), (), ())
};
