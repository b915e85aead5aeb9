/*
 * Turns pointer calls into enter, exit, down, up, click, hold and drag events. A down adds a press
 * to _currentPointers and starts FollowPointers, which looks at the presses once a frame and tells
 * by time and distance when a hold or drag begins. Up, exit and enter find the same press by its
 * id. Pointer events go out through CallEvent, to the always-called listeners first. Listeners can
 * change the list of presses, so after a call a press is looked up again, or only copied values
 * are used.
 */
#include "ui/elements/interactable_element.h"
#include <algorithm>
#include <boost/describe/enum_to_string.hpp>
#include "base/log.h"
#include "base/register.h"
#include "engine/app/time.h"
#include "engine/objects/object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/event_system.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/tap_guard.h"
#include "ui/framework/ui_global.h"

namespace {
constexpr float pullLength = 50;  // canvas units: half a finger
}

using PointerEvent = InteractableElement::PointerEvent;
using AlwaysCalledPointerEvent = InteractableElement::AlwaysCalledPointerEvent;

PointerEvent& InteractableElement::On(InputEvent event) {
    // The enum's number is the index, so the order must be that of InputEvent. A new event needs a
    // place in the enum, in inputEvents, in both tables here and in the binder's; a place left out
    // would hold a null member pointer.
    static constexpr PointerEvent InteractableElement::*events[inputEvents] = {
        &InteractableElement::pointerEnter,     &InteractableElement::pointerExit,
        &InteractableElement::pointerDown,      &InteractableElement::pointerUp,
        &InteractableElement::pointerClick,     &InteractableElement::pointerHoldStart,
        &InteractableElement::pointerHolding,   &InteractableElement::pointerHoldStop,
        &InteractableElement::pointerDragStart, &InteractableElement::pointerDragMove,
        &InteractableElement::pointerDragStop};
    return this->*events[int(event)];
}

AlwaysCalledPointerEvent& InteractableElement::AlwaysOn(InputEvent event) {
    static constexpr AlwaysCalledPointerEvent InteractableElement::*events[inputEvents] = {
        &InteractableElement::alwaysCalledPointerEnter,
        &InteractableElement::alwaysCalledPointerExit,
        &InteractableElement::alwaysCalledPointerDown,
        &InteractableElement::alwaysCalledPointerUp,
        &InteractableElement::alwaysCalledPointerClick,
        &InteractableElement::alwaysCalledPointerHoldStart,
        &InteractableElement::alwaysCalledPointerHolding,
        &InteractableElement::alwaysCalledPointerHoldStop,
        &InteractableElement::alwaysCalledPointerDragStart,
        &InteractableElement::alwaysCalledPointerDragMove,
        &InteractableElement::alwaysCalledPointerDragStop};
    return this->*events[int(event)];
}

void InteractableElement::SetInteractable(bool interactable) {
    // Written before the event, so that a listener who asks Interactable() gets the new value.
    _interactable = interactable;
    eventInteractableChanged(interactable);
}

float InteractableElement::MinHoldTime() const {
    return overrideGlobals ? overriddenMinHoldTime : UIGlobal::MinHoldTime;
}

float InteractableElement::MinDragDistance() const {
    return overrideGlobals ? overriddenMinDragDistance : UIGlobal::MinDragDistance;
}

bool InteractableElement::MultitouchCheck(const PointerEventData* event) {
    // With multitouch off, the handlers drop every pointer but the main one before anything is
    // sent or recorded.
    return UIGlobal::isMultiTouchEnabled || IsMainPointer(event);
}

void InteractableElement::CallEvent(InputEvent inputEvent, PointerEventData* event) {
    if (!UIGlobal::ignoreAnyInteraction) AlwaysOn(inputEvent)(event, IsMainPointer(event), _interactable);
    // Both flags are read again after the first call: an always-called listener that switches the
    // element off keeps this same event from the ordinary listeners.
    if (!UIGlobal::ignoreAnyInteraction && _interactable) On(inputEvent)(event, IsMainPointer(event));
    if (printDebug)
        LogInfo(object->name, " | ", boost::describe::enum_to_string(inputEvent, ""), " | id: ", event->id,
                " | is main pointer: ", IsMainPointer(event));
}

InteractableElement::Pointer* InteractableElement::Find(int id) {
    // The result points into the vector and holds only until a press is added or removed.
    for (Pointer& pointer : _currentPointers)
        if (pointer.id == id) return &pointer;
    return nullptr;
}

bool InteractableElement::PointerToCanvasPosition(Vector2 screenPosition, const RectTransform* parent,
                                                  Vector2& localPosition, bool clampToParent) {
    // Gives the result a defined value before the conversion, as the overload that returns the
    // place doesn't look at the bool.
    localPosition = {};
    if (!parent->ScreenToLocal(screenPosition, localPosition)) return false;
    if (clampToParent) localPosition = ClampLocalPositionToParentRect(parent, localPosition);
    return true;
}

Vector2 InteractableElement::PointerToCanvasPosition(Vector2 screenPosition, const RectTransform* parent,
                                                     bool clampToParent) {
    Vector2 position;
    PointerToCanvasPosition(screenPosition, parent, position, clampToParent);
    return position;
}

Vector2 InteractableElement::PointerToCanvasPosition(Vector2 screenPosition, bool clampToParent) {
    const RectTransform* canvas = UIGlobal::DefaultCanvasRT();
    return canvas ? PointerToCanvasPosition(screenPosition, canvas, clampToParent) : screenPosition;
}

Vector2 InteractableElement::ClampLocalPositionToParentRect(const RectTransform* parent,
                                                            Vector2 localPosition) {
    // A rect of 200 by 100 allows x from -100 to 100 and y from -50 to 50, so (130, -20) becomes
    // (100, -20). The size must not be negative: std::clamp needs its lower bound first.
    Vector2 half = parent->Size() / 2;
    return {std::clamp(localPosition.x, -half.x, half.x), std::clamp(localPosition.y, -half.y, half.y)};
}

// In units of its own canvas, and never beyond its edges.
Vector2 InteractableElement::OnCanvas(const PointerEventData* event) const {
    Canvas* canvas = object->Rect() ? object->Rect()->RootCanvas() : nullptr;
    Vector2 position;
    bool isFound = canvas && PointerToCanvasPosition(event->position, canvas->object->Rect(), position, true);
    // Without a canvas the screen position serves instead. The start and the current place of a
    // drag both come from here, so they are normally in the same units.
    return isFound ? position : event->position;
}

void InteractableElement::OnPointerDown(PointerEventData* event) {
    if (!MultitouchCheck(event)) return;
    CallEvent(InputEvent::OnDown, event);
    // A listener of the down event may have disabled the element. OnDisable has then cleared the
    // list already, and a press added now would stay behind.
    if (!IsActiveAndEnabled()) return;
    // An id stands in the list once at most: a second down replaces the old press with its time
    // and place.
    std::erase_if(_currentPointers, [&](const Pointer& pointer) { return pointer.id == event->id; });
    _currentPointers.push_back({event->id, event, Time::SinceStart(), OnCanvas(event)});
    if (!_following) _following = StartRoutine(FollowPointers());
}

void InteractableElement::OnPointerUp(PointerEventData* event) {
    if (!MultitouchCheck(event)) return;
    CallEvent(InputEvent::OnUp, event);
    Pointer* found = Find(event->id);
    if (!found) return;
    // Copied, because erasing ends the life of what found points to. The press is gone before the
    // stop events, so their listeners can't disturb the list under this code.
    Pointer pointer = *found;
    _currentPointers.erase(_currentPointers.begin() + (found - _currentPointers.data()));
    if (pointer.isHolding) CallEvent(InputEvent::OnHoldStop, event);
    if (pointer.isDragging) CallEvent(InputEvent::OnDragStop, event);
}

void InteractableElement::OnPointerExit(PointerEventData* event) {
    if (!MultitouchCheck(event)) return;
    CallEvent(InputEvent::OnExit, event);
    Pointer* pointer = Find(event->id);
    if (!pointer || doNotStopUpdateOnExit) return;
    pointer->wasExit = true;
    // Kept aside, since a listener of the hold event may clear the list and leave pointer
    // dangling.
    bool wasDragging = pointer->isDragging;
    if (pointer->isHolding) CallEvent(InputEvent::OnHoldStop, event);
    if (wasDragging) CallEvent(InputEvent::OnDragStop, event);
}

void InteractableElement::OnPointerEnter(PointerEventData* event) {
    if (!MultitouchCheck(event)) return;
    CallEvent(InputEvent::OnEnter, event);
    Pointer* pointer = Find(event->id);
    // Only a press that began here and then left is resumed. It keeps its hold and drag flags
    // while outside, so these start again at once, without a new wait or distance.
    if (!pointer || !pointer->wasExit || doNotStopUpdateOnExit) return;
    pointer->wasExit = false;
    bool wasDragging = pointer->isDragging;
    if (pointer->isHolding) CallEvent(InputEvent::OnHoldStart, event);
    if (wasDragging) CallEvent(InputEvent::OnDragStart, event);
}

// Not a second tap in the place of the last one, nor a tap at what has come up by itself. And who aims, or
// swipes, may have begun too low: a thumb that taps stays in its place.
bool InteractableElement::IsMeant(const PointerEventData& click) const {
    return !EventSystem::IsFartherThan(pullLength, click.pressPosition, click.position, object) &&
           !click.hastyUntil && !TapGuard::IsStillSurprised();
}

void InteractableElement::OnPointerClick(PointerEventData* event) {
    if (!MultitouchCheck(event)) return;
    // A tap that isn't meant reaches neither kind of click listener.
    if (spends && !IsMeant(*event))
        event->canClick = false;
    else
        CallEvent(InputEvent::OnClick, event);
}

// An empty list also ends FollowPointers at its next check. No stop events are sent for the
// presses dropped here.
void InteractableElement::OnDisable() { _currentPointers.clear(); }

// Runs only while something is pressed, so that elements cost nothing at rest.
Routine InteractableElement::FollowPointers() {
    while (!_currentPointers.empty()) {
        co_await NextFrame{};
        // Presses whose event data is gone can't be followed, and Follow reads the data without a
        // check.
        std::erase_if(_currentPointers, [](const Pointer& pointer) { return !pointer.eventData; });
        // Goes over a copy and passes ids, because listeners may add or remove presses during the
        // loop. Follow skips an id that has vanished meanwhile.
        for (const Pointer& pointer : std::vector(_currentPointers)) Follow(pointer.id);
    }
}

// One frame of a press. Any listener may disable the element, which forgets its presses.
void InteractableElement::Follow(int id) {
    Pointer* pointer = Find(id);
    if (!pointer || pointer->wasExit) return;
    PointerEventData* event = pointer->eventData;
    if (pointer->isHolding) {
        CallEvent(InputEvent::OnHolding, event);
    } else if (Time::SinceStart() > pointer->downTime + MinHoldTime()) {
        // Set before the call, after which pointer may no longer be valid.
        pointer->isHolding = true;
        CallEvent(InputEvent::OnHoldStart, event);
    }
    pointer = Find(id);
    // A finger at rest neither begins nor continues a drag in this frame.
    if (!pointer || event->delta == Vector2{}) return;
    if (pointer->isDragging) {
        CallEvent(InputEvent::OnDragMove, event);
    } else if ((OnCanvas(event) - pointer->downPos).Length() > MinDragDistance()) {
        pointer->isDragging = true;
        CallEvent(InputEvent::OnDragStart, event);
    }
}

REGISTER(InteractableElement);
