#include "base/date_time.h"

// Every test begins at noon (UTC) on the Wednesday of next week, and so does each App::Start in it: no
// minute, day, week or season ends under a test, unless it waits for that. Without an app the clock stands
// still. The day is yet to come, for the server doubts a clock that shows a time before its program was
// built.
namespace {
double secondsToNoon;

[[maybe_unused]] const bool isSet = [] {
    const DateTime now = DateTime::UtcNow();
    const TimeSpan week = TimeSpan::Days(7), sinceMonday{now.Ticks() % week.ticks};
    secondsToNoon = (week + TimeSpan::Days(2.5) - sinceMonday).TotalSeconds();
    // The first look at a run's clock settles when the run began. SetClock would also replace the time zone.
    DateTime::SetRunClock([] { return -secondsToNoon; }, true);
    DateTime::UtcNow();
    DateTime::SetRunClock([] { return 0.0; }, false);
    return true;
}();
}  // namespace
