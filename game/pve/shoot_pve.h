#pragma once
#include <optional>
#include <string>
#include "match/states/shoot.h"
#include "pve/level_snapshot.h"

class Brick;
class SkillPVE;
struct SkillDataPVE;

// A mission's shot, with the power-ups around it. Each brick that breaks brings more than the one before. It
// ends early when nothing is left to hit.
class GameplayStateShootPVE : public GameplayStateShoot {
public:
    void OnInitialize() override;
    void OnEnter() override;
    void OnExit() override;
    void ClearEvents() override;

    bool Accepts(const SkillDataPVE& powerUp) const;               // at this moment: to be used or bought
    void UseBoosters(const std::vector<Ref<SkillPVE>>& boosters);  // as the first wave comes; the shot waits
    void SetWaitingForSkillRespone(bool waiting);  // meanwhile no shot begins, and no turn ends

    void SaveSnaphot() { _snapshot->Save(); }
    void LoadSnapshot();  // only while it is the current state
    void ForgetAttempt();
    // Spare from here on: no caller in the game yet.
    bool WaitingForSkillRespone() const { return _waitingForSkillRespone; }

protected:
    void OnSkillEffectComplete() override;
    void BallsContainerOnAllBallsDestroyed(PlayerController* player) override;

private:
    Ref<GameplayControllerPVE> _mission;
    Ref<Object> _scoreTemplate, _scoreContainer;
    std::optional<LevelSnapshot> _snapshot;
    int _bricksDestroyed = 0;       // since it was entered
    bool _stepBackEnabled = false;  // it is the current state
    bool _waitingForSkillRespone = false, _shootEnded = false;

    void OnBrickDestroyed(Brick* brick);
    void OnSkillUsed(const std::string& skillId);
    void HoldShot();

    BOOST_DESCRIBE_CLASS(GameplayStateShootPVE, (GameplayStateShoot), (), (),
                         (_scoreTemplate, _scoreContainer))
};
