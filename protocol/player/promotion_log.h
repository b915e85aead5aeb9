#pragma once
#include <boost/describe/class.hpp>
#include <optional>
#include <string>
#include "base/date_time.h"

// When a promotion began for the player and when he bought it: Unix milliseconds as texts, none for never.
struct PromotionLog {
    std::string Id;
    std::optional<std::string> LastStartedAt;
    std::optional<std::string> LastBoughtAt;

    // The beginning of 1970 for never, and for a text that is no time.
    DateTime LastStartedAtUTC() const;
    DateTime LastBoughtAtUTC() const;

    BOOST_DESCRIBE_CLASS(PromotionLog, (),
                         (Id, LastStartedAt, LastBoughtAt, LastStartedAtUTC, LastBoughtAtUTC), (), ())
};
