/*
 * Turns the raw touches of each frame into press, move, hold, drag, pinch, swipe and release
 * events. Update first lets Press, Move or Release handle a touch's phase and then runs Hold for
 * the same touch. Hold alone starts a drag, and Move reports drag moves only after that. A Pointer
 * lives in its finger's slot from Press until the end of Release, so Find tells whether a finger
 * is down.
 */
#include "core/pointer_controller.h"
#include <algorithm>
#include <cmath>
#include "base/register.h"
#include "engine/app/input.h"
#include "engine/app/time.h"
#include "engine/app/window.h"
#include "engine/ui/event_system.h"

// The start counts as activity. The ratio scales the drag distance: a diagonal of 6 inches gives
// 0.6, so a drag needs more than 10 * 0.6 = 6 pixels.
void PointerController::Start() {
    _lastActivityTime = Time::Now();
    Vector2 inches =
        Vector2{float(Input::ScreenWidth()), float(Input::ScreenHeight())} / Input::DotsPerInch();
    _screenRatio = inches.Length() / 10;
}

// The mouse comes as a finger too while its button is down, but one that moves in every frame.
void PointerController::Update() {
    for (const Touch& touch : Input::Touches()) {
        switch (touch.phase) {
            case TouchPhase::Began: Press(touch.id, touch.position); break;
            case TouchPhase::Moved: Move(touch.id, touch.position); break;
            case TouchPhase::Ended:
            case TouchPhase::Cancelled: Release(touch.id, touch.position); break;
            case TouchPhase::Stationary:
                // A resting mouse still reports drag moves in every frame, with a delta of zero.
                if (touch.isMouse) Move(touch.id, touch.position);
                break;
        }
        // Must come after the phase: Move has then told its listeners this frame's delta, and Hold
        // sets it to zero. After a release the slot is empty and Hold does nothing.
        Hold(touch.id, touch.position);
        // A mouse counts as activity only at the press, a finger in every frame it is down.
        if (!touch.isMouse || touch.phase == TouchPhase::Began) _lastActivityTime = Time::Now();
    }
    // Without touches all_of is true, so the wheel works with no button down. One real finger on
    // the screen silences it.
    if (std::ranges::all_of(Input::Touches(), &Touch::isMouse) && std::fabs(Input::Wheel().y) > 0.001f)
        onPointerScrollEvent(Input::Wheel().y);
}

std::vector<Ref<Object>> PointerController::ElementsUnder(Vector2 screenPoint) const {
    return EventSystem::ElementsUnder(screenPoint);
}

PointerController::Pointer* PointerController::Find(int id) const {
    // Ids from 10 on have no slot; the callers treat them like a finger that isn't down.
    return id < MaxPointersCount ? _currentPointers[size_t(id)].get() : nullptr;
}

// The second of two fingers speaks for both.
bool PointerController::IsPinch(int id) const { return id == 1 && Find(0) && Input::Touches().size() == 2; }

// With a tremble of 0 only a pointer that is exactly at its press place passes.
bool PointerController::IsTremble(const Pointer* pointer) const {
    return pointer->PositionDeltaSinceDown().Length() <= _clickTremble * Window::PixelsPerPoint();
}

void PointerController::Press(int id, Vector2 position) {
    // A second press of a finger that is still down is ignored and keeps the first place and time.
    if (id >= MaxPointersCount || Find(id)) return;
    _currentPointers[size_t(id)] = std::make_unique<Pointer>(id);
    Pointer* pointer = Find(id);
    pointer->downTime = Time::Now();
    pointer->downPosition = pointer->prevPosition = pointer->currentPosition = position;
    pointer->uiObjectsHit = ElementsUnder(position);
    pointer->wasOverUIOnPhaseBegin = !pointer->uiObjectsHit.empty();
    if (pointer->IsMain()) onMainPointerDown(pointer);
    onPointerDown(pointer);
}

void PointerController::Move(int id, Vector2 position) {
    Pointer* pointer = Find(id);
    if (!pointer) return;
    pointer->prevPosition = pointer->currentPosition;
    pointer->currentPosition = position;
    if (!pointer->isDragging) return;
    if (IsPinch(id)) {
        // Finger 1 reports the pinch for both, and only while finger 0 drags too.
        if (Find(0)->isDragging) onPointerPinchMove(0, Find(0)->currentPosition, id, position);
    } else if (pointer->IsMain()) {
        onMainPointerDragMove(pointer);
    }
    onPointerDragMove(pointer);
}

void PointerController::Hold(int id, Vector2 position) {
    Pointer* pointer = Find(id);
    if (!pointer) return;
    pointer->prevPosition = pointer->currentPosition;
    pointer->currentPosition = position;
    if (pointer->downTime + _minHoldTime < Time::Now()) pointer->isHolding = true;

    bool isFar =
        pointer->PositionDeltaSinceDown().Length() > _minDragDistance * _screenRatio && !IsTremble(pointer);
    // Both must hold: far enough, and more than 0.1 seconds since the press. A quick flick can
    // thus end as a swipe without ever having been a drag.
    if (!pointer->isDragging && isFar && Time::Now() > pointer->downTime + _minDragHoldTime) {
        pointer->isDragging = true;
        if (IsPinch(id)) {
            if (Find(0)->isDragging) onPointerPinchStart(0, Find(0)->currentPosition, id, position);
        } else if (pointer->IsMain()) {
            onMainPointerDragStart(pointer);
        }
        onPointerDragStart(pointer);
    }

    // Once set, the hold is told in every frame until the release, even if the finger moves.
    if (!pointer->isHolding) return;
    if (pointer->IsMain()) onMainPointerHold(pointer);
    onPointerHold(pointer);
}

void PointerController::Release(int id, Vector2 position) {
    Pointer* pointer = Find(id);
    if (!pointer) return;
    // Cleared before the events, so listeners of the stop and up events already see false.
    pointer->isHolding = pointer->isDragging = false;
    pointer->prevPosition = pointer->currentPosition;
    pointer->currentPosition = position;
    pointer->wasOverUIOnPhaseEnd = !ElementsUnder(position).empty();
    TellSwipe(pointer);
    if (pointer->IsMain()) {
        onMainPointerDragStop(pointer);
        onMainPointerUp(pointer);
    }
    onPointerPinchStop();
    onPointerDragStop(pointer);
    onPointerUp(pointer);
    // Last, because the listeners above still get the pointer, and Find must know it until they
    // are done.
    _currentPointers[size_t(id)].reset();
}

void PointerController::TellSwipe(Pointer* pointer) {
    Vector2 way = pointer->PositionDeltaSinceDown();
    if (Time::Now() - pointer->downTime > _maxSwipeTime || way.Length() < _minSwipeDistance ||
        IsTremble(pointer))
        return;
    pointer->swipe = way;
    // The absolute values fold all directions into 0 to 90 degrees. A way of (-30, 10) gives about
    // 18 and is horizontal; (10, 40) gives about 76 and raises only the general event.
    float angle = Degrees(std::atan2(std::fabs(way.y), std::fabs(way.x)));
    if (angle <= _maxHorizontalSwipeAngle) onPointerSwipeHorizontalGesture(pointer);
    onPointerSwipeGesture(pointer);
}

int PointerController::ActivePointersNumber() const {
    return int(std::count_if(_currentPointers.begin(), _currentPointers.end(),
                             [](auto& p) { return p != nullptr; }));
}

REGISTER(PointerController);
