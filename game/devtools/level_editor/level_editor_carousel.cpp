/*
 * Lays out copies of a template card in a row and, when there are more than four, moves them
 * sideways as an endless ring. Update settles on one movement a frame: the next part of a step set
 * by MoveItems, or a drag and the glide after it, which win over the step. Shift then applies it
 * to the cards. The pointer events only note a press and choose the highlighted card; Update finds
 * out whether the press has become a drag.
 */
#include "devtools/level_editor/level_editor_carousel.h"
#include <algorithm>
#include <cmath>
#include "base/register.h"
#include "devtools/level_editor/level_editor_utils.h"
#include "engine/app/input.h"
#include "engine/app/time.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"

namespace {
constexpr size_t mostWithoutScrolling = 4;
constexpr float cardsPerStep = 2;
constexpr float stepTime = 0.5f;       // seconds
constexpr float gestureDistance = 50;  // canvas units
constexpr float dragFollowing = 10;    // a second
constexpr float glide = 0.9f;          // share of the speed that is left after a frame
constexpr float stillness = 0.01f;     // canvas units a frame
}  // namespace

void LevelEditorCarouselItem::Initialize(const CarouselItemData& data) {
    Data = data;
    _icon->Show(&Data.sprite);
    _name->SetText(data.name);
    SetHighlight(false);
}

void LevelEditorCarouselItem::SetHighlight(bool on) { _highlight->SetActive(on); }

void LevelEditorCarousel::Start() {
    const float width = _itemTemplate->Rect()->Width();
    const float first = _paddingLeft - _itemsContainer->Width() / 2 + width / 2;
    _cardsDistance = width + _spacing;
    for (const CarouselItemData& data : _carouselItemsData) {
        Object* item = _itemTemplate->Copy(_itemsContainer->object);
        item->Rect()->SetAnchoredPosition({first + _cardsDistance * float(_items.size()), 0});
        _items.emplace_back(item->Get<LevelEditorCarouselItem>())->Initialize(data);
    }
    _scrollEnabled = _items.size() > mostWithoutScrolling;
    // The limits lie one full round apart, so a card that leaves at one end comes in at the other.
    // With five cards 120 apart and the first at -140, the round is 600 and the limits are -260
    // and 340.
    _swapDistance = _cardsDistance * float(_items.size());
    _swapLeftPosition = first - _cardsDistance;
    _swapRightPosition = _swapLeftPosition + _swapDistance;
}

void LevelEditorCarousel::Update() {
    if (!Input::IsButtonHeld()) _pointerDown = _dragging = false;
    float velocity = Approach();
    if (_pointerDown && !_dragging) DetectGesture();
    if (_dragging || std::abs(_dragVelocity) > stillness) velocity = Drag();
    if (_scrollEnabled && velocity != 0) Shift(velocity);
}

void LevelEditorCarousel::Step(float direction) {
    if (!_interactionEnabled) return;
    // The rest of a step in the same direction is added: with cards 120 apart and 90 still to go,
    // it becomes 330. A turn drops the rest and gives 240.
    MoveItems(cardsPerStep * _cardsDistance + (direction == _direction ? _targetDistance : 0), direction,
              stepTime);
}

void LevelEditorCarousel::MoveItems(float distance, float direction, float time) {
    _targetDistance = distance;
    _direction = direction;
    _time = _startTime = time;
    _dragVelocity = 0;
}

void LevelEditorCarousel::MoveItems(float movement, float time) {
    MoveItems(std::abs(movement), movement < 0 ? -1.f : 1.f, time);
}

float LevelEditorCarousel::Approach() {
    if (_targetDistance < 0) return -std::exchange(_targetDistance, 0);
    _time = std::max(0.f, _time - Time::Delta());
    // The share grows as the time runs out, and the last frame takes all that is left. Of 240 in
    // 0.5 seconds, frames of 0.1 take 48, then 76.8 of the remaining 192.
    const float step = _time > 0 ? _targetDistance * (1 - _time / _startTime) : _targetDistance;
    _targetDistance -= step;
    return step * _direction;
}

// Sideways begins a drag, downward gives the press up, and upward may still become either.
void LevelEditorCarousel::DetectGesture() {
    const Vector2 moved = Input::PointerPosition() - _pointerDownPosition;
    if (moved.Length() / _itemsContainer->RootCanvas()->ScaleFactor() <= gestureDistance) return;
    if (std::abs(moved.x) > std::abs(moved.y)) {
        _dragging = true;
        // Starting again from here keeps the cards from jumping by the distance the gesture took.
        _pointerDownPosition = Input::PointerPosition();
    } else if (moved.y < 0) {
        _pointerDown = false;
    }
}

float LevelEditorCarousel::Drag() {
    // After the release a speed of 10 moves the cards by 10, then 9, then 8.1, until it is down to
    // stillness.
    if (!_dragging) return std::exchange(_dragVelocity, _dragVelocity * glide);
    const Vector2 before = std::exchange(_pointerDownPosition, Input::PointerPosition());
    const float velocity = (_pointerDownPosition.x - before.x) / _itemsContainer->RootCanvas()->ScaleFactor();
    _dragVelocity = Lerp(_dragVelocity, velocity, std::min(1.f, Time::Delta() * dragFollowing));
    return velocity;
}

void LevelEditorCarousel::Shift(float movement) {
    for (LevelEditorCarouselItem* item : _items) {
        float x = item->object->Rect()->AnchoredPosition().x + movement;
        if (x < _swapLeftPosition) x += _swapDistance;
        if (x > _swapRightPosition) x -= _swapDistance;
        item->object->Rect()->SetAnchoredPosition({x, 0});
    }
}

void LevelEditorCarousel::OnPointerDown(PointerEventData* event) {
    _pointerDown = true;
    _pointerDownPosition = event->position;
}

void LevelEditorCarousel::OnPointerClick(PointerEventData* event) {
    LevelEditorCarouselItem* clicked = LevelEditorUtils::FindObjectUnderPoint(event->position, _items);
    if (_dragging || !clicked) return;
    if (HighlightedItem) HighlightedItem->SetHighlight(false);
    // A second click on the highlighted card leaves none highlighted.
    HighlightedItem = clicked == HighlightedItem ? nullptr : clicked;
    if (HighlightedItem) HighlightedItem->SetHighlight(true);
}

REGISTER(LevelEditorCarouselItem);
REGISTER(LevelEditorCarousel);
