/*
 * Turns a frame's touches, mouse and arrow keys into notices to interface elements. A pointer has
 * a record that stays at one address until Forget erases it, so notices can carry a pointer to it.
 * For a pointer the element under it is found first, then Hover, Press, Drag and Release follow in
 * that order; Press stores who gets the later notices and Release clears it. Notices go through
 * Tell and Guard, so a handler that throws a std::exception does not stop the others. The
 * selection is state of its own, which a press elsewhere can clear.
 */
#include "engine/ui/event_system.h"
#include <algorithm>
#include <cmath>
#include <list>
#include "base/log.h"
#include "engine/app/input.h"
#include "engine/app/time.h"
#include "engine/app/window.h"
#include "engine/draw/draw_order.h"
#include "engine/ui/canvas.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/tap_guard.h"

namespace {
constexpr float clickTremble = 8;    // points that a press may move on a part of a list
constexpr float dragThreshold = 10;  // canvas units
constexpr float longDrag = 100;      // canvas units, too

PerRun<std::list<PointerEventData>> pointers;  // each keeps its place
std::vector<PointerEventData*> listed;
Ref<Object> selected;
bool isSelecting;
bool isByHand;

void FindUnder(Vector2 screenPoint, std::vector<Ref<Object>>& found) {
    found.clear();
    if (Canvas::All().empty() || EventSystem::isDeaf) return;
    // The order must be up to date before it is read: walking it backwards puts what is drawn
    // last, and so lies on top, first in the result.
    DrawOrder::Update();
    const auto& drawables = DrawOrder::Outermost();
    for (size_t i = drawables.size(); i-- > 0;)
        if (auto* canvas = dynamic_cast<Canvas*>(drawables[i])) canvas->FindUnder(screenPoint, found);
}

Object* Topmost(Vector2 screenPoint) {
    static std::vector<Ref<Object>> found;  // kept for its memory
    FindUnder(screenPoint, found);
    return found.empty() ? nullptr : found[0].Get();
}

// Of those that are told when a pointer comes or goes.
Object* FindHovered(Object* element) {
    for (; element; element = element->Parent())
        for (Behaviour* behaviour : element->Behaviours())
            if (behaviour->IsActiveAndEnabled() && (dynamic_cast<IPointerEnterHandler*>(behaviour) ||
                                                    dynamic_cast<IPointerExitHandler*>(behaviour)))
                return element;
    return nullptr;
}

// A drag that would take a press over from a button, such as on a list, lets it tremble a little more.
bool IsFarEnough(const PointerEventData& pointer) {
    if (!pointer.usesDragThreshold) return true;
    const float way = (pointer.position - pointer.pressPosition).Length();
    // Both limits count when a drag would take the press over. At 2 pixels a point and a canvas
    // scale of 1.5 they are 16 and 15 pixels, so the drag starts beyond 16. An element that is
    // both pressed and dragged needs just the 15.
    return (pointer.pressed == pointer.dragged || way > clickTremble * Window::PixelsPerPoint()) &&
           EventSystem::IsFartherThan(dragThreshold, pointer.pressPosition, pointer.position,
                                      pointer.dragged);
}
}  // namespace

bool EventSystem::IsFartherThan(float distance, Vector2 from, Vector2 to, const Object* element) {
    RectTransform* rect = element->Rect();
    Canvas* canvas = rect ? rect->RootCanvas() : nullptr;
    // Without a root canvas the distance counts in pixels.
    return (to - from).Length() > distance * (canvas ? canvas->ScaleFactor() : 1);
}

bool EventSystem::IsByHand() { return isByHand; }
void EventSystem::ByHand(const std::function<void()>& deed) {
    // The former value is put back rather than false, so a nested call does not end the outer
    // one's state. Guard keeps a std::exception from skipping that step.
    const bool before = std::exchange(isByHand, true);
    Guard(deed);
    isByHand = before;
}

std::vector<Ref<Object>> EventSystem::ElementsUnder(Vector2 screenPoint) {
    std::vector<Ref<Object>> found;
    FindUnder(screenPoint, found);
    return found;
}

void EventSystem::Guard(const std::function<void()>& handler) {
    try {
        handler();
    } catch (const std::exception& error) {
        LogError("A handler of the interface failed: ", error.what());
    }
}

Object* EventSystem::Selected() { return selected; }
bool EventSystem::IsSelecting() { return isSelecting; }

void EventSystem::Select(Object* object, EventData* event) {
    if (object == selected) return;
    // Handlers run between setting and clearing the flag, so a nested change would mix up the two
    // notices. Selecting the current object again has already returned without an error.
    if (isSelecting) return LogError("Nothing can be selected inside a select or deselect notice");
    EventData own;
    if (!event) event = &own;
    isSelecting = true;
    Object* before = selected;
    // Changed before both notices, so the handlers already see the new selection.
    selected = object;
    Tell(before, &IDeselectHandler::OnDeselect, event);
    Tell(selected.Get(), &ISelectHandler::OnSelect, event);
    isSelecting = false;
}

const std::vector<PointerEventData*>& EventSystem::Pointers() {
    listed.clear();
    for (PointerEventData& pointer : pointers) listed.push_back(&pointer);
    return listed;
}

PointerEventData* EventSystem::FindPointer(int id) {
    for (PointerEventData& pointer : pointers)
        if (pointer.id == id) return &pointer;
    return nullptr;
}

// The record of a pointer that is now here.
PointerEventData& EventSystem::Follow(int id, Vector2 position) {
    PointerEventData* pointer = FindPointer(id);
    if (!pointer) {
        pointer = &pointers.emplace_back();
        pointer->id = id;
        // A new record starts where the pointer is, so its first delta is zero and not the whole
        // way from the origin.
        pointer->position = position;
    }
    pointer->delta = position - pointer->position;
    pointer->position = position;
    return *pointer;
}

void EventSystem::Hover(PointerEventData& pointer, Object* top) {
    Object* now = FindHovered(top);
    if (now == pointer.entered) return;
    Object* before = pointer.entered;
    // Stored before the notices, so a handler sees the new state. With no element on top the old
    // one just gets its exit.
    pointer.entered = now;
    Tell(before, &IPointerExitHandler::OnPointerExit, &pointer);
    Tell(pointer.entered.Get(), &IPointerEnterHandler::OnPointerEnter, &pointer);
}

void EventSystem::Press(PointerEventData& pointer, Object* top) {
    pointer._isDown = pointer.usesDragThreshold = true;
    pointer.isDragging = false;
    pointer.pressPosition = pointer.position;
    pointer.pressTime = Time::SinceStart();
    pointer.pressedRaw = top;
    pointer.wasOverElement = top;
    // Judged once the press is fully recorded, and before canClick and hastyUntil are read below.
    TapGuard::Judge(pointer);
    const bool isMeant = pointer.canClick && !pointer.hastyUntil;
    // A press on the selected element, or on a part of it that has no select handler of its own,
    // keeps the selection.
    if (selected && isMeant && FindHandler<ISelectHandler>(top) != selected) Select(nullptr, &pointer);
    // A press that may not click is withheld from a button and what lies on it, but the drag
    // handler is still looked up from the top element, so a list can be dragged by it.
    Object* target = pointer.canClick || !FindButton(top) ? top : nullptr;

    Object* pressed = FindHandler<IPointerDownHandler>(target);
    // An element that handles clicks but not presses is still remembered as pressed, though it
    // gets no down notice. The click itself goes by pressedRaw at release.
    pointer.pressed = pressed ? pressed : FindHandler<IPointerClickHandler>(target);
    pointer.dragged = FindHandler<IDragHandler>(top);
    Tell(pressed, &IPointerDownHandler::OnPointerDown, &pointer);
    Tell(pointer.dragged.Get(), &IPotentialDragHandler::OnPotentialDrag, &pointer);
}

void EventSystem::Drag(PointerEventData& pointer) {
    // A pointer that rests sends no drag notices, and cannot begin a drag either.
    if (!pointer.dragged || pointer.delta == Vector2{}) return;
    if (!pointer.isDragging) {
        if (!IsFarEnough(pointer)) return;
        pointer.isDragging = true;
        Tell(pointer.dragged.Get(), &IBeginDragHandler::OnBeginDrag, &pointer);
    }
    // A button in a list loses its press here when the list starts to move: it gets its up and no
    // click will follow. On later moves pressed is already null, so the block has no one to tell.
    // A control that is pressed and dragged itself keeps both.
    if (pointer.pressed != pointer.dragged) {  // the drag has taken the press over
        Object* pressed = pointer.pressed;
        pointer.pressed = nullptr;
        pointer.canClick = false;
        Tell(pressed, &IPointerUpHandler::OnPointerUp, &pointer);
    }
    Tell(pointer.dragged.Get(), &IDragHandler::OnDrag, &pointer);
}

void EventSystem::EndDrag(PointerEventData& pointer) {
    // Null unless a drag really began, so a mere press ends without an end notice.
    Object* dragged = pointer.isDragging ? pointer.dragged.Get() : nullptr;
    if (dragged && IsFartherThan(longDrag, pointer.pressPosition, pointer.position, dragged))
        TapGuard::ForgetLastTap();
    // Cleared before the notice: if the handler cancels the press, the second call finds no drag
    // and tells no one twice.
    pointer.isDragging = false;
    pointer.dragged = nullptr;
    Tell(dragged, &IEndDragHandler::OnEndDrag, &pointer);
}

void EventSystem::Release(PointerEventData& pointer, Object* top) {
    if (!pointer._isDown) return;
    pointer._isDown = false;
    // Both buttons are looked up before the up notice, whose handlers may change what is active.
    // Pressing the label of a button and releasing on its edge still counts, because the nearest
    // click handler is compared and not the element itself.
    Object* button = FindButton(pointer.pressedRaw);
    const bool isTap = button == FindButton(top);  // on a button, or on nothing
    Tell(pointer.pressed.Get(), &IPointerUpHandler::OnPointerUp, &pointer);
    // Up comes first, then the click, then the end of a drag. With no button at both ends the
    // click still passes through TapGuard, but no element is told.
    if (pointer.canClick && isTap) Click(pointer, button);
    pointer.pressed = pointer.pressedRaw = nullptr;
    EndDrag(pointer);
}

void EventSystem::Click(PointerEventData& pointer, Object* button) {
    TapGuard::Click(pointer, [&] { Tell(button, &IPointerClickHandler::OnPointerClick, &pointer); });
}

void EventSystem::EndPress(PointerEventData* pointer) {
    // Kept here because CancelPress clears it. The end of a drag is thus told before the up, the
    // other way round than in Release.
    Object* pressed = pointer->pressed;
    CancelPress(pointer);
    Tell(pressed, &IPointerUpHandler::OnPointerUp, pointer);
}

void EventSystem::ClickByKey(Object* element) {
    // A record of its own that never enters the list, so Pointers and FindPointer do not show it.
    // The element needs a rect inside a canvas.
    PointerEventData click;
    click.id = -1;
    click.position = click.pressPosition =
        element->Rect()->RootCanvas()->WorldToScreen(Vector2(element->Rect()->WorldCenter()));
    click.pressTime = Time::SinceStart();
    click.pressedRaw = Topmost(click.position);
    // Whatever covers the middle wins, and the element must carry the click handler itself. From
    // here on the click is judged like a tap.
    if (FindButton(click.pressedRaw) != element) return;
    TapGuard::Judge(click);
    if (click.canClick) ByHand([&] { Click(click, element); });
}

void EventSystem::CancelPress(PointerEventData* pointer) {
    pointer->pressed = nullptr;
    pointer->canClick = false;
    EndDrag(*pointer);
}

void EventSystem::Forget(PointerEventData& pointer) {
    // The exit notice needs the record, so it goes out before the erasing. Afterwards the caller's
    // reference is dead.
    Hover(pointer, nullptr);
    std::erase_if(pointers, [&](const auto& other) { return &other == &pointer; });
}

void EventSystem::FollowTouches() {
    // Handlers run inside the loop, so it goes over a copy that they cannot change.
    for (const Touch& touch : std::vector(Input::Touches())) {
        if (touch.isMouse) continue;
        PointerEventData& pointer = Follow(touch.id, touch.position);
        bool isOver = touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Cancelled;
        // Cleared before Release, so a cancelled touch gets its up but no click.
        if (touch.phase == TouchPhase::Cancelled) pointer.canClick = false;
        Object* top = Topmost(touch.position);
        Hover(pointer, top);
        // Not exclusive steps: a touch can be pressed and dragged in one frame, and its end is
        // handled after its last movement.
        if (touch.phase == TouchPhase::Began) Press(pointer, top);
        if (pointer._isDown) Drag(pointer);
        if (isOver) {
            Release(pointer, top);
            Forget(pointer);
        }
    }
}

void EventSystem::FollowMouse() {
    auto isMouse = [](const Touch& touch) { return touch.isMouse; };
    const auto& touches = Input::Touches();
    auto left = std::find_if(touches.begin(), touches.end(), isMouse);
    if (left == touches.end() && !Input::HasMouse()) {
        // Left, right and middle button. With the mouse gone their records go too, and what was
        // hovered gets its exit.
        for (int id : {-1, -2, -3})
            if (PointerEventData* pointer = FindPointer(id)) Forget(*pointer);
        return;
    }
    // The left button's touch may lag behind by a frame when a tap was short.
    Vector2 position = left != touches.end() ? left->position : Input::PointerPosition();
    // Without a touch of the left button the mouse is neither pressed nor released, and just
    // hovers.
    TouchPhase phase = left != touches.end() ? left->phase : TouchPhase::Stationary;
    Object* top = Topmost(position);

    // This record outlives the release, since the mouse goes on hovering without a button.
    PointerEventData& pointer = Follow(-1, position);
    if (phase == TouchPhase::Cancelled) pointer.canClick = false;
    Hover(pointer, top);
    if (phase == TouchPhase::Began) Press(pointer, top);
    if (pointer._isDown) Drag(pointer);
    if (phase == TouchPhase::Ended || phase == TouchPhase::Cancelled) Release(pointer, top);

    constexpr PointerButton others[] = {PointerButton::Right, PointerButton::Middle};
    for (int i = 0; i < 2; ++i) {
        int id = -2 - i;
        // The other buttons have a record just from down to up. They do not hover themselves, as
        // the record of the left button does that.
        if (!FindPointer(id) && !Input::IsButtonDown(others[i])) continue;
        PointerEventData& other = Follow(id, position);
        if (Input::IsButtonDown(others[i])) Press(other, top);
        if (other._isDown) Drag(other);
        if (!Input::IsButtonUp(others[i])) continue;
        Release(other, top);
        Forget(other);
    }

    // The reference still holds, as erasing other entries of a std::list does not move this one.
    // Written every frame, so it falls back to zero when the wheel rests.
    pointer.scroll = Input::Wheel();
    if (pointer.scroll == Vector2{}) return;
    Tell(FindHandler<IScrollHandler>(top), &IScrollHandler::OnScroll, &pointer);
}

void EventSystem::MoveSelection() {
    if (!selected) return;
    constexpr std::pair<const char*, MoveDirection> keys[] = {{"Left", MoveDirection::Left},
                                                              {"Up", MoveDirection::Up},
                                                              {"Right", MoveDirection::Right},
                                                              {"Down", MoveDirection::Down}};
    for (auto [key, direction] : keys) {
        if (!Input::IsKeyDown(key)) continue;
        MoveEventData event;
        event.direction = direction;
        // The selection is read anew for each key: if Left moves it, a Down in the same frame goes
        // to the new element.
        Tell(selected.Get(), &IMoveHandler::OnMove, &event);
    }
}

void EventSystem::Update() {
    ByHand([] {
        FollowTouches();
        FollowMouse();
        MoveSelection();
    });
}
