#include "trials/monkey/surroundings.h"
#include "base/date_time.h"
#include "engine/app/app.h"
#include "engine/app/input.h"
#include "engine/app/time.h"
#include "trials/monkey/witness.h"

namespace {
constexpr std::pair<int, int> shapes[] = {{540, 960}, {1080, 2400}, {768, 1024}, {1280, 720}, {200, 300}};
constexpr double pauses[] = {0.2, 3, 8, 20, 50, 70};  // seconds; after a minute the game reloads
constexpr double longestFrame = 0.25, longestRealPause = 100;
}  // namespace

void Surroundings::Hide(double seconds) {
    _witness.Tell("hide", ToText(seconds));
    App::SetFocused(false);
    App::SetPaused(true);
    DateTime::SetClock(DateTime::UtcNow().AddSeconds(seconds), {});
    App::SetPaused(false);
    App::SetFocused(true);
    MissFrames(seconds);
}

void Surroundings::Sleep(double seconds) {
    _witness.Tell("sleep", ToText(seconds));
    DateTime::SetClock(DateTime::UtcNow().AddSeconds(seconds), {});
    MissFrames(seconds);
}

// In the first frame after them, real time has gone on and the game's has not.
void Surroundings::MissFrames(double seconds) {
    if (seconds <= longestFrame) return;

    const double missed = std::min(seconds, longestRealPause);
    const float scale = Time::Scale(), slowScale = scale * float(longestFrame / missed);
    _witness.NoteAbsence(missed);
    DateTime::SetClock(DateTime::UtcNow().AddSeconds(-missed), {});
    Time::SetScale(slowScale);
    App::Frame(missed);
    Time::SetScale(Time::Scale() / slowScale * scale);  // the game may have changed it in this frame
}

void Surroundings::DisturbWindow() {
    if (_chance.Next(2) == 0) return Hide(AnyOf(pauses));
    auto [width, height] = AnyOf(shapes);
    _witness.Tell("resize", Concat(width, " x ", height));
    Input::SetScreen(width, height);
}

void Surroundings::Calm() { Input::SetScreen(shapes[0].first, shapes[0].second); }
