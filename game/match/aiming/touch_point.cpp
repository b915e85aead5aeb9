/*
 * Grows a marker where a local drag began and shrinks it when the drag ends. The drag handler's
 * event starts either tween, and LateUpdate stretches the band to the pointer in between, more
 * opaque while the aim is in the target zone.
 */
#include "match/aiming/touch_point.h"
#include "base/register.h"
#include "engine/app/input.h"
#include "engine/draw/camera.h"
#include "engine/motion/tween.h"
#include "engine/objects/object.h"
#include "match/aiming/drag_handler.h"
#include "match/player_controller.h"

namespace {
constexpr float slack = 0.35f, armed = 0.9f;  // opacity of the band before and while letting go fires
}  // namespace

void TouchPoint::Awake() {
    _player = FindInParents<PlayerController>();
    _originalScale = object->LocalScale();
    object->SetLocalScale({});
}

void TouchPoint::Start() { _player->dragHandler->onDragingChange.Add(this, &TouchPoint::OnDragingChange); }

void TouchPoint::OnDragingChange(bool dragging) {
    if (!_player->IsLocal() || _player->dragHandler->IsOverridenBySlider()) return;
    if (dragging && Input::IsButtonHeld() && Camera::Main())
        Show();
    else
        Hide();
}

void TouchPoint::Show() {
    _isShowing = true;
    object->SetPosition(Camera::Main()->ScreenToWorld(_player->dragHandler->PullStart()));
    // An original scale of 1 at a spawnVelocity of 10 takes 0.1 seconds.
    ScaleTo(object, _originalScale, GrowTime()).WithEase(Ease::OutBack);
}

void TouchPoint::Hide() {
    _isShowing = false;
    ScaleTo(object, {}, GrowTime()).WithEase(Ease::InQuad);
}

void TouchPoint::LateUpdate() {
    // At zero scale a world point has no local counterpart, so the band waits until the marker has
    // begun to grow.
    if (!_isShowing || object->LocalScale().x <= 0) return;
    Vector2 finger = object->ToLocal(Camera::Main()->ScreenToWorld(Input::PointerPosition()));
    _band->points = {{}, finger};
    _band->SetAlpha(_player->dragHandler->IsInTargetZone() ? armed : slack);
}

REGISTER(TouchPoint);
