/*
 * Collects what the system reports between frames and turns it into a state that holds still for
 * one frame. The Feed methods only note events, except that the pointer position changes at once;
 * BeginFrame then moves the notes into what the queries return. The left mouse button is fed as a
 * finger of its own, and the finger with id 0 also drives the pointer and the left button, so
 * mouse and touch share one path.
 */
#include "engine/input.h"
#include <algorithm>
#include <map>
#include <string>
#include <utility>

namespace {
struct Finger {
    long systemId;
    Touch touch;
    bool ends = false;  // has been lifted, and shows it in the next frame
    bool cancelled = false;
    bool shown = false;  // its begin has been a frame's
    bool moved = false;
};
std::vector<Finger> fingers;  // in the order in which they came down
std::vector<Touch> touches;

struct Key {
    bool down = false, up = false;        // in this frame
    bool fedDown = false, fedUp = false;  // since the last one
};
std::map<std::string, Key, std::less<>> keys;

struct Button {
    bool down = false, held = false, up = false;
    bool fedDown = false, fedUp = false;
};
Button buttons[3];

constexpr long mouseFinger = -1;
Vector2 pointer;
float wheel, fedWheel;
int screenWidth = 1080, screenHeight = 1920;
float dotsPerInch = 160;

Finger* Find(long systemId) {
    // A lifted finger is passed over although it is still listed, so the same system id can come
    // down again before the next frame and count as a new finger.
    for (Finger& finger : fingers)
        if (finger.systemId == systemId && !finger.ends) return &finger;
    return nullptr;
}

int LowestFreeId() {
    // An id stays taken until BeginFrame erases its finger. With 0 and 2 in use the next finger
    // gets 1.
    for (int id = 0;; ++id)
        if (std::none_of(fingers.begin(), fingers.end(), [&](const Finger& f) { return f.touch.id == id; }))
            return id;
}

void Press(Button& button) { button.fedDown = true; }
void Release(Button& button) { button.fedUp = true; }
}  // namespace

const std::vector<Touch>& Input::Touches() { return touches; }
bool Input::IsButtonDown(PointerButton button) { return buttons[int(button)].down; }
bool Input::IsButtonHeld(PointerButton button) { return buttons[int(button)].held; }
bool Input::IsButtonUp(PointerButton button) { return buttons[int(button)].up; }
Vector2 Input::PointerPosition() { return pointer; }
float Input::Wheel() { return wheel; }

bool Input::IsKeyDown(std::string_view key) {
    auto at = keys.find(key);
    return at != keys.end() && at->second.down;
}
bool Input::IsKeyUp(std::string_view key) {
    auto at = keys.find(key);
    return at != keys.end() && at->second.up;
}

int Input::ScreenWidth() { return screenWidth; }
int Input::ScreenHeight() { return screenHeight; }
float Input::DotsPerInch() { return dotsPerInch; }

void Input::FeedTouch(long systemId, TouchPhase phase, Vector2 position) {
    Finger* finger = Find(systemId);
    if (phase == TouchPhase::Began) {
        // A second begin without an end between them is ignored.
        if (finger) return;
        bool isFirst = fingers.empty();
        fingers.push_back({systemId, {LowestFreeId(), phase, position}});
        if (isFirst) Press(buttons[0]);
    }
    finger = Find(systemId);
    if (!finger) return;
    // Must compare before the position is overwritten. It adds up over several reports, so moving
    // away and back within one frame still counts as moved.
    finger->moved = finger->moved || finger->touch.position != position;
    finger->touch.position = position;
    if (finger->touch.id == 0) pointer = position;
    if (phase == TouchPhase::Ended || phase == TouchPhase::Cancelled) {
        // The finger stays listed, because BeginFrame has yet to show its end, and perhaps even
        // its begin.
        finger->ends = true;
        finger->cancelled = phase == TouchPhase::Cancelled;
        if (finger->touch.id == 0) Release(buttons[0]);
    }
}

void Input::FeedPointer(Vector2 position) {
    pointer = position;
    // The mouse is a finger only while its left button is down; otherwise just the pointer moves.
    if (Find(mouseFinger)) FeedTouch(mouseFinger, TouchPhase::Moved, position);
}

void Input::FeedButton(PointerButton button, bool down) {
    if (button == PointerButton::Left)
        return FeedTouch(mouseFinger, down ? TouchPhase::Began : TouchPhase::Ended, pointer);
    if (down)
        Press(buttons[int(button)]);
    else
        Release(buttons[int(button)]);
}

void Input::FeedWheel(float steps) { fedWheel += steps; }

void Input::FeedKey(std::string_view key, bool down) {
    // Creates the key at its first event; a key that was never fed reads as neither down nor up.
    Key& state = keys[std::string(key)];
    (down ? state.fedDown : state.fedUp) = true;
}

void Input::SetScreen(int width, int height, float dots) {
    screenWidth = width;
    screenHeight = height;
    dotsPerInch = dots > 0 ? dots : 160;
}

void Input::CancelTouches() {
    for (Finger& finger : fingers) {
        // Has to look at ends before the next line sets it, or the button would not be released. A
        // finger that was lifted but not yet shown so turns from ended to cancelled.
        if (finger.touch.id == 0 && !finger.ends) Release(buttons[0]);
        finger.ends = finger.cancelled = true;
    }
}

void Input::BeginFrame() {
    touches.clear();
    // Runs before the new phases are set, so it removes the fingers whose end was shown in the
    // last frame.
    std::erase_if(fingers, [](const Finger& finger) {
        return finger.touch.phase == TouchPhase::Ended || finger.touch.phase == TouchPhase::Cancelled;
    });
    for (Finger& finger : fingers) {
        Touch& touch = finger.touch;
        // The begin goes before the end: a tap that starts and ends between two frames shows Began
        // in the first, Ended in the second, and is gone in the third.
        if (!finger.shown)
            touch.phase = TouchPhase::Began;
        else if (finger.ends)
            touch.phase = finger.cancelled ? TouchPhase::Cancelled : TouchPhase::Ended;
        else
            touch.phase = finger.moved ? TouchPhase::Moved : TouchPhase::Stationary;
        finger.shown = true;
        finger.moved = false;
        touches.push_back(touch);
    }
    for (Button& button : buttons) {
        button.down = std::exchange(button.fedDown, false);
        button.up =
            !button.down && std::exchange(button.fedUp, false);  // a short click is spread over two frames
        // Uses the new down and up: a short click is held in its first frame and no longer in the
        // second, when up is set.
        button.held = button.down || (button.held && !button.up);
    }
    for (auto& [name, key] : keys) {
        key.down = std::exchange(key.fedDown, false);
        key.up = !key.down && std::exchange(key.fedUp, false);
    }
    wheel = std::exchange(fedWheel, 0);
}
