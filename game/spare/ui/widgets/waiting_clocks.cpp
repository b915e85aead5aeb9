/*
 * Animates clocks from a running count of seconds. Each Update adds the frame time, scaled by the
 * speed, reads the curves at the new count and hands the results to shared helpers, which turn the
 * hands and, for two of the classes, move and stretch the face. The simple clocks skip all this
 * while they are switched off, and their count waits.
 */
#include "spare/ui/widgets/waiting_clocks.h"
#include <cmath>
#include "base/register.h"
#include "engine/app/time.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text.h"

namespace {
void TurnHands(Object* minutes, Object* hours, float rounds, float time) {
    minutes->SetLocalAngle(rounds * -360);
    // The hour hand goes a twelfth as far as the minute hand, and 30 degrees more for each whole
    // second. With 0.5 rounds at 2.7 seconds it stands at -15 - 60 = -75.
    hours->SetLocalAngle(rounds * -360 / 12 - std::trunc(time) * 30);
}

void ShakeFace(RectTransform* face, float scale, float scaleOffset, float move, float moveRange) {
    // A scale of 0.5 leaves the face as it is; 1 with an offset of 0.05 makes it 1.05 wide and
    // 0.95 high.
    float swelling = scaleOffset * (scale - 0.5f) * 2;
    face->object->SetLocalScale({1 + swelling, 1 - swelling, 1});
    // A move of 0 puts the face straight above its anchor, and 1 brings it round to there again.
    float angle = move * 2 * pi + pi / 2;
    face->SetAnchoredPosition({moveRange * std::cos(angle), moveRange * std::sin(angle)});
}

void ShowSeconds(Text* text, float seconds) { text->SetText(std::to_string(std::lround(seconds))); }
}  // namespace

void ClockAnimator::Update() {
    _seconds += Time::Delta() * animationSpeed;
    // Counted apart from the hands, so a negative multiplier reads the move curve backwards.
    _moveSeconds += Time::Delta() * animationSpeed * moveSpeedMultiplier;
    TurnHands(handMinutes, handHours, rotateCurve.At(_seconds), _seconds);
    ShakeFace(clockFace, scaleCurve.At(_seconds), scaleOffset, moveCurve.At(_moveSeconds), moveRange);
}

void SimpleClockAnimator::SetAnimate(bool on) {
    if (_animate == on) return;
    _animate = on;
    // The count is kept, so the hour hand stays at its whole hours and the next run goes on from
    // there.
    if (!on) TurnHands(handMinutes, handHours, rotateCurve.At(0), _seconds);
}

void SimpleClockAnimator::Update() {
    if (!_animate) return;
    _seconds += Time::Delta() * animationSpeed;
    TurnHands(handMinutes, handHours, rotateCurve.At(_seconds), _seconds);
}

namespace VIDaz::Templates {
void ShakingClockAnimator::Awake() {
    if (timerText) timerText->object->SetActive(showTimer);
}

void ShakingClockAnimator::Update() {
    _elapsedSeconds += Time::Delta() * animationSpeed;
    _moveSeconds += Time::Delta() * animationSpeed * moveSpeedMultiplier;
    TurnHands(handMinutes, handHours, rotationCurve.At(_elapsedSeconds), _elapsedSeconds);
    ShakeFace(clockFace, scaleCurve.At(_elapsedSeconds), scaleOffset, movementCurve.At(_moveSeconds),
              moveRange);
    // The division takes the speed out again: a count of 12 at speed 3 shows 4.
    if (showTimer && timerText) ShowSeconds(timerText, _elapsedSeconds / animationSpeed);
}

void SimpleClockAnimator::Awake() {
    if (timerText) timerText->object->SetActive(showTimer);
}

void SimpleClockAnimator::SetAnimate(bool on) {
    if (_animate == on) return;
    _animate = on;
    if (!on) TurnHands(handMinutesParent, handHoursParent, rotationCurve.At(0), _elapsedSeconds);
}

void SimpleClockAnimator::Update() {
    if (!_animate) return;
    _elapsedSeconds += Time::Delta() * animationSpeed;
    TurnHands(handMinutesParent, handHoursParent, rotationCurve.At(_elapsedSeconds), _elapsedSeconds);
    if (showTimer && timerText) ShowSeconds(timerText, _elapsedSeconds / animationSpeed);
}
}  // namespace VIDaz::Templates

REGISTER(ClockAnimator);
REGISTER(SimpleClockAnimator);
REGISTER(VIDaz::Templates::ShakingClockAnimator);
REGISTER(VIDaz::Templates::SimpleClockAnimator);
