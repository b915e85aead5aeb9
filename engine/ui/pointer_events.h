#pragma once
#include "base/math/vector.h"
#include "base/ref.h"

class Object;

// What the interface tells its elements. An event goes to the topmost element under the pointer, or to the
// nearest one above it in the hierarchy that has a behaviour with the fitting interface.

struct EventData : Referable {};

// One finger or mouse button. The record stays current as long as the pointer is down: keep a Ref to it.
struct PointerEventData : EventData {
    int id = 0;                       // touches count from 0, the mouse's buttons are -1, -2 and -3
    Vector2 position, pressPosition;  // pixels from the lower left corner
    Vector2 delta;                    // this frame's movement
    Vector2 scroll;                   // of the wheel
    double pressTime = 0;             // real seconds since the start
    Ref<Object> entered;              // the element under it
    Ref<Object> pressed;              // the one that was pressed; none after the release
    Ref<Object> pressedRaw;           // the topmost one at the press, whether or not it answers
    bool wasOverElement = false;      // at the press, also when that element is gone since
    Ref<Object> dragged;
    bool isDragging = false;
    bool usesDragThreshold = true;  // a potential drag may switch it off
    bool canClick = false;          // off: the release is no click. Who ignores a click switches it off, too
    double hastyUntil = 0;          // set when pressed too soon after another tap there: not for what spends
    bool IsDown() const { return _isDown; }
    bool IsMain() const { return id == 0 || id == -1; }

private:
    friend class EventSystem;
    bool _isDown = false;
};

enum class MoveDirection { Left, Up, Right, Down, None };
struct MoveEventData : EventData {
    MoveDirection direction = MoveDirection::None;
};

struct IPointerEnterHandler {
    virtual void OnPointerEnter(PointerEventData* event) = 0;
};
struct IPointerExitHandler {
    virtual void OnPointerExit(PointerEventData* event) = 0;
};
struct IPointerDownHandler {
    virtual void OnPointerDown(PointerEventData* event) = 0;
};
struct IPointerUpHandler {  // goes to the pressed element, wherever the pointer is
    virtual void OnPointerUp(PointerEventData* event) = 0;
};
struct IPointerClickHandler {  // released over the pressed element, after any time
    virtual void OnPointerClick(PointerEventData* event) = 0;
};
struct IPotentialDragHandler {  // pressed on something that can be dragged
    virtual void OnPotentialDrag(PointerEventData* event) = 0;
};
struct IBeginDragHandler {
    virtual void OnBeginDrag(PointerEventData* event) = 0;
};
struct IDragHandler {  // without this the other drag events don't come either
    virtual void OnDrag(PointerEventData* event) = 0;
};
struct IEndDragHandler {
    virtual void OnEndDrag(PointerEventData* event) = 0;
};
struct IScrollHandler {
    virtual void OnScroll(PointerEventData* event) = 0;
};
struct ISelectHandler {
    virtual void OnSelect(EventData* event) = 0;
};
struct IDeselectHandler {
    virtual void OnDeselect(EventData* event) = 0;
};
struct IMoveHandler {  // an arrow key, while selected
    virtual void OnMove(MoveEventData* event) = 0;
};
