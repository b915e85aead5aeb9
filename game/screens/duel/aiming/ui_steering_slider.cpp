/*
 * Turns a slider's value into an aiming angle, and the release of the finger into a shot. Turn
 * events make the slider active for the local player and slide it in; a press then starts the aim,
 * drags update the angle and the cancel circle, and letting go fires. Aims start and end in
 * SetDragState, which keeps the drag handler, the stored finger, the handle's way back and the
 * listeners in step. It does nothing without _player, which is set only between the start and the
 * end of a game.
 */
#include "screens/duel/aiming/ui_steering_slider.h"
#include <algorithm>
#include <cmath>
#include "base/register.h"
#include "core/store/prefs_keys.h"
#include "engine/app/input.h"
#include "engine/app/prefs.h"
#include "engine/app/time.h"
#include "engine/ui/canvas.h"
#include "engine/ui/event_system.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/slider.h"
#include "engine/ui/tweens.h"
#include "match/aiming/drag_handler.h"
#include "match/aiming/shoot_handler.h"
#include "match/gameplay_controller.h"
#include "match/player_controller.h"
#include "match/states/shoot.h"
#include "match/tutorial_events.h"
#include "profile/tutorial_controller.h"
#include "screens/duel/aiming/ui_cancel_shot.h"

namespace {
constexpr float middle = 0.5f;
constexpr float fullSweep = 180;        // degrees from end to end
constexpr Vector2 outOfSight{0, -600};  // from the container's anchor, at the lower edge of the screen
constexpr float slideTime = 0.3f;       // seconds
constexpr float bounceScale = 1.1f, bounceTime = 0.5f;
constexpr float hintTime = 3;      // seconds
constexpr double focusTime = 0.2;  // seconds, within which a press is the one that brought the window up

// The system has taken the finger away: nobody let go.
bool IsCancelled(const PointerEventData* finger) {
    // Fingers are matched by their id, while a cancelled mouse touch matches whichever negative id
    // the press has.
    return std::ranges::any_of(Input::Touches(), [finger](const Touch& touch) {
        return touch.phase == TouchPhase::Cancelled &&
               (touch.isMouse ? finger->id < 0 : touch.id == finger->id);
    });
}
}  // namespace

void UISteeringSlider::Awake() {
    // Read before SlideTo moves the container away, as turns and presses bring it back to this
    // place.
    _initAnchorPosition = _container->AnchoredPosition();
    SlideTo(outOfSight, 0);
    _slider = Get<Slider>();
    _slider->SetMinValue(0);
    _slider->SetMaxValue(1);
    _slider->SetValue(middle);
    SetIsActive(false);

    GameplayController::onGameStarted.Add(this, &UISteeringSlider::OnGameStarted);
    GameplayController::onGameEnded.Add(this, &UISteeringSlider::OnGameEnded);
    GameplayStateShoot::onTurnStarted.Add(this, &UISteeringSlider::OnTurnStarted);
    TutorialEvents::onTurnStarted.Add(this, &UISteeringSlider::OnTurnStarted);
    GameplayStateShoot::onPlayerShoot.Add(this, &UISteeringSlider::OnTurnEnded);
    TutorialEvents::onTurnEnded.Add(this, &UISteeringSlider::OnTurnEnded);
}

void UISteeringSlider::OnDisable() {
    if (_isAiming) SetDragState(false);
}

void UISteeringSlider::OnFocus(bool isFocused) {
    if (isFocused) _focusedAt = Time::SinceStart();
}

void UISteeringSlider::SetIsActive(bool isActive) {
    _isActive = isActive;
    // Asks IsActive and not the argument, so the slider stays disabled as long as no player is
    // known.
    _slider->SetEnabled(IsActive());
}

void UISteeringSlider::SetIsVisible(bool isVisible) {
    _isVisible = isVisible;
    // Hiding works through the canvas group and leaves the object enabled, so OnDisable won't end
    // a running aim.
    if (_isAiming && !isVisible) SetDragState(false);
    _canvasGroup->SetAlpha(isVisible ? 1 : 0);
    _canvasGroup->SetInteractable(isVisible);
    _canvasGroup->blocksPointers = isVisible;
    Prefs::SetInt(PrefsKeys::SteeringSliderVisible, isVisible);
    onChangedVisibility(isVisible);
}

// ---- Turns

void UISteeringSlider::OnGameStarted(GameplayController* controller) {
    _player = controller->LocalPlayerController();
    // Whatever ends the aim, be it a popup, takes it from the finger.
    _player->dragHandler->onDragingChange.Add(this, [this](bool isDragging) {
        if (_isAiming && !isDragging) SetDragState(false);
    });
    SetIsActive(false);
}

void UISteeringSlider::OnGameEnded(GameplayController*) {
    // Must come before _player is cleared: without it SetDragState returns at once and the aim
    // would never be let go.
    if (_player) OnTurnEnded(_player);
    _player = nullptr;
}

void UISteeringSlider::OnTurnStarted(PlayerController* player) {
    // The opponent's turn comes here too, and switches the slider off.
    SetIsActive(player == _player);
    if (!IsActive()) return;
    SetDragState(false);
    SlideTo(_initAnchorPosition, slideTime);
    if (!_canPlayBouncyAnimation || !GameplayController::Tutorial()) return;
    // Brings the scale back to 1, so that a bounce left from an earlier turn doesn't run on beside
    // the new one.
    StopBouncing();
    _bouncyAnimation = ScaleTo(object, {bounceScale, bounceScale, 1}, bounceTime).PingPong();
}

void UISteeringSlider::OnTurnEnded(PlayerController* player) {
    if (player != _player) return;
    SetIsActive(false);
    SetDragState(false);
    SlideTo(outOfSight, slideTime);
}

void UISteeringSlider::SlideTo(Vector2 position, float seconds) {
    if (!_animateOnTurnChange) return;
    _slide.Cancel();
    _slide = MoveAnchoredTo(_container, position, seconds).WithEase(Ease::OutCubic);
}

void UISteeringSlider::StopBouncing() {
    _bouncyAnimation.Cancel();
    object->SetLocalScale({1, 1, 1});
}

// ---- The finger

void UISteeringSlider::OnPointerDown(PointerEventData* event) {
    // Negative ids are the mouse's, and of these only -1 may steer.
    if (!IsActive() || event->id < -1) return;
    // If the window got its focus at 10.0, a press at 10.1 is dropped and one at 10.3 steers. The
    // initial -1 holds up no press.
    const bool isForTheWindow = Time::SinceStart() < _focusedAt + focusTime;
    if (_isAiming || isForTheWindow) return EventSystem::CancelPress(event);  // one finger steers
    _canPlayBouncyAnimation = false;
    StopBouncing();
    _returnToMiddle.Cancel();
    SlideTo(_initAnchorPosition, 0);  // it doesn't move on under the finger
    if (GameplayController::Tutorial()) CountTutorialTouch();
    // Set before the aim starts, so that whatever ends it finds the press to cancel.
    _finger = event;
    SetDragState(true);
    AimByHandle();  // which has jumped to the finger
}

void UISteeringSlider::AimByHandle() {
    // The middle is straight ahead: a value of 0.5 gives 0 degrees, 0.25 gives 45, and the ends 0
    // and 1 give 90 and -90.
    _player->dragHandler->SetAngle((middle - _slider->Value()) * fullSweep);
}

void UISteeringSlider::OnDrag(PointerEventData* event) {
    if (!_isAiming || !IsActive() || event != _finger) return;
    Vector2 finger = object->Rect()->GetCanvas()->ScreenToWorld(event->position);
    // Only the height counts, as moving sideways is how one steers.
    float distance = std::fabs(object->Position().y - finger.y);
    _cancelShot->Refresh(distance, finger);
    AimByHandle();
    // Ends the aim without a shot. The later release finds _isAiming false and is ignored.
    if (distance > _cancelShot->DistanceToCancelShot()) SetDragState(false);
}

void UISteeringSlider::OnPointerUp(PointerEventData* event) {
    if (!_isAiming || !IsActive() || event != _finger) return;
    // Cleared first, so that SetDragState doesn't cancel a press that is ending by itself.
    _finger = nullptr;
    // The angle is read before SetDragState lets go of the aim. A cancelled touch skips the shot,
    // but its aim still ends below.
    if (!IsCancelled(event)) _player->shootHandler->MakeLocalShoot(_player->dragHandler->Angle());
    SetDragState(false);
}

void UISteeringSlider::SetDragState(bool isDragging) {
    if (!_player) return;
    DragHandler* aim = _player->dragHandler;
    aim->SetOverride(isDragging);
    // Raised only when an aim begins, whereas onChangedDragState is raised by every call that gets
    // past the player check.
    if (isDragging && !_isAiming) onStartedAiming();
    // Changed before LetGo: should that report the end of the drag, the listener from
    // OnGameStarted sees no aim and doesn't call this again.
    _isAiming = isDragging;
    if (isDragging) {
        aim->Grab();
    } else {
        aim->LetGo();
        // This press alone: another finger may hold a tooltip open.
        if (PointerEventData* finger = std::exchange(_finger, nullptr)) EventSystem::CancelPress(finger);
        _returnToMiddle.Cancel();
        _returnToMiddle = ValueTo(this, _slider->Value(), middle, _slideToMidTime,
                                  [this](float value) { _slider->SetValue(value); });
    }
    onChangedDragState(isDragging);
}

void UISteeringSlider::CountTutorialTouch() {
    using Step = TutorialController::NewStep;
    // Counts presses and not shots, so an aim taken back counts too. It starts at 1, which makes
    // the first press case 1; from the fifth on nothing happens.
    switch (_shotsCount++) {
        case 1:
            TutorialEvents::Say(true, "TUTORIAL_BUBBLE_AIMANDRELEASE", hintTime);
            TutorialController::CompleteTutorialStep(Step::slider_tap);
            return TutorialController::CompleteTutorialStep(Step::speech_aim);
        case 2: return TutorialController::CompleteTutorialStep(Step::player_aim_2);
        case 3: return TutorialController::CompleteTutorialStep(Step::player_aim_3);
        case 4: return TutorialController::CompleteTutorialStep(Step::player_aim_4);
    }
}

REGISTER(UISteeringSlider);
