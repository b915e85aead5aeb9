#pragma once
#include "engine/motion/animator.h"
#include "engine/motion/clip_player.h"
#include "engine/motion/ease.h"
#include "ui/binding/binding_base.h"

// Plays the clip that the model names; an empty name stops them.
class AnimationBinder : public BindingBase {
public:
    BindingInfo AnimationBindingInfo{"AnimationClip"};

    void Init() override;

    BOOST_DESCRIBE_CLASS(AnimationBinder, (BindingBase), (AnimationBindingInfo), (), ())
};

// Plays the default clip from its beginning whenever the flag comes.
class PlayAnimationBinder : public BindingBase {
public:
    BindingInfo AnimationBindingInfo{"IsHit"};

    void Init() override;

    BOOST_DESCRIBE_CLASS(PlayAnimationBinder, (BindingBase), (AnimationBindingInfo), (), ())
};

// Plays the animator's state that the model names: at announcements, not when its object is switched on. The
// clip may call GenericCallback, which sends the command.
class SingleStateAnimatorBinder : public BindingBase {
public:
    BindingInfo SingleStateAnimatorBindingInfo{"AnimatorSingleState"};
    BindingInfo AnimatorCallbackBinding{"AnimatorCallback", BindingFilter::Commands};

    void Init() override;
    void GenericCallback() { SetValue(AnimatorCallbackBinding); }
    void OnEnable() override;

protected:
    void OnModelChanged() override;

private:
    bool _skipModelChange = false;

    BOOST_DESCRIBE_CLASS(SingleStateAnimatorBinder, (BindingBase),
                         (SingleStateAnimatorBindingInfo, AnimatorCallbackBinding, GenericCallback), (), ())
};

// Shows and hides objects with a clip each way.
class AnimatedVisibilityBinder : public BindingBase {
public:
    BindingInfo ValueBinding{"Value"};
    std::vector<Ref<ClipPlayer>> Animators;  // on the objects to be shown
    std::string OpenClip, CloseClip;         // among their clips; none switches at once
    bool DeactivateObject = true;            // after the close clip
    bool Inverse = false;

    void UpdateAnimators();  // they then play only what this binder wants
    void Init() override;

private:
    void Open();
    void Close();
    Routine DeactivateAfter(Ref<Object> closing, float seconds);

    BOOST_DESCRIBE_CLASS(AnimatedVisibilityBinder, (BindingBase),
                         (ValueBinding, Animators, OpenClip, CloseClip, DeactivateObject, Inverse), (), ())
};

// Lets coins fly from one place to another, whenever the model announces a gain.
class CurrencyAddBinder : public BindingBase {
public:
    BindingInfo CoinAddBindingInfo{"Value"};

    void Init() override;

private:
    Ref<Object> _coinTemplate;
    Vector3 _localScale{1, 1, 1};
    Vector3 _positionDispersion;  // how far they spread at first, to each side
    float _entryDuration = 0.5f;  // seconds, as all here
    Ease _entryEase = Ease::Linear;
    float _moveToBankDelay = 0.3f;
    float _moveToBankDuration = 1;
    Ease _toBankEase = Ease::Linear;
    Ref<Object> _fromTransform, _toTransform;  // its own object when none is set

    void SpawnCoin(int gain);
    Routine KeepOnSpawning(int count);
    void MoveToBank(Object* coin);

    BOOST_DESCRIBE_CLASS(CurrencyAddBinder, (BindingBase), (CoinAddBindingInfo), (),
                         (_coinTemplate, _localScale, _positionDispersion, _entryDuration, _entryEase,
                          _moveToBankDelay, _moveToBankDuration, _toBankEase, _fromTransform, _toTransform))
};
