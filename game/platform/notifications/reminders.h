#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include "base/describe.h"
#include "engine/app/per_run.h"

struct Reminder {
    int id = 0;
    int64_t dueAt = 0;  // Unix milliseconds
    std::string title, text;

    BOOST_DESCRIBE_CLASS(Reminder, (), (id, dueAt, title, text), (), ())
};

// Notifications that the game leaves for a player who is away, in a file of the data folder. Nothing rings:
// when they are cancelled, which is when he is back, the last one that fell due more than a day ago is left
// for the banner.
class Reminders {
public:
    static inline PerRun<std::optional<Reminder>> missed{};  // until it has been shown; it outlives a reload

    static int Schedule(int64_t seconds, std::string title, std::string text);  // answers its id
    static void Cancel(int id);
    static void CancelAll();
};
