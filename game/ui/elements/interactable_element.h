#pragma once
#include <vector>
#include "base/event.h"
#include "engine/objects/behaviour.h"
#include "engine/ui/pointer_events.h"

class RectTransform;

// Tells what the player's fingers do on an element: taps, holds and drags, each as an event of its own.
//
//     element->pointerClick.Add(this, &ShopMenu::OnBuyClicked);
//
// Elements under a finger that scrolls a list get "up" at the scroll's beginning, and no click.
class InteractableElement : public Behaviour,
                            public IPointerEnterHandler,
                            public IPointerExitHandler,
                            public IPointerDownHandler,
                            public IPointerUpHandler,
                            public IPointerClickHandler {
public:
    enum class InputEvent {
        OnEnter,
        OnExit,
        OnDown,
        OnUp,
        OnClick,
        OnHoldStart,  // pressed for longer than MinHoldTime, or come back while held
        OnHolding,    // in each frame after it
        OnHoldStop,
        OnDragStart,  // moved further than MinDragDistance, or come back while dragged
        OnDragMove,
        OnDragStop
    };
    static constexpr int inputEvents = 11;

    // With the event comes whether it is the main pointer: the first finger, or the mouse's left button.
    using PointerEvent = Event<PointerEventData*, bool>;
    PointerEvent pointerEnter, pointerExit, pointerDown, pointerUp, pointerClick, pointerHoldStart,
        pointerHolding, pointerHoldStop, pointerDragStart, pointerDragMove, pointerDragStop;

    // These come first, and also while the element isn't interactable; the last argument tells.
    using AlwaysCalledPointerEvent = Event<PointerEventData*, bool, bool>;
    AlwaysCalledPointerEvent alwaysCalledPointerEnter, alwaysCalledPointerExit, alwaysCalledPointerDown,
        alwaysCalledPointerUp, alwaysCalledPointerClick, alwaysCalledPointerHoldStart,
        alwaysCalledPointerHolding, alwaysCalledPointerHoldStop, alwaysCalledPointerDragStart,
        alwaysCalledPointerDragMove, alwaysCalledPointerDragStop;
    PointerEvent& On(InputEvent event);
    AlwaysCalledPointerEvent& AlwaysOn(InputEvent event);

    bool Interactable() const { return _interactable; }
    void SetInteractable(bool interactable);
    Event<bool> eventInteractableChanged;  // at every write, also of the same value

    bool spends = false;                   // money, a duel, ...: only a tap that is meant for it counts
    bool doNotStopUpdateOnExit = false;    // holds and drags go on outside the element
    bool overrideGlobals = false;          // use these two:
    float overriddenMinHoldTime = 0.5f;    // seconds
    float overriddenMinDragDistance = 10;  // canvas units
    bool printDebug = false;
    float MinHoldTime() const;
    float MinDragDistance() const;

    static bool IsMainPointer(const PointerEventData* event) { return event->IsMain(); }
    // Whether this pointer counts at all.
    static bool MultitouchCheck(const PointerEventData* event);
    // A place on the screen in a rect's own units: where to put what follows the finger. Clamped, it stays
    // inside the rect. False when the rect is seen from its side.
    static bool PointerToCanvasPosition(Vector2 screenPosition, const RectTransform* parent,
                                        Vector2& localPosition, bool clampToParent);
    // The same place at once; the rect's origin when it is seen from its side.
    static Vector2 PointerToCanvasPosition(Vector2 screenPosition, const RectTransform* parent,
                                           bool clampToParent);
    // In the default canvas; without one, the place on the screen itself.
    static Vector2 PointerToCanvasPosition(Vector2 screenPosition, bool clampToParent);
    // For a rect whose pivot is in its middle.
    static Vector2 ClampLocalPositionToParentRect(const RectTransform* parent, Vector2 localPosition);

    void OnDisable() override;
    void OnPointerEnter(PointerEventData* event) override;
    void OnPointerExit(PointerEventData* event) override;
    void OnPointerDown(PointerEventData* event) override;
    void OnPointerUp(PointerEventData* event) override;
    void OnPointerClick(PointerEventData* event) override;

private:
    struct Pointer {  // a press in progress
        int id;
        Ref<PointerEventData> eventData;
        double downTime;  // real seconds
        Vector2 downPos;  // canvas units
        bool isHolding = false, isDragging = false;
        bool wasExit = false;  // it has left the element
    };
    bool _interactable = true;
    std::vector<Pointer> _currentPointers;
    RoutineHandle _following;

    Pointer* Find(int id);
    void CallEvent(InputEvent inputEvent, PointerEventData* event);
    Vector2 OnCanvas(const PointerEventData* event) const;
    bool IsMeant(const PointerEventData& click) const;
    Routine FollowPointers();
    void Follow(int id);

    BOOST_DESCRIBE_CLASS(InteractableElement, (Behaviour),
                         (Interactable, SetInteractable, spends, doNotStopUpdateOnExit, overrideGlobals,
                          overriddenMinHoldTime, overriddenMinDragDistance, printDebug),
                         (), (_interactable))
};
BOOST_DESCRIBE_ENUM(InteractableElement::InputEvent, OnEnter, OnExit, OnDown, OnUp, OnClick, OnHoldStart,
                    OnHolding, OnHoldStop, OnDragStart, OnDragMove, OnDragStop)
