/*
 * Gives objects small effects through tweens, turning per frame, a delayed clip, a random pose or
 * a clip's event. The classes share no state and work each by itself.
 */
#include "ui/widgets/small_animations.h"
#include <cmath>
#include "base/random.h"
#include "base/register.h"
#include "engine/app/time.h"
#include "engine/motion/animator.h"
#include "engine/objects/object.h"
#include "engine/ui/image.h"

void FlashEffectTween::SetImageAlpha(float alpha) { Get<Image>()->SetAlpha(alpha); }

void FlashEffectTween::OnEnable() {
    auto show = [this](float alpha) { SetImageAlpha(alpha); };
    SetImageAlpha(0);
    // The second tween starts when the first is done. Both belong to this component, so OnDisable
    // cancels whichever is running.
    ValueTo(this, 0, 1, _timeFirst, show).WithEase(_easingFirst).OnDone([this, show] {
        ValueTo(this, 1, 0, _timeSecond, show).WithEase(_easingSecond);
    });
}

float FlashEffectTween::ImageAlpha() const { return Get<Image>()->Alpha(); }

void BounceOnEnableAnimation::OnEnable() {
    // A growth still running from before would pull at the same scale as the new one.
    _growth.Cancel();
    object->SetLocalScale({0, 0, 0});
    _growth = ScaleTo(object, _scale, _animationDuration).WithEase(_tweenType).After(_delay);
}

void TransformSpinner::Update() {
    // A sum of 361 degrees is stored as 1, and -361 as -1, since fmod keeps the sign.
    Vector3 angles = object->LocalAngles() + _rotationPerSecond * Time::Delta();
    // Within a full turn: after a day of turning, a float's steps could be seen.
    object->SetLocalAngles(
        {std::fmod(angles.x, 360.f), std::fmod(angles.y, 360.f), std::fmod(angles.z, 360.f)});
}

Routine DelayAnimation::PlayLater() {
    co_await Seconds{startDelay};
    Get<Animator>()->Play("loading_brick_anim");
}

void AnimationParameters::OnEnable() {
    if (_randomRotation) object->SetAngle(SharedRandom::Range(_minRotation, _maxRotation));
    // Mirrors the scale it has now, so a second flip undoes the first.
    if (_randomFlipHorizontally && SharedRandom::Value() <= 0.5f)
        object->SetLocalScale(object->LocalScale() * Vector3{-1, 1, 1});
}

REGISTER(FlashEffectTween);
REGISTER(BounceOnEnableAnimation);
REGISTER(TransformSpinner);
REGISTER(DelayAnimation);
REGISTER(AnimationParameters);
REGISTER(AnimationEventBinder);
