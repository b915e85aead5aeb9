/*
 * Holds the state of a daily quest: subquests with their progress, prizes, and the time it runs.
 * The subquest's Id is one of the texts in DailySubquestType, and the prizes are unlocked by the
 * number of subquests done, not by their position.
 */
#pragma once
#include <boost/describe/class.hpp>
#include <cstdint>
#include <string>
#include <vector>

namespace DailySubquestType {
// These are pointers to characters: compare them with a std::string such as Id, since == between
// two pointers compares addresses.
inline constexpr const char* WinXTimes = "WinXTimes";
inline constexpr const char* WinXTimesRow = "WinXTimesRow";
inline constexpr const char* WinXTimesStarterBall = "WinXTimesStarterBall";
inline constexpr const char* WinXTimesDifferentArenas = "WinXTimesDifferentArenas";
inline constexpr const char* PlayXTimes = "PlayXTimes";
inline constexpr const char* CollectCoinsXTimes = "CollectCoinsXTimes";
inline constexpr const char* DestroyXBlocks = "DestroyXBlocks";
inline constexpr const char* CollectXPluses = "CollectXPluses";
}  // namespace DailySubquestType

struct DailySubquest {
    std::string Id;  // a DailySubquestType
    int Progress = 0;
    int Target = 0;
    std::vector<std::string> ProgressHelpers;  // the server's notes

    // Only equality counts, so whoever raises Progress has to stop at Target: 5 of 5 is done, 6 of
    // 5 is not. A fresh subquest with 0 of 0 is done.
    bool IsDone() const { return Progress == Target; }

    BOOST_DESCRIBE_CLASS(DailySubquest, (), (Id, Progress, Target, ProgressHelpers), (), ())
};

struct DailyQuestPrize {
    int Tier = 0;
    int Amount = 0;
    std::string Currency;
    bool Collected = false;

    BOOST_DESCRIBE_CLASS(DailyQuestPrize, (), (Tier, Amount, Currency, Collected), (), ())
};

// The first subquest done unlocks the first prize, whichever subquest it is; and so on.
struct DailyQuest {
    std::vector<DailySubquest> Subquests;
    std::vector<DailyQuestPrize> Prizes;
    int64_t StartedAtEpoch = 0;  // Unix milliseconds
    // An hour is 3,600,000 milliseconds. Multiply in 64 bits before adding to StartedAtEpoch, as
    // 600 hours already overflow an int.
    int Length = 0;              // hours
    bool RerollUsed = false;

    BOOST_DESCRIBE_CLASS(DailyQuest, (), (Subquests, Prizes, StartedAtEpoch, Length, RerollUsed), (), ())
};
