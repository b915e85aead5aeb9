/*
 * Scales a circle by how far the finger has strayed, and its root in or out as a whole. The slider
 * calls Refresh during a drag.
 */
#include "screens/duel/aiming/ui_cancel_shot.h"
#include <algorithm>
#include "base/register.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/rect_transform.h"
#include "screens/duel/aiming/ui_steering_slider.h"

namespace {
constexpr float aboveFinger = 1.5f;  // world units
constexpr float scaleTime = 0.15f;   // seconds
}  // namespace

void UICancelShot::Awake() {
    // Matches _isVisible, which starts false: SetVisible would skip a Hide and leave the root
    // showing.
    _root->object->SetLocalScale({});
    _steeringSlider->onChangedVisibility.Add(this, [this](bool) { Hide(); });
    _steeringSlider->onChangedDragState.Add(this, [this](bool) { Hide(); });
}

void UICancelShot::Refresh(float distance, Vector2 finger) {
    if (distance < _distanceToShowCancelShot || distance == _distanceToCancelShot) return Hide();
    if (distance < _distanceToCancelShot) Show();
    // With the default distances 1 and 2, a finger 1.5 away gives 0.5 / 1 = 0.5, a circle of half
    // size.
    float fill = std::min(
        (distance - _distanceToShowCancelShot) / (_distanceToCancelShot - _distanceToShowCancelShot), 1.0f);
    _circleFill->object->SetLocalScale({fill, fill, 1});
    // Of the screen, however it is turned.
    Vector2 up = Vector2(_root->RootCanvas()->object->Up()).Normalized();
    _root->object->SetPosition(finger + up * aboveFinger);
}

void UICancelShot::SetVisible(bool isVisible) {
    // Refresh asks for Show repeatedly, and without this each call would restart the animation.
    if (std::exchange(_isVisible, isVisible) == isVisible) return;
    _scaleAnimation.Cancel();
    _scaleAnimation = ScaleTo(_root->object, isVisible ? Vector3{1, 1, 1} : Vector3{}, scaleTime);
}

REGISTER(UICancelShot);
