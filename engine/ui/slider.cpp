/*
 * Keeps a number within a range and places a fill and a handle by its share of that range.
 * Pointer, arrow keys and setters all end in Change, which clamps, stores, shows and then tells
 * the listeners, who therefore find the new value in place. ShareAt is the reverse of Show: it
 * turns a pointer's place on the track into a share.
 */
#include "engine/ui/slider.h"
#include <algorithm>
#include <cmath>
#include "base/register.h"
#include "engine/objects/object.h"
#include "engine/ui/rect_transform.h"

namespace {
constexpr float stepShare = 0.1f;  // of the range, for an arrow key

bool IsVertical(SliderDirection d) {
    return d == SliderDirection::BottomToTop || d == SliderDirection::TopToBottom;
}
bool IsBackwards(SliderDirection d) {
    return d == SliderDirection::RightToLeft || d == SliderDirection::TopToBottom;
}
}  // namespace

void Slider::OnEnable() {
    Selectable::OnEnable();
    // The minimum may be greater than the maximum, and std::clamp needs its bounds in order.
    // Listeners aren't told of this correction.
    _value = std::clamp(_value, std::min(_minValue, _maxValue), std::max(_minValue, _maxValue));
    Show();
}

void Slider::Change(float value, bool isForced) {
    // NaN passes the clamp and differs from every number, so it would be stored and told.
    if (std::isnan(value)) return;
    value = std::clamp(value, std::min(_minValue, _maxValue), std::max(_minValue, _maxValue));
    bool isOther = value != _value;
    _value = value;
    if (isOther || isForced) Show();
    if (!isOther) return;
    onValueChanged(value);
    Call(_changed, ::Value(value));
}

void Slider::SetValue(float value) { Change(value); }

void Slider::SetMinValue(float value) {
    _minValue = value;
    // Forced, since the share moves even if the value doesn't: 5 in 0 to 10 stands at 0.5, and at
    // 0.25 once the maximum is 20.
    Change(_value, true);
}

void Slider::SetMaxValue(float value) {
    _maxValue = value;
    Change(_value, true);
}

void Slider::SetDirection(SliderDirection direction) {
    _direction = direction;
    Show();
}

float Slider::NormalizedValue() const {
    return _maxValue == _minValue ? 0 : (_value - _minValue) / (_maxValue - _minValue);
}

void Slider::SetNormalizedValue(float share) { Change(Lerp(_minValue, _maxValue, share)); }

void Slider::Show() {
    float share = NormalizedValue();
    float Vector2::*axis = IsVertical(_direction) ? &Vector2::y : &Vector2::x;
    if (fill) {
        // Only the anchors along the slider's axis change. A share of 0.3 fills 0 to 0.3, or 0.7
        // to 1 when backwards.
        Vector2 low = fill->AnchorMin(), high = fill->AnchorMax();
        low.*axis = IsBackwards(_direction) ? 1 - share : 0;
        high.*axis = IsBackwards(_direction) ? 1 : share;
        fill->SetAnchors(low, high);
    }
    if (handle) {
        Vector2 low = handle->AnchorMin(), high = handle->AnchorMax();
        low.*axis = high.*axis = IsBackwards(_direction) ? 1 - share : share;
        handle->SetAnchors(low, high);
    }
}

bool Slider::ShareAt(PointerEventData* event, float& share) const {
    const RectTransform* moving = handle ? handle.Get() : fill.Get();
    // Anchors are shares of the parent's rect, so the pointer must be measured in that same rect
    // to match what Show does.
    const RectTransform* track = moving ? moving->Parent() : object->Rect();
    Vector2 local;
    if (!track || !track->ScreenToLocal(event->position, local)) return false;
    Rect rect = track->GetRect();
    float along = IsVertical(_direction) ? local.y - rect.y : local.x - rect.x;
    float length = IsVertical(_direction) ? rect.height : rect.width;
    if (length <= 0) return false;
    share = IsBackwards(_direction) ? 1 - along / length : along / length;
    return true;
}

void Slider::OnPointerDown(PointerEventData* event) {
    Selectable::OnPointerDown(event);
    if (event->id < -1 || !IsInteractable()) return;
    float share;
    if (!ShareAt(event, share)) return;
    // Keeps a handle from jumping to the finger: pressed at 0.53 while it stands at 0.5, the grip
    // is 0.03, and OnDrag goes on taking it off.
    _grip = handle && handle->Contains(event->position) ? share - NormalizedValue() : 0;
    SetNormalizedValue(share - _grip);
}

void Slider::OnPotentialDrag(PointerEventData* event) { event->usesDragThreshold = false; }

void Slider::OnDrag(PointerEventData* event) {
    float share;
    if (event->id >= -1 && IsInteractable() && ShareAt(event, share)) SetNormalizedValue(share - _grip);
}

void Slider::OnMove(MoveEventData* event) {
    bool isVertical = event->direction == MoveDirection::Up || event->direction == MoveDirection::Down;
    // An arrow across the slider, or any while it can't be used, moves the selection instead.
    if (event->direction == MoveDirection::None || isVertical != IsVertical(_direction) || !IsInteractable())
        return Selectable::OnMove(event);
    bool isUp = event->direction == MoveDirection::Right || event->direction == MoveDirection::Up;
    float step = (_maxValue - _minValue) * stepShare;
    // In a reversed range step is negative, so the arrow still leads towards the same end. At the
    // end Change clamps, and the selection stays.
    SetValue(_value + (isUp != IsBackwards(_direction) ? step : -step));
}

REGISTER(Slider);
