/*
 * Moves a content rect inside a viewport by finger, wheel, code and its own momentum. The drag
 * handlers place it from where finger and content were when the drag began; LateUpdate then
 * measures the speed during a drag, or lets Glide spend that speed and bring the content back from
 * beyond its ends. _lastPosition must still hold the last frame's place whenever Speed is asked.
 * Listeners are told from LateUpdate alone.
 */
#include "engine/ui/scroll_rect.h"
#include <algorithm>
#include <cmath>
#include "base/register.h"
#include "engine/app/time.h"
#include "engine/objects/object.h"
#include "engine/ui/rect_transform.h"

namespace {
constexpr float stillSpeed = 1;      // canvas units a second
constexpr float glidingSpeed = 100;  // that is seen, canvas units a second
constexpr float dragMemory = 10;     // how fast the speed follows the finger, a second
constexpr float overshootPull = 0.55f;

// How far a content gives way when it is pulled this far beyond its end.
float Stretched(float beyond, float length) {
    if (length <= 0) return 0;
    // Small pulls move the content by about 0.55 of their way, larger ones by less and less, and
    // never by the whole length: 100 beyond the end of a 400 long view gives about 48.
    return (1 - 1 / (std::abs(beyond) * overshootPull / length + 1)) * length * (beyond < 0 ? -1.f : 1.f);
}

// A spring without swing: from a place to another in about this time.
float Spring(float from, float to, float& speed, float seconds, float delta) {
    float omega = 2 / std::max(seconds, 0.0001f), x = omega * delta;
    float fading = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
    float way = from - to, pull = (speed + omega * way) * delta;
    speed = (speed - omega * pull) * fading;
    return to + (way + pull) * fading;
}
}  // namespace

RectTransform* ScrollRect::Viewport() const { return viewport ? viewport.Get() : object->Rect(); }

void ScrollRect::OnEnable() {
    _toldView = Viewport() ? Viewport()->GetRect() : Rect{};
    _toldContent = ContentRect();
}

void ScrollRect::OnDisable() {
    _isDragging = false;
    velocity = {};
}

Rect ScrollRect::ContentRect() const { return content && Viewport() ? content->RectIn(Viewport()) : Rect{}; }

// The way back to where the content fills its viewport, after a move. One that is too small for that stays at
// the upper left.
Vector2 ScrollRect::Overshoot(Vector2 move) const {
    constexpr float rounding = 0.01f;
    Rect view = Viewport()->GetRect(), inner = ContentRect();
    Vector2 back;
    // left below 0 is a gap at the content's left, right above 0 one at its right. min keeps the
    // cure of the second from opening the first: a view from 0 to 100 and a content from -10 to 50
    // give 10 and 50, so it moves by 10.
    float left = view.x - inner.x - move.x, right = view.x + view.width - inner.x - inner.width - move.x;
    float bottom = view.y - inner.y - move.y, top = view.y + view.height - inner.y - inner.height - move.y;
    if (horizontal) back.x = left < -rounding ? left : right > rounding ? std::min(right, left) : 0;
    if (vertical) back.y = top > rounding ? top : bottom < -rounding ? std::max(bottom, top) : 0;
    return back;
}

void ScrollRect::MoveContent(Vector2 position) {
    Vector2 now = content->AnchoredPosition();
    if (!horizontal) position.x = now.x;
    if (!vertical) position.y = now.y;
    if (position != now) content->SetAnchoredPosition(position);
}

Vector2 ScrollRect::NormalizedPosition() const {
    if (!content || !Viewport()) return {};
    Rect view = Viewport()->GetRect(), inner = ContentRect();
    auto share = [](float viewFrom, float viewLength, float from, float length) {
        constexpr float rounding = 0.01f;
        // A content that fits would divide by 0 or less. Otherwise a view of 100, 50 into a
        // content of 300, gives 50 / 200 = 0.25; beyond the ends the result leaves 0 to 1.
        if (length <= viewLength + rounding) return viewFrom > from + rounding ? 1.f : 0.f;
        return (viewFrom - from) / (length - viewLength);
    };
    return {share(view.x, view.width, inner.x, inner.width),
            share(view.y, view.height, inner.y, inner.height)};
}

void ScrollRect::SetNormalizedPosition(Vector2 position) {
    if (!content || !Viewport()) return;
    Rect view = Viewport()->GetRect(), inner = ContentRect();
    Vector2 hidden{std::max(inner.width - view.width, 0.f), std::max(inner.height - view.height, 0.f)};
    Vector2 corner = Vector2{view.x, view.y} - position * hidden;
    // Goes past MoveContent, so it also moves along an axis that the player can't scroll. A
    // velocity stays and carries the content on.
    content->SetAnchoredPosition(content->AnchoredPosition() + corner - Vector2{inner.x, inner.y});
}

// A tap that stops a gliding list was not meant for what lies there.
void ScrollRect::OnPotentialDrag(PointerEventData* event) {
    if (_seenSpeed.Length() > glidingSpeed) event->canClick = false;
    velocity = {};
}

void ScrollRect::OnBeginDrag(PointerEventData* event) {
    if (event->id < -1 || !content || !Viewport()) return;
    // Begins where the pointer was before this event's move, so that this first piece of the way
    // counts too.
    _isDragging = Viewport()->ScreenToLocal(event->position - event->delta, _dragFrom);
    _contentFrom = _lastPosition = content->AnchoredPosition();
}

void ScrollRect::OnDrag(PointerEventData* event) {
    Vector2 finger;
    if (!_isDragging || !content || !Viewport()->ScreenToLocal(event->position, finger)) return;
    Vector2 position = _contentFrom + finger - _dragFrom;
    if (edges != ScrollEdges::Open) {
        // Overshoot measures from the content's present place, so it needs the difference and not
        // the position.
        Vector2 back = Overshoot(position - content->AnchoredPosition());
        position += back;
        Vector2 size = Viewport()->Size();
        if (edges == ScrollEdges::Elastic)
            position -= Vector2{Stretched(back.x, size.x), Stretched(back.y, size.y)};
    }
    MoveContent(position);
}

void ScrollRect::OnEndDrag(PointerEventData*) {
    // LateUpdate glides once _isDragging is off, so a last move in this frame has to be counted
    // here. Without a move, a speed of 0 would be blended in and slow the throw.
    if (_isDragging && content && content->AnchoredPosition() != _lastPosition) FollowFinger();
    _isDragging = false;
}

// Lets the content glide on as fast as it was pulled.
void ScrollRect::FollowFinger() {
    // At 60 frames a second each frame takes over a sixth of the difference, and one of 0.1
    // seconds or more all of it. The speed therefore fades while the finger rests.
    if (inertia) velocity = Lerp(velocity, Speed(), std::min(Time::UnscaledDelta() * dragMemory, 1.f));
}

Vector2 ScrollRect::Speed() const {
    const float delta = Time::UnscaledDelta();
    return delta > 0 ? (content->AnchoredPosition() - _lastPosition) / delta : Vector2{};
}

void ScrollRect::OnScroll(PointerEventData* event) {
    if (!content || !Viewport()) return;
    Vector2 steps = event->scroll;
    if (!vertical) steps.x -= steps.y;  // down is on
    Vector2 position = content->AnchoredPosition() - steps * wheelStep;
    // Elastic edges don't give way to the wheel: it stops at the end.
    if (edges != ScrollEdges::Open) position += Overshoot(position - content->AnchoredPosition());
    MoveContent(position);
}

void ScrollRect::Glide() {
    float delta = Time::UnscaledDelta();
    Vector2 position = content->AnchoredPosition();
    Vector2 back = edges == ScrollEdges::Open ? Vector2{} : Overshoot({});
    if (back == Vector2{} && velocity == Vector2{}) return;
    for (float Vector2::*axis : {&Vector2::x, &Vector2::y}) {
        if (edges == ScrollEdges::Elastic && back.*axis != 0) {
            float target = position.*axis + back.*axis;
            position.*axis = Spring(position.*axis, target, velocity.*axis, elasticity, delta);
            if (std::abs(velocity.*axis) < stillSpeed) {
                velocity.*axis = 0;
                // The spring only creeps towards its target, so the last half unit is jumped.
                if (std::abs(position.*axis - target) < 0.5f) position.*axis = target;
            }
        } else if (inertia) {
            // The power makes the loss independent of the frame rate: at 0.135, a speed of 1000 is
            // 135 after a second.
            velocity.*axis *= std::pow(deceleration, delta);
            if (std::abs(velocity.*axis) < stillSpeed) velocity.*axis = 0;
            position.*axis += velocity.*axis * delta;
        } else {
            velocity.*axis = 0;
        }
    }
    if (edges == ScrollEdges::Clamped) {
        Vector2 beyond = Overshoot(position - content->AnchoredPosition());
        position += beyond;
        if (beyond.x != 0) velocity.x = 0;
        if (beyond.y != 0) velocity.y = 0;
    }
    MoveContent(position);
}

void ScrollRect::LateUpdate() {
    if (!content || !Viewport()) return;
    _isDragging ? FollowFinger() : Glide();
    // Must come before _lastPosition is renewed, or the speed would be 0.
    _seenSpeed = Speed();
    _lastPosition = content->AnchoredPosition();

    Rect view = Viewport()->GetRect(), inner = ContentRect();
    if (view == _toldView && inner == _toldContent) return;
    // Noted before the calls, so that a move made by a listener is told in the next frame.
    _toldView = view;
    _toldContent = inner;
    Vector2 position = NormalizedPosition();
    onValueChanged(position);
    Call(_changed, Value(position));
}

REGISTER(ScrollRect);
