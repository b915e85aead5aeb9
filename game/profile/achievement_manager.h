#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>
#include "protocol/config/item_records.h"

class Arena;

// Something achieved, which the games service keeps. The game itself stores no progress.
class QuorvelAchievement {
public:
    const std::string Id;
    bool reported = false;  // the games service has taken it, in this run

    explicit QuorvelAchievement(std::string id) : Id(std::move(id)) {}
    virtual ~QuorvelAchievement() = default;

    void Report();
    void Callback(bool success) { reported |= success; }
};

// One that is reached when a value stands in a relation to its own.
template <class Value, class Reaches>
class AchievementOf : public QuorvelAchievement {
public:
    const Value Condition;

    AchievementOf(std::string id, Value condition)
        : QuorvelAchievement(std::move(id)), Condition(std::move(condition)) {}
    void CheckProgressAndSend(const Value& value) {
        if (Reaches()(value, Condition)) Report();
    }
};

struct WinAchievement : AchievementOf<int, std::greater_equal<>> {
    using AchievementOf::AchievementOf;
};
struct LevelAchievement : AchievementOf<int, std::greater_equal<>> {
    using AchievementOf::AchievementOf;
};
struct ArenaWinAchievement : AchievementOf<std::string, std::equal_to<>> {
    using AchievementOf::AchievementOf;
};
struct PurchaseAchievement : AchievementOf<ItemClass, std::equal_to<>> {
    using AchievementOf::AchievementOf;
};

// Hears what the player has done, and reports all that he has achieved by it. Each start tells it all that
// stands in his books, for he may have done it on another machine.
class AchievementManager {
public:
    static const std::vector<std::shared_ptr<QuorvelAchievement>>& Achievements();

    static void OnWin(const Arena& arena, int totalWins);
    static void OnWin(const std::string& arenaId, int totalWins);  // the first arena is "arena_0" here
    static void OnPurchase(ItemClass item);
    static void OnLevelGain(int level);  // the number of a mission won
};
