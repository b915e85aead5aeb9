#pragma once
#include <functional>
#include <vector>
#include "engine/app/per_run.h"
#include "engine/objects/object.h"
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
    // Two points of the screen, by units of the element's canvas.
    static bool IsFartherThan(float distance, Vector2 from, Vector2 to, const Object* element);

    // The press becomes something else, such as a page being dragged: its element gets "up" but no click, and
    // a drag ends.
    static void EndPress(PointerEventData* pointer);
    // The same without a word to the element.
    static void CancelPress(PointerEventData* pointer);

    // The nearest object that has a running behaviour for this event, from an element upwards.
    template <class Handler>
    static Object* FindHandler(Object* element) {
        for (; element; element = element->Parent())
            for (Behaviour* behaviour : element->Behaviours())
                if (behaviour->IsActiveAndEnabled() && dynamic_cast<Handler*>(behaviour)) return element;
        return nullptr;
    }
    static Object* FindButton(Object* element) { return FindHandler<IPointerClickHandler>(element); }
    // Tells all such behaviours of one object.
    template <class Handler, class Data>
    static void Tell(Object* object, void (Handler::*event)(Data*), Data* data) {
        if (!object) return;
        std::vector<Ref<Behaviour>> behaviours(object->Behaviours().begin(), object->Behaviours().end());
        for (const Ref<Behaviour>& behaviour : behaviours)
            if (auto* handler = behaviour && behaviour->IsActiveAndEnabled()
                                    ? dynamic_cast<Handler*>(behaviour.Get())
                                    : nullptr)
                Guard([&] { (handler->*event)(data); });
    }

    // A click by key. It reaches the element only where a tap on its middle would, and so not below a popup.
    static void ClickByKey(Object* element);

    // Runs what the player does outside of the pointer events, such as by the back key.
    static void ByHand(const std::function<void()>& deed);
    static bool IsByHand();  // inside of either: what comes up now is no surprise to him

    // While it is set, no pointer meets any element: for screens that are still seen, but are going.
    static inline PerRun<bool> isDeaf = false;

    static void Update();  // once a frame

private:
    static void Guard(const std::function<void()>& handler);  // an error ends it alone
    static PointerEventData& Follow(int id, Vector2 position);
    static void Hover(PointerEventData& pointer, Object* top);
    static void Press(PointerEventData& pointer, Object* top);
    static void Drag(PointerEventData& pointer);
    static void Release(PointerEventData& pointer, Object* top);
    static void Click(PointerEventData& pointer, Object* button);
    static void EndDrag(PointerEventData& pointer);
    static void Forget(PointerEventData& pointer);
    static void FollowTouches();
    static void FollowMouse();
    static void MoveSelection();
};
