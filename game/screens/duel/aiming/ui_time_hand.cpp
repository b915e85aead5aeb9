/*
 * Plays a short demonstration of aiming for a player who lets his time run down. Timer events
 * decide when the hand comes; a routine then changes only its alpha and _offset, and LateUpdate
 * turns _offset into a place relative to the slider. Aiming, a change of turn or a change of
 * visibility hides it. Hiding switches the object off and ends the routine, so a later timer event
 * can start it afresh.
 */
#include "screens/duel/aiming/ui_time_hand.h"
#include "base/register.h"
#include "engine/app/time.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/rect_transform.h"
#include "match/aiming/aiming_guide.h"
#include "match/aiming/pointer.h"
#include "match/gameplay_controller.h"
#include "match/player_controller.h"
#include "match/tutorial_events.h"
#include "profile/tutorial_controller.h"
#include "pvp/shoot_pvp.h"
#include "screens/duel/aiming/ui_steering_slider.h"

namespace {
// World units from the slider's middle.
constexpr Vector2 onSlider{0, -UITimeHand::HandOffsetY};
// The hand strokes between {3, -1.35} and {-3, -1.35}: its own place is below the slider, so that
// the fingertip lies on it.
constexpr Vector2 onItsRight{UITimeHand::TargetPosX, onSlider.y}, onItsLeft{-onItsRight.x, onSlider.y};
constexpr Vector2 onBoard{0, 4.4f}, pulledDown{0, 2};
constexpr float idleShare = 0.75f;                // of the turn's time: with less left the hand comes
constexpr float fadeTime = 0.5f, strokeTime = 1;  // seconds

// The learner is shown his first shot at once.
bool IsTeaching() {
    return TutorialController::StepCompleted(TutorialStep::hand_over_slider) &&
           !TutorialController::StepCompleted(TutorialStep::player_shoot_1);
}
}  // namespace

void UITimeHand::Awake() {
    _handImage = Get<Image>();
    GameplayController::onGameStarted.Add(this, &UITimeHand::OnGameStarted);
    GameplayController::onGameEnded.Add(this, &UITimeHand::OnGameEnded);
    GameplayStateShootPVP::onTimer.Add(this, &UITimeHand::OnTimer);
    TutorialEvents::onTimer.Add(this, &UITimeHand::OnTimer);
    for (auto* event :
         {&GameplayStateShoot::onTurnStarted, &GameplayStateShoot::onTurnEnded,
          &TutorialEvents::onTurnStarted, &TutorialEvents::onTurnEnded, &TutorialEvents::onShot})
        event->Add(this, [this](PlayerController*) { HideHand(); });
    // Added after the hiding handler of the same event. Were that one to run later, it would
    // switch the hand off again.
    TutorialEvents::onTurnStarted.Add(this, [this](PlayerController*) {
        if (IsTeaching()) ShowHand(_steeringSlider->IsVisible());
    });
    _steeringSlider->onStartedAiming.Add(this, &UITimeHand::HideHand);
    _steeringSlider->onChangedVisibility.Add(this, [this](bool) { HideHand(); });
}

void UITimeHand::OnGameStarted(GameplayController* controller) {
    // Taken anew for each game, and released from its handler in OnGameEnded.
    _aimingGuide = controller->LocalPlayerController()->pointer->AimingGuide();
    _aimingGuide->OnVisibilityChanged.Add(this, [this](bool) { HideHand(); });
}

void UITimeHand::OnGameEnded(GameplayController*) {
    if (_aimingGuide) _aimingGuide->OnVisibilityChanged.RemoveAll(this);
}

void UITimeHand::OnTimer(PlayerController* player, float left, float total) {
    // With 20 seconds in all, the hand stays away at 15 left (0.75) and may come at 14 (0.7).
    // While teaching, the time left doesn't matter.
    if ((left / total >= idleShare && !IsTeaching()) || !player->HasTurn() || !player->IsLocal()) return;
    // A running demonstration isn't restarted. Once it is over, the next timer event may play it
    // again.
    if (_steeringSlider->IsAiming() || !_aimingGuide->IsHidden() || _animation.IsRunning()) return;
    ShowHand(_steeringSlider->IsVisible());
}

void UITimeHand::ShowHand(bool isSliderVisible) {
    if (!object->Parent()->IsActive()) return;
    // Must be active before the routine starts, since an inactive object doesn't keep its
    // routines.
    object->SetActive(true);
    StopRoutines();
    _animation = StartRoutine(Animate(isSliderVisible));
}

void UITimeHand::HideHand() { object->SetActive(false); }  // which ends its routines

// Along the canvas's own axes: it turns with the camera.
void UITimeHand::LateUpdate() {
    const Object* canvas = object->Rect()->RootCanvas()->object;
    Vector2 offset =
        Vector2(canvas->Right()).Normalized() * _offset.x + Vector2(canvas->Up()).Normalized() * _offset.y;
    // The slider's place is read anew each frame, so the hand follows while it slides in.
    object->SetPosition(Vector2(_steeringSlider->object->Position()) + offset);
}

Routine UITimeHand::Animate(bool isSliderVisible) {
    // Set before the fade, so the hand appears where its first stroke begins.
    _offset = isSliderVisible ? onSlider : onBoard;
    co_await Fade(0, 1);
    if (isSliderVisible) {
        co_await SlideTo(onItsRight);
        co_await SlideTo(onItsLeft);
    } else {
        co_await SlideTo(pulledDown);
    }
    co_await Fade(1, 0);
    // Comes last, because it ends this very routine.
    HideHand();
}

Routine UITimeHand::Fade(float from, float to) {
    for (float time = 0; time < fadeTime; time += Time::Delta()) {
        _handImage->SetAlpha(Lerp(from, to, time / fadeTime));
        co_await NextFrame{};
    }
}

Routine UITimeHand::SlideTo(Vector2 goal) {
    // Kept apart, as the loop overwrites _offset. Strokes thus join up: the one to the left covers
    // 6 units in the time the first took for 3.
    const Vector2 start = _offset;
    for (float time = 0; time < strokeTime; time += Time::Delta()) {
        _offset = Lerp(start, goal, time / strokeTime);
        co_await NextFrame{};
    }
}

REGISTER(UITimeHand);
