#pragma once
#include <vector>
#include "engine/ui/pointer_events.h"

// Takes the player's hands to the elements of the interface, and knows which one is selected.
class EventSystem {
public:
    // Under a point of the screen, the topmost first: those whose raycast flag is on.
    static std::vector<Ref<Object>> ElementsUnder(Vector2 screenPoint);

    static Object* Selected();
    static void Select(Object* object, EventData* event = nullptr);  // none deselects
    static bool IsSelecting();                                       // inside a select or deselect notice

    // The pointers that are down, and the mouse over the screen.
    static const std::vector<PointerEventData*>& Pointers();
    static PointerEventData* FindPointer(int id);

    // The press becomes something else, such as a page being dragged: its element gets "up" but no click, and
    // a drag ends.
    static void EndPress(PointerEventData* pointer);
    // The same without a word to the element.
    static void CancelPress(PointerEventData* pointer);

    // The nearest object that has a behaviour for this event, from an element upwards.
    template <class Handler>
    static Object* FindHandler(Object* element);

    static void Update();  // once a frame
    static void Clear();
};
