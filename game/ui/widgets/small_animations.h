#pragma once
#include <vector>
#include "base/describe.h"
#include "base/math/vector.h"
#include "engine/motion/tween.h"
#include "engine/objects/behaviour.h"
#include "engine/objects/callbacks.h"

class Image;

// Small movements that scenes put on an object. Most begin whenever it is switched on. Times are seconds.

// An image flashes up and fades away.
class FlashEffectTween : public Behaviour {
public:
    void SetImageAlpha(float alpha);

    void OnEnable() override;
    void OnDisable() override { Tweens::CancelAll(this); }
    // Spare from here on: no caller in the game yet.
    float ImageAlpha() const;

private:
    Ease _easingFirst = Ease::Linear, _easingSecond = Ease::Linear;
    float _timeFirst = 0.5f, _timeSecond = 0.5f;

    BOOST_DESCRIBE_CLASS(FlashEffectTween, (Behaviour), (ImageAlpha, SetImageAlpha), (),
                         (_easingFirst, _easingSecond, _timeFirst, _timeSecond))
};

// Grows from nothing.
class BounceOnEnableAnimation : public Behaviour {
public:
    void OnEnable() override;

private:
    Vector3 _scale{1, 1, 1};
    float _animationDuration = 0.25f, _delay = 0;
    Ease _tweenType = Ease::InOutBack;
    Tween _growth;

    BOOST_DESCRIBE_CLASS(BounceOnEnableAnimation, (Behaviour), (), (),
                         (_scale, _animationDuration, _delay, _tweenType))
};

class TransformSpinner : public Behaviour {
public:
    void Update() override;

private:
    Vector3 _rotationPerSecond;  // degrees about x, y and z

    BOOST_DESCRIBE_CLASS(TransformSpinner, (Behaviour), (), (), (_rotationPerSecond))
};

// Lets its animator begin a moment later, so that several bricks in a row make a wave.
class DelayAnimation : public Behaviour {
public:
    float startDelay = 1;

    void Start() override { StartRoutine(PlayLater()); }

private:
    Routine PlayLater();

    BOOST_DESCRIBE_CLASS(DelayAnimation, (Behaviour), (startDelay), (), ())
};

// Another pose each time.
class AnimationParameters : public Behaviour {
public:
    void OnEnable() override;

private:
    bool _randomRotation = false, _randomFlipHorizontally = false;
    float _minRotation = -45, _maxRotation = -45;  // degrees

    BOOST_DESCRIBE_CLASS(AnimationParameters, (Behaviour), (), (),
                         (_randomRotation, _minRotation, _maxRotation, _randomFlipHorizontally))
};

// Lets an event of a clip reach any component.
class AnimationEventBinder : public Behaviour {
public:
    void TriggerEvent() { Call(_event); }

private:
    std::vector<Callback> _event;

    BOOST_DESCRIBE_CLASS(AnimationEventBinder, (Behaviour), (TriggerEvent), (), (_event))
};
