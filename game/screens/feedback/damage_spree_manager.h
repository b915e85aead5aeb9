#pragma once
#include <map>
#include <vector>
#include "engine/motion/tween.h"
#include "screens/feedback/damage_spree_float_text.h"

class Ball;
class Brick;
class GameplayController;
class PlayerController;

// The running commentary on a turn: it counts the damage, and praises it with words that stack up.
class DamageSpreeManager : public Behaviour {
public:
    void Awake() override;

private:
    Ref<Object> _floatTemplate, _floatsContainer, _floatsSpawnpoint;
    std::vector<Ref<Object>> _floatsPositions;    // the slots, the first nearest the spawn point
    std::vector<float> _alpha{1, 0.7f, 0.5f, 0};  // of each
    Ref<Text> _dmgCounter;
    Ease _floatEase = Ease::OutCubic, _dmgEase = Ease::OutElastic;
    float _stackFadeTime = 0.5f, _inactiveTime = 4;  // seconds
    float _dmgScaleOn100 = 1.25f;
    std::vector<SpreeText> _texts;  // those for damage in rising order

    std::vector<Ref<DamageSpreeFloatText>> _floats;  // the newest first
    std::map<SpreeEventType, int> _counters;         // of this turn
    Tween _lastScoreAnim, _clearScoreAnim;
    Ref<PlayerController> _playerController;
    bool _isMission = false;

    void BeginTurn(GameplayController* controller, float fadeTime);
    bool Counts(const Brick* brick) const;
    void OnBrickDamaged(Brick* brick, Ball* ball, int life, int lostLife);
    void OnBrickDestroyed(Brick* brick);
    void OnCollected(SpreeEventType type, Ball* ball);
    void IncrementCounterAndSpawnFloat(SpreeEventType type);
    void UpdateScore(int before, int after);
    void SpawnFloat(const SpreeText& entry, int count);
    void UpdatePositionsAndAlpha();
    void ClearAllFloats(float counterFadeTime);
    void FadeScore(float time);

    BOOST_DESCRIBE_CLASS(DamageSpreeManager, (Behaviour), (), (),
                         (_floatTemplate, _floatsContainer, _floatsSpawnpoint, _floatsPositions, _alpha,
                          _dmgCounter, _floatEase, _dmgEase, _stackFadeTime, _inactiveTime, _dmgScaleOn100,
                          _texts))
};
