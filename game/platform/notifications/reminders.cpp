#include "platform/notifications/reminders.h"
#include <algorithm>
#include <fstream>
#include "base/date_conversions.h"
#include "base/json.h"
#include "base/register.h"
#include "engine/app/app.h"

namespace {
constexpr int64_t day = 24 * 60 * 60 * 1000;  // milliseconds

std::string Path() { return App::DataFolder().empty() ? "" : App::DataFolder() + "/reminders.json"; }
int64_t Now() { return ToTimestamp(DateTime::UtcNow()); }

// Not by WriteFile: every change of the focus would wait for the disk, and a lost reminder does no harm.
void Store(const std::vector<Reminder>& reminders) { std::ofstream(Path()) << ToJson(reminders); }

std::vector<Reminder> Stored() {
    std::vector<Reminder> reminders;
    std::ifstream file(Path());
    std::string text(std::istreambuf_iterator<char>(file), {});
    if (text.empty() || !FromJson(text, reminders)) return {};
    return reminders;
}

// Takes out those that have fallen due, and those that are to be cancelled.
void Remove(const std::function<bool(const Reminder&)>& isCancelled) {
    std::vector<Reminder> reminders = Stored();
    std::ranges::sort(reminders, {}, &Reminder::dueAt);
    auto isDue = [now = Now()](const Reminder& reminder) { return reminder.dueAt <= now; };
    for (const Reminder& reminder : reminders)  // a younger one would greet a player of yesterday
        if (reminder.dueAt < Now() - day) Reminders::missed = reminder;
    if (std::erase_if(reminders, isDue) + std::erase_if(reminders, isCancelled) > 0) Store(reminders);
}
}  // namespace

int Reminders::Schedule(int64_t seconds, std::string title, std::string text) {
    std::vector<Reminder> reminders = Stored();
    int id = 1;
    while (std::ranges::count(reminders, id, &Reminder::id)) ++id;
    reminders.push_back({id, Now() + seconds * 1000, std::move(title), std::move(text)});
    Store(reminders);
    return id;
}

void Reminders::Cancel(int id) {
    Remove([id](const Reminder& reminder) { return reminder.id == id; });
}

void Reminders::CancelAll() {
    Remove([](const Reminder&) { return true; });
}

REGISTER(Reminder);
