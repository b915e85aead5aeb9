/*
 * Plays the game from within its own process: it feeds touches and keys to Input and runs the
 * frames in which the game answers them. A thing is named by the end of its path or by its text;
 * AllSeen finds it, PlaceToTap checks that a press would reach it, and WaitForWay waits until it
 * stands still. Taps and drags all end in Drag. Waiting is counted in frames of frameTime, not by
 * the clock on the wall.
 */
#include "testing/game_driver.h"
#include <algorithm>
#include <array>
#include <stdexcept>
#include "core/game_state_manager.h"
#include "core/global_manager.h"
#include "engine/app/app.h"
#include "engine/app/input.h"
#include "engine/app/per_run.h"
#include "engine/app/time.h"
#include "engine/scenes/scene.h"
#include "engine/ui/canvas.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/event_system.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/tap_guard.h"
#include "engine/ui/text.h"

namespace {
constexpr int screenWidth = 540, screenHeight = 960;
constexpr long finger = 1;
constexpr float stillness = 0.25f;   // pixels in a frame
constexpr float fingerWidth = 60;    // pixels
constexpr double readingTime = 0.6;  // seconds

struct PastTap {
    Vector2 place;
    // Makes a tap that never was old enough from the start: even at time 0, 0 + 0.6 isn't below
    // readingTime.
    double time = -readingTime;
};
PerRun<std::array<PastTap, 3>> lastTaps;  // the newest first

void Frame() { App::Frame(GameDriver::frameTime); }

// Demands a canvas with a camera, no wholly transparent group from the element upwards, and a
// centre on the screen. Whether something else covers it is left to PlaceToTap.
bool IsSeen(const Object* element) {
    if (!element->Rect()->RootCanvas() || !element->Rect()->RootCanvas()->GetCamera()) return false;
    for (const Object* at = element; at; at = at->Parent())
        if (auto* group = at->Get<CanvasGroup>(); group && group->Alpha() <= 0) return false;
    Vector2 place = GameDriver::PlaceOf(element);
    return place.x >= 0 && place.y >= 0 && place.x <= Input::ScreenWidth() &&
           place.y <= Input::ScreenHeight();
}

std::vector<Object*> AllSeen(std::string_view thing) {
    std::string_view name = thing.substr(thing.rfind('/') + 1);
    std::vector<Object*> found;
    for (RectTransform* rect : Scenes::FindAll<RectTransform>()) {
        Object* element = rect->object;
        auto* text = element->Get<Text>();
        // The added slashes let only whole names match: "Skill/Hand" fits "Player/Skill/Hand" but
        // not "Player/BigSkill/Hand".
        bool isNamed = element->name == name && ("/" + element->Path()).ends_with(Concat("/", thing));
        if ((isNamed || (text && text->GetText() == thing)) && IsSeen(element)) found.push_back(element);
    }
    return found;
}

// Climbs until it meets the one above or runs out of parents; the null it then holds means no.
bool IsAtOrBelow(const Object* object, const Object* above) {
    while (object && object != above) object = object->Parent();
    return object;
}

std::string TextsOnScreen() {
    std::string texts;
    for (Text* text : Scenes::FindAll<Text>())
        if (text->object->Rect() && IsSeen(text->object))
            texts += Concat("\n  ", text->object->Path(), ": ", text->GetText());
    return texts;
}
}  // namespace

// Runs no frame itself, so a wait has to follow before the game gets on.
void GameDriver::Launch() {
    Input::SetScreen(screenWidth, screenHeight);
    Scenes::Load("Main");
}

void GameDriver::WaitForStartUp() {
    auto hasStarted = [] {
        return GlobalManager::GameInitialized.IsInited() && !GameStateManager::IsReloading();
    };
    WaitUntil(hasStarted, "the end of the start");
}

void GameDriver::WaitForMenu() {
    WaitForStartUp();
    if (Sees("Buttons/Guest")) Tap("Buttons/Guest");
    auto isInMenu = [] {
        return GameStateManager::CurrentType() == GameStateType::MainMenu && Scenes::Find("UIOutgame") &&
               !Scenes::Find("UILogin") && !Sees("Common/LoadingScreen");
    };
    WaitUntil(isInMenu, "the main menu");
    Frame();  // its scenes start
}

void GameDriver::Wait(double seconds) {
    // Starting half a frame in rounds to the nearest number of frames and keeps rounding errors
    // from adding one: 3 frames' worth checks 0.5, 1.5 and 2.5, and stops at 3.5.
    for (double waited = frameTime / 2; waited < seconds; waited += frameTime) Frame();
}

void GameDriver::WaitUntil(const std::function<bool()>& isSo, std::string_view what, double seconds) {
    // The condition is checked before the first frame and again after each, so one that already
    // holds costs no time, and one that comes true in the last frame still counts.
    for (double waited = 0; !isSo(); waited += frameTime) {
        if (waited > seconds)
            throw std::runtime_error(Concat("Waited in vain for ", what, ". Seen:", TextsOnScreen()));
        Frame();
    }
}

void GameDriver::WaitFor(std::string_view thing, double seconds) {
    WaitUntil([&] { return Sees(thing); }, thing, seconds);
}

Object* GameDriver::Find(std::string_view thing) {
    std::vector<Object*> found = AllSeen(thing);
    return found.empty() ? nullptr : found.front();
}

std::string GameDriver::TextOf(std::string_view path) {
    WaitFor(path);
    // No frame runs between WaitFor and Find, so what was seen is still there.
    return Ref(Find(path)->FindInChildren<Text>())->GetText();
}

Vector2 GameDriver::PlaceOf(const Object* element) {
    Vector3 center = element->Rect()->WorldCenter();
    return element->Rect()->RootCanvas()->WorldToScreen({center.x, center.y});
}

// A press there must meet the thing, a part of it, or the button that it is a part of.
std::optional<Vector2> GameDriver::PlaceToTap(std::string_view thing) {
    for (Object* element : AllSeen(thing)) {
        Vector2 place = PlaceOf(element);
        std::vector<Ref<Object>> under = EventSystem::ElementsUnder(place);
        if (under.empty()) continue;
        // A press on a label may meet another part of its button first. Both lead to the same
        // handler, so the tap would still work.
        Object* button = EventSystem::FindHandler<IPointerDownHandler>(element);
        if (IsAtOrBelow(under[0], element) ||
            (button && button == EventSystem::FindHandler<IPointerDownHandler>(under[0])))
            return place;
    }
    return {};
}

Vector2 GameDriver::WaitForWay(std::string_view thing) {
    std::optional<Vector2> place;
    auto standsStill = [&] {
        // Compares the places of two successive checks. The first has nothing to compare with, so
        // at least one frame passes even for a thing at rest, and a thing that is covered for a
        // frame starts anew.
        std::optional<Vector2> before = std::exchange(place, PlaceToTap(thing));
        return place && before && (*place - *before).Length() < stillness && !TapGuard::IsStillSurprised();
    };
    WaitUntil(standsStill, Concat("a free way to tap ", thing));
    return *place;
}

// As one who reads what he taps. Sooner, a second tap near the same place is taken for half of a double
// click.
void GameDriver::Tap(std::string_view thing) {
    Vector2 place = WaitForWay(thing);
    auto isDouble = [&](const PastTap& tap) {
        return Time::SinceStart() - tap.time < readingTime && (tap.place - place).Length() < fingerWidth;
    };
    while (std::ranges::any_of(lastTaps, isDouble)) Frame();
    // Puts this tap in front and drops the oldest of the three.
    lastTaps = {PastTap{place, Time::SinceStart()}, lastTaps[0], lastTaps[1]};
    // Looks for the place again, as the thing may have moved during the frames spent waiting.
    TapAt(WaitForWay(thing));
}

void GameDriver::DoubleTap(std::string_view thing, double seconds) {
    Vector2 place = WaitForWay(thing);
    TapAt(place);
    // The first tap has already taken two frames, one for the press and one for the release.
    // Taking them off makes the time from press to press come to about the seconds asked for. Tap
    // would insert its pause here, hence TapAt.
    Wait(seconds - 2 * frameTime);
    TapAt(place);
}

void GameDriver::TapAt(Vector2 pixels) { Drag(pixels, pixels, 0); }

void GameDriver::Drag(Vector2 fromPixels, Vector2 toPixels, double seconds) {
    Input::FeedTouch(finger, TouchPhase::Began, fromPixels);
    Frame();
    // A tap has 0 steps, which skips the loop and its division. Otherwise the finger moves evenly:
    // with 10 steps the fifth is halfway. Press and release add a frame each.
    int steps = int(seconds / frameTime);
    for (int step = 1; step <= steps; ++step) {
        Input::FeedTouch(finger, TouchPhase::Moved,
                         fromPixels + (toPixels - fromPixels) * (float(step) / float(steps)));
        Frame();
    }
    Input::FeedTouch(finger, TouchPhase::Ended, toPixels);
    Frame();
}

void GameDriver::PressKey(std::string_view key) {
    while (TapGuard::OverlooksTaps()) Frame();
    // Down and up get a frame each, so that the game can see the key held before it is let go.
    for (bool isDown : {true, false}) {
        Input::FeedKey(key, isDown);
        Frame();
    }
}
