#pragma once
#include "engine/motion/tween.h"
#include "engine/objects/behaviour.h"

class Image;
class RectTransform;
class UISteeringSlider;

// A circle above a finger that strays from the steering slider. When it is full, the aim is taken back.
class UICancelShot : public Behaviour {
public:
    void Awake() override;

    float DistanceToCancelShot() const { return _distanceToCancelShot; }
    void Refresh(float distance, Vector2 finger);  // from the slider; both in the world
    void Show() { SetVisible(true); }
    void Hide() { SetVisible(false); }

private:
    Ref<UISteeringSlider> _steeringSlider;
    Ref<RectTransform> _root;
    Ref<Image> _circleFill;
    float _distanceToShowCancelShot = 1, _distanceToCancelShot = 2;  // world units
    Tween _scaleAnimation;
    bool _isVisible = false;

    void SetVisible(bool isVisible);

    BOOST_DESCRIBE_CLASS(UICancelShot, (Behaviour), (), (),
                         (_steeringSlider, _root, _circleFill, _distanceToShowCancelShot,
                          _distanceToCancelShot))
};
