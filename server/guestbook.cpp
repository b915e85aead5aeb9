/*
 * Counts equal texts in a map behind a mutex and logs a text when its count is a power of ten. The
 * map starts anew after an hour and has an upper size, so strangers can't make it grow without
 * end.
 */
#include "server/guestbook.h"
#include <chrono>
#include <map>
#include <mutex>
#include "base/log.h"

using namespace std::chrono_literals;

namespace {
constexpr size_t mostNotes = 1000;  // different ones in an hour

struct Hour {
    std::chrono::steady_clock::time_point end;
    std::map<std::string, int64_t> notes;
} thisHour;
std::mutex lock;

// Needs a number above 0, as 0 would loop forever. 100 shrinks to 1 and passes, 200 ends at 2.
bool IsPowerOfTen(int64_t number) {
    while (number % 10 == 0) number /= 10;
    return number == 1;
}
}  // namespace

void Guestbook::Note(const std::string& what) {
    std::lock_guard guard(lock);
    // The end starts at the clock's zero, so the first note normally opens the first hour.
    if (auto now = std::chrono::steady_clock::now(); now >= thisHour.end) thisHour = {now + 1h, {}};
    // When the map is full, known texts still count, but new ones are dropped until the hour is
    // over.
    if (thisHour.notes.size() == mostNotes && !thisHour.notes.contains(what)) return;
    int64_t times = ++thisHour.notes[what];
    if (times == 1)
        LogInfo(what);
    else if (IsPowerOfTen(times))
        LogInfo(what, ", for the ", times, "th time in an hour");
}
