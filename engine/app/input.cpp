#include "engine/app/input.h"
#include <algorithm>
#include <array>
#include <map>
#include <optional>
#include <string>
#include <utility>
#include "engine/app/per_run.h"
#include "engine/app/time.h"

namespace {
// Events are fetched once a frame, so what a hand did may have been at any time since the last one.
PerRun<double> frameBegan = 0;
std::optional<double> earliest;  // of all that goes down or up in this frame

void AddChange(double since) { earliest = earliest ? std::min(*earliest, since) : since; }

struct Finger {
    long systemId;
    Touch touch;         // as the game sees it; its id is -1 until then
    Vector2 position{};  // the newest
    bool isLifted = false, isCancelled = false;
    double changedSince = frameBegan;  // down or up, whichever the game has yet to see
};
PerRun<std::vector<Finger>> fingers;  // in the order in which they came down
std::vector<Touch> touches;

// A key or button. Each frame shows one change at most, so that a tap shorter than a frame is not lost.
struct Switch {
    bool isPressed = false, hasChanged = false;   // as fed
    bool isRepeated = false;                      // pressed while it was down, as a keyboard does
    bool down = false, held = false, up = false;  // as the game sees it
    bool typed = false;                           // down, or repeated
    double changedSince = 0;

    void Feed(bool pressed) {
        if (!hasChanged && isPressed != pressed) changedSince = frameBegan;
        hasChanged = hasChanged || isPressed != pressed;
        isRepeated = isRepeated || (isPressed && pressed);
        isPressed = pressed;
    }
    void Show() {
        bool cameAndWent = std::exchange(hasChanged, false) && isPressed == held;
        bool shown = cameAndWent ? !held : isPressed;
        down = shown && !held;
        up = !shown && held;
        held = shown;
        typed = std::exchange(isRepeated, false) ? held : down;
        if (down || up) AddChange(changedSince);
    }
};
PerRun<std::map<std::string, Switch, std::less<>>> keys;
PerRun<std::array<Switch, 3>> buttons;

constexpr long mouse = -1;  // counts as a finger while its left button is down
PerRun<Vector2> pointer, mousePosition;
PerRun<bool> hasMouse = false;
std::string typed, fedText;
Vector2 wheel, fedWheel;
PerRun<int> screenWidth = 1080, screenHeight = 1920;
PerRun<Rect> safeArea = Rect{0, 0, 1080, 1920};
PerRun<float> dotsPerInch = 160;

// One that is lifted stays until the game has seen it; the next one of the same id then follows it.
Finger* FindPressing(long systemId) {
    for (Finger& finger : fingers)
        if (finger.systemId == systemId && !finger.isLifted) return &finger;
    return nullptr;
}

bool HasEnded(const Finger& finger) {
    return finger.touch.phase == TouchPhase::Ended || finger.touch.phase == TouchPhase::Cancelled;
}

bool IsButton(const Touch& touch) { return touch.id == 0; }

int LowestFreeId() {
    auto isTaken = [](int id) {
        return std::any_of(fingers.begin(), fingers.end(), [=](const Finger& f) { return f.touch.id == id; });
    };
    int id = 0;
    while (isTaken(id)) ++id;
    return id;
}

void Show(Finger& finger) {
    Touch& touch = finger.touch;
    if (touch.id < 0) {  // where it came down, even if it has moved on
        touch.id = LowestFreeId();
    } else {
        touch.phase = touch.position == finger.position ? TouchPhase::Stationary : TouchPhase::Moved;
        if (finger.isLifted) touch.phase = finger.isCancelled ? TouchPhase::Cancelled : TouchPhase::Ended;
        touch.position = finger.position;
    }
    if (touch.phase == TouchPhase::Began || HasEnded(finger)) AddChange(finger.changedSince);
    touches.push_back(touch);
    if (!IsButton(touch)) return;
    pointer = touch.position;
    buttons[int(PointerButton::Left)].Feed(!HasEnded(finger));
}
}  // namespace

const std::vector<Touch>& Input::Touches() { return touches; }

const Touch* Input::ButtonTouch() {
    auto found = std::ranges::find_if(touches, IsButton);
    return found == touches.end() ? nullptr : &*found;
}

bool Input::IsButtonDown(PointerButton button) { return buttons[int(button)].down; }
bool Input::IsButtonHeld(PointerButton button) { return buttons[int(button)].held; }
bool Input::IsButtonUp(PointerButton button) { return buttons[int(button)].up; }
Vector2 Input::PointerPosition() { return pointer; }
bool Input::HasMouse() { return hasMouse; }
Vector2 Input::Wheel() { return wheel; }
const std::string& Input::TypedText() { return typed; }

bool Input::IsKeyDown(std::string_view key) {
    auto at = keys.find(key);
    return at != keys.end() && at->second.down;
}
bool Input::IsKeyUp(std::string_view key) {
    auto at = keys.find(key);
    return at != keys.end() && at->second.up;
}

bool Input::IsKeyHeld(std::string_view key) {
    auto at = keys.find(key);
    return at != keys.end() && (at->second.held || at->second.up);
}

bool Input::IsKeyTyped(std::string_view key) {
    auto at = keys.find(key);
    return at != keys.end() && at->second.typed;
}

double Input::EarliestTime() { return earliest.value_or(Time::SinceStart()); }

int Input::ScreenWidth() { return screenWidth; }
int Input::ScreenHeight() { return screenHeight; }
float Input::DotsPerInch() { return dotsPerInch; }
Rect Input::SafeArea() { return safeArea; }

void Input::FeedTouch(long systemId, TouchPhase phase, Vector2 position) {
    hasMouse = systemId == mouse;
    Finger* finger = FindPressing(systemId);
    if (!finger && phase == TouchPhase::Began)
        finger = &fingers.emplace_back(Finger{systemId, {-1, TouchPhase::Began, position, hasMouse}});
    if (!finger) return;
    finger->position = position;
    finger->isLifted = phase == TouchPhase::Ended || phase == TouchPhase::Cancelled;
    finger->isCancelled = phase == TouchPhase::Cancelled;
    if (finger->isLifted && finger->touch.id >= 0) finger->changedSince = frameBegan;
}

void Input::FeedPointer(Vector2 position) {
    pointer = mousePosition = position;
    FeedTouch(mouse, TouchPhase::Moved, position);
}

void Input::FeedButton(PointerButton button, bool down) {
    if (button == PointerButton::Left)
        FeedTouch(mouse, down ? TouchPhase::Began : TouchPhase::Ended, pointer);
    else
        buttons[int(button)].Feed(down);
}

void Input::FeedWheel(float up, float right) {
    FeedPointer(mousePosition);  // a finger may have been elsewhere since
    fedWheel += {right, up};
}

void Input::FeedKey(std::string_view key, bool down) { keys[std::string(key)].Feed(down); }

void Input::FeedText(std::string_view text) { fedText += text; }

void Input::SetScreen(int width, int height, float dots) {
    screenWidth = width;
    screenHeight = height;
    dotsPerInch = dots > 0 ? dots : 160;
    safeArea = {0, 0, float(width), float(height)};
}
void Input::SetSafeArea(Rect pixels) { safeArea = pixels; }

void Input::CancelTouches() {
    for (Finger& finger : fingers)
        if (!std::exchange(finger.isLifted, true)) finger.isCancelled = true;
    for (Switch& button : buttons) button.Feed(false);
}

void Input::BeginFrame() {
    frameBegan = Time::SinceStart();
    earliest.reset();
    touches.clear();
    std::erase_if(fingers, HasEnded);
    for (size_t i = 0; i < fingers.size(); ++i) {
        auto isSame = [&](const Finger& earlier) { return earlier.systemId == fingers[i].systemId; };
        if (std::none_of(fingers.begin(), fingers.begin() + long(i), isSame)) Show(fingers[i]);
    }
    for (Switch& button : buttons) button.Show();
    for (auto& [name, key] : keys) key.Show();
    wheel = std::exchange(fedWheel, {});
    typed.swap(fedText);
    fedText.clear();
}
