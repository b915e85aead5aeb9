#pragma once
#include "engine/motion/curve.h"
#include "engine/motion/tween.h"
#include "engine/objects/behaviour.h"

class GameplayController;
class ProImage;
class RectTransform;
class Text;
struct Sprite;

// "3/10" beside an hourglass. It turns red in sudden death, whose rounds are counted anew.
class UIRoundCounter : public Behaviour {
public:
    void Awake() override;
    void Start() override;

private:
    Ref<Text> _roundCounterText;
    Ref<ProImage> _activeIcon;
    const Sprite *_hourglassIcon = nullptr, *_suddenDeathIcon = nullptr;
    Ref<GameplayController> _gameplayController;

    void ShowMode(GameplayController* controller);
    void UpdateCounter();

    BOOST_DESCRIBE_CLASS(UIRoundCounter, (Behaviour), (), (),
                         (_roundCounterText, _activeIcon, _hourglassIcon, _suddenDeathIcon))
};

// The banner that crosses the screen when a round begins.
class UIBigRoundCounter : public Behaviour {
public:
    void Awake() override;
    void Show(int round, bool suddenDeath, float delay);  // seconds
    void PlayAnimation(float delay);

private:
    Ref<RectTransform> _roundCounter;
    Ref<Text> _roundCounterText;
    Vector2 _startPosition, _endPosition;
    Curve _animationCurve;     // from the one to the other, over the share of the time
    float _animationTime = 1;  // seconds
    Tween _animation;
    Ref<GameplayController> _gameplayController;

    void OnGameStarted(GameplayController* controller);
    void OnNextWaveStarted();
    void PutAway();

    BOOST_DESCRIBE_CLASS(UIBigRoundCounter, (Behaviour), (), (),
                         (_roundCounter, _roundCounterText, _startPosition, _endPosition, _animationCurve,
                          _animationTime))
};
