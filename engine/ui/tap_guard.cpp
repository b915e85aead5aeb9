#include "engine/ui/tap_guard.h"
#include <algorithm>
#include <optional>
#include "engine/app/input.h"
#include "engine/app/time.h"
#include "engine/ui/canvas.h"
#include "engine/ui/event_system.h"

namespace {
constexpr float fingerWidth = 100;  // canvas units

// Seconds.
constexpr double doubleClickTime = 0.45;  // between the two presses, at most
constexpr double surpriseTime = 0.5;      // until a player has seen what came up by itself
constexpr double strayPairTime = 0.25;    // between the halves of a double click that met such a thing
constexpr double hurryTime = 1;           // in which an impatient player taps once more
constexpr double longestTap = 0.3;        // until the finger is up: what lasts longer is a slow press

struct Tap {
    Ref<Object> target;  // the button that it was meant for, or else what he saw there, such as the board
    Vector2 place;
    double time;
    double hastyUntil = 0;  // until then, so are more taps on the same
    bool wasInPopup = false;
    bool wasOverlooked = false;
};
PerRun<std::optional<Tap>> lastTap;
PerRun<double> unseenUntil = -1, unreadUntil = -1;  // what last came up by itself

Object* FindTarget(Object* element) {
    Object* button = EventSystem::FindButton(element);
    return button ? button : element;
}
Object* FindTargetAt(Vector2 place) {
    const std::vector<Ref<Object>> under = EventSystem::ElementsUnder(place);
    return under.empty() ? nullptr : FindTarget(under[0]);
}

bool IsInPopup(const Object* element) {
    for (; element; element = element->Parent())
        if (auto* canvas = element->Get<Canvas>(); canvas && canvas->StandsAlone())
            return canvas->sortingLayer >= SortingLayer::Popups;
    return false;
}

bool IsNearLast(const PointerEventData& tap, float distance) {
    return !EventSystem::IsFartherThan(distance, lastTap->place, tap.pressPosition, tap.pressedRaw);
}

// Of a double click. After a tap that was overlooked it must be quick: a later one is an answer.
bool IsSecondHalf() {
    return Input::EarliestTime() - lastTap->time <=
           (lastTap->wasOverlooked ? strayPairTime : doubleClickTime);
}

// In the place of something that is gone or covered since.
bool CameUpUnderLast(const PointerEventData& tap) {
    return lastTap && tap.pressedRaw && FindTarget(tap.pressedRaw) != lastTap->target &&
           FindTargetAt(lastTap->place) != lastTap->target && IsNearLast(tap, fingerWidth);
}

// When he can have read what his last tap has done here; 0 if he can already. A button beside that place is
// an answer, unless his finger has only trembled.
double HastyUntil(const PointerEventData& tap, bool cameUp) {
    if (!tap.pressedRaw || !lastTap || lastTap->wasOverlooked) return 0;
    Object* target = FindTarget(tap.pressedRaw);
    double until = 0;
    if (target == lastTap->target)
        until = lastTap->hastyUntil;
    else if (cameUp && (target == FindTargetAt(lastTap->place) || IsNearLast(tap, fingerWidth / 2)))
        until = lastTap->time + hurryTime;
    const double blindTime = Time::SinceStart() - Input::EarliestTime();  // in a long frame
    return Input::EarliestTime() <= until ? until + blindTime : 0;
}

// Who taps on the throbber, or beside a popup, means the button that can be seen below it. But in the place
// of his last tap another button may have come up since.
Object* FindMeantBelow(const PointerEventData& tap) {
    if (!lastTap || EventSystem::FindButton(tap.pressedRaw) || !IsInPopup(tap.pressedRaw)) return nullptr;
    const std::vector<Ref<Object>> under = EventSystem::ElementsUnder(tap.pressPosition);
    Object* below = under.size() > 1 ? EventSystem::FindButton(under[1]) : nullptr;  // the rest is hidden
    return below == lastTap->target || !IsNearLast(tap, fingerWidth) ? below : nullptr;
}
}  // namespace

void TapGuard::OverlookTaps(bool isAwaited) {
    const bool isBusy = std::ranges::any_of(EventSystem::Pointers(), &PointerEventData::IsDown);
    unseenUntil = Time::SinceStart() + surpriseTime;
    unreadUntil = unseenUntil + (isAwaited && !isBusy ? 0 : surpriseTime);
}
bool TapGuard::OverlooksTaps() { return Input::EarliestTime() <= unseenUntil; }
bool TapGuard::IsStillSurprised() { return Input::EarliestTime() <= unreadUntil; }

void TapGuard::Judge(PointerEventData& press) {
    const bool cameUp = CameUpUnderLast(press);
    const bool isStray = cameUp && IsSecondHalf() && (lastTap->wasInPopup || IsInPopup(press.pressedRaw));
    press.canClick = !isStray && !OverlooksTaps();
    press.hastyUntil = HastyUntil(press, cameUp);
    if (!OverlooksTaps()) return;
    lastTap = {.place = press.pressPosition, .time = Time::SinceStart(), .wasOverlooked = true};
    unreadUntil = unseenUntil + surpriseTime;  // he is still busy with what was there before
}

// A tap on nothing is one as well: he sees the throbber there, or the board.
void TapGuard::Click(const PointerEventData& tap, const std::function<void()>& click) {
    Object* below = FindMeantBelow(tap);
    const bool wasOnlyEarly = below && (below != lastTap->target || !lastTap->hastyUntil);
    Tap noted{.target = below ? below : FindTarget(tap.pressedRaw),
              .place = tap.pressPosition,
              .time = std::max(tap.pressTime, Time::SinceStart() - longestTap),
              .wasInPopup = IsInPopup(tap.pressedRaw)};
    click();  // after it the button may be gone; one that has refused the tap has switched canClick off
    if (!wasOnlyEarly) noted.hastyUntil = tap.canClick ? noted.time + hurryTime : tap.hastyUntil;
    if (tap.IsMain()) lastTap = noted;
}

void TapGuard::ForgetLastTap() { lastTap.reset(); }
