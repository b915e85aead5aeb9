/*
 * Slides a text that is wider than its parent from one end to the other and back. Each move is a
 * routine whose end starts the opposite one after measuring again, so a text that has come to fit
 * goes to the centre and rests. _move holds the one running move.
 */
#include "spare/ui/widgets/bounding_text.h"
#include <algorithm>
#include "base/register.h"
#include "engine/app/time.h"
#include "engine/objects/object.h"
#include "engine/ui/rect_transform.h"

void BoundingText::Awake() {
    _rect = object->Rect();
    _parentRect = _rect->Parent();
    _rect->onResized.Add(this, &BoundingText::OnResized);
    _parentRect->onResized.Add(this, &BoundingText::OnResized);
}

float BoundingText::Overhang() const { return _rect->Width() - _parentRect->Width(); }

// Other words may need what the last ones did not. A running move sees to it at its end.
void BoundingText::OnResized() {
    if (IsActiveAndEnabled() && !_move.IsRunning()) MoveToRight();
}

void BoundingText::MoveToRight() {
    if (Overhang() <= 0) return MoveToCenter();
    // A text 300 wide in a parent of 200 overhangs by 100, so it moves between -50 and 50, in 2
    // seconds at speed 50.
    MoveToPosition(-Overhang() / 2, _rect->AnchoredPosition().y, [this] { MoveToLeft(); });
}

void BoundingText::MoveToLeft() {
    if (Overhang() <= 0) return MoveToCenter();
    MoveToPosition(Overhang() / 2, _rect->AnchoredPosition().y, [this] { MoveToRight(); });
}

void BoundingText::MoveToCenter() {
    MoveToPosition(0, _rect->AnchoredPosition().y, [this] {
        if (Overhang() > 0) MoveToRight();
    });
}

void BoundingText::MoveToPosition(float x, float y, std::function<void()> onComplete) {
    _move.Stop();
    _move = StartRoutine(Move({x, y}, std::move(onComplete)));
}

Routine BoundingText::Move(Vector2 target, std::function<void()> onComplete) {
    Vector2 from = _rect->AnchoredPosition();
    float duration = (target - from).Length() / _animationSpeed;
    // The start lies ahead by the delay; until then t is clamped to 0 and the text stands still.
    const double start = Time::Now() + _animationDelay;
    while (Time::Now() < start + duration) {
        float t = std::clamp(float(Time::Now() - start) / duration, 0.0f, 1.0f);
        // This curve has no speed at either end, so the turns are soft.
        _rect->SetAnchoredPosition(Lerp(from, target, t * t * t * (t * (6 * t - 15) + 10)));
        co_await NextFrame{};
    }
    _rect->SetAnchoredPosition(target);
    if (onComplete) onComplete();
}

REGISTER(BoundingText);
