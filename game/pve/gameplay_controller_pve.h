#pragma once
#include <memory>
#include "match/gameplay_controller.h"
#include "skills/missions/power_ups.h"

class GameplayStateShootPVE;
class MissionPlayerPanel;
class PVEData;
struct LevelData;

// Runs a mission: one player against the waves of LevelData::current. It keeps his score and stars, and his
// power-ups. It needs no interface scene.
class GameplayControllerPVE : public GameplayController, public IMissionMoves {
public:
    static inline Event<int> onScoreChanged, onRankChanged;
    static inline Event<const LevelData&> onLevelLoaded;
    static inline Event<> OnUseLifeSaver;  // the enemy has been pushed back
    // The first turn begins, with the boosters that the player has taken.
    static inline Event<const GameplayControllerPVE&, const std::vector<Ref<SkillPVE>>&> onBegun;

    // A game of a test run is over, won or lost; the flag says that the bot's run wants another. It comes
    // from inside the last state, so unload the scene later. The last game's AutoTestData ends right after
    // it.
    static inline Event<bool> onTestGameEnded;

    int AmountOfExtraContinueUsed = 0;  // revives of this attempt
    bool LocalPlayerWon = false;
    std::vector<std::unique_ptr<SkillPVE>> Skills, Boosters;  // new ones for every attempt
    std::vector<std::string> spentBoosters;                   // ids of those that this attempt has used up

    std::string GameId() const override;
    void Start() override;
    void OnDestroy() override;
    void StartGame(bool immediateStart) override;  // otherwise the booster popup begins the first turn
    bool IsMission() const override { return true; }
    void QuitToMainMenu() override;  // in the midst of it: the mission stops, but has no end
    Vector3 GetAvatarPosition() const override;

    void InitializePVESkills();
    template <class T>
    Routine DelayState(float delay) {  // seconds
        co_await Seconds{delay};
        GoToState<T>();
    }
    void FireBoosters(const std::vector<std::string>& boosterIds);
    Skill::Factory<SkillDataPVE> SkillFactory() const;
    SkillPVE* GetSkillPVE(const std::string& skillId);  // none, with an error, for an unknown one
    void LoadSnapshot() override;
    float SkillStepBack() override;
    void UseLifeSaver();

    int Score() const { return _score; }
    int Rank() const { return _rank; }  // stars
    void AddScore(int score);
    void SetScoreAndRank(int score, int rank);

    bool AllWavesSpawned() const;
    bool IsCleared() const;  // no brick is left, and none will come
    PVEData* Campaign() const { return _pveData; }
    GameplayStateShootPVE* Shooting() const;

protected:
    void Initialize() override;

private:
    Ref<PVEData> _pveData;
    Ref<MissionPlayerPanel> _localPlayerPanel;
    int _score = 0, _rank = 0;
    float _movementAnimationTime = 0.2f, _delayPerObject = 0.035f;  // seconds, of a revive's push

    void EndAttempt();
    void OfferBoosters();
    void SetScore(int score);
    void SetRank(int rank);

    BOOST_DESCRIBE_CLASS(GameplayControllerPVE, (GameplayController), (), (),
                         (_pveData, _movementAnimationTime, _delayPerObject))
};
