/*
 * Turns wins, purchases and missions won into reports to the games service. An event goes through
 * CheckAll to the achievements of its class; each compares the value with its own condition and,
 * if that is reached, calls Report. The list is shared by the whole run, and its `reported` flags
 * stop repeats once the service has accepted. A refused report is tried again at the next event
 * that fits.
 */
#include "profile/achievement_manager.h"
#include "base/text.h"
#include "config/arena.h"
#include "platform/games_service.h"

namespace {
constexpr double achieved = 100;  // percent

// The class decides and not the type of the value: wins and levels are both int, but 30 wins must
// not count as level 30.
template <class Kind, class Value>
void CheckAll(const Value& value) {
    for (const auto& achievement : AchievementManager::Achievements())
        if (auto* ofKind = dynamic_cast<Kind*>(achievement.get())) ofKind->CheckProgressAndSend(value);
}
}  // namespace

void QuorvelAchievement::Report() {
    // The flag changes only in Callback, so a second event before the answer reports again.
    // Without a service nothing is marked, and a later event can still report.
    if (reported || !GamesService::instance) return;
    // The plain `this` is still valid when a late answer comes, because the static list below
    // keeps its achievements for the whole run.
    GamesService::instance->ReportProgress(Id, achieved, [this](bool success) { Callback(success); });
}

// The games service keeps these ids: never change one.
const std::vector<std::shared_ptr<QuorvelAchievement>>& AchievementManager::Achievements() {
    static const std::vector<std::shared_ptr<QuorvelAchievement>> all{
        std::make_shared<WinAchievement>("BrickvolleyWins001", 1),
        std::make_shared<WinAchievement>("BrickvolleyWins005", 5),
        std::make_shared<WinAchievement>("BrickvolleyWins010", 10),
        std::make_shared<WinAchievement>("BrickvolleyWins025", 25),
        std::make_shared<WinAchievement>("BrickvolleyWins050", 50),
        std::make_shared<WinAchievement>("BrickvolleyWins100", 100),
        std::make_shared<WinAchievement>("BrickvolleyWins200", 200),
        std::make_shared<WinAchievement>("BrickvolleyWins300", 300),
        std::make_shared<WinAchievement>("BrickvolleyWins500", 500),
        std::make_shared<LevelAchievement>("BrickvolleyLevel05", 5),
        std::make_shared<LevelAchievement>("BrickvolleyLevel10", 10),
        std::make_shared<LevelAchievement>("BrickvolleyLevel20", 20),
        std::make_shared<LevelAchievement>("BrickvolleyLevel30", 30),
        std::make_shared<ArenaWinAchievement>("BrickvolleyArena01", "arena_0"),
        std::make_shared<ArenaWinAchievement>("BrickvolleyArena02", "arena_1"),
        std::make_shared<ArenaWinAchievement>("BrickvolleyArena03", "arena_2"),
        std::make_shared<ArenaWinAchievement>("BrickvolleyArena04", "arena_3"),
        std::make_shared<ArenaWinAchievement>("BrickvolleyArena05", "arena_4"),
        std::make_shared<PurchaseAchievement>("BrickvolleyBuyHero", ItemClass::Avatar),
        std::make_shared<PurchaseAchievement>("BrickvolleyBuyBall", ItemClass::Ball),
    };
    return all;
}

void AchievementManager::OnWin(const Arena& arena, int totalWins) {
    // Tiers count from 1 and these ids from 0: tier 1 gives "arena_0", the condition of
    // "BrickvolleyArena01".
    OnWin(Concat("arena_", arena.Tier() - 1), totalWins);
}

void AchievementManager::OnWin(const std::string& arenaId, int totalWins) {
    // Takes the total and not one win, so all lower marks are caught up: 12 wins report those for
    // 1, 5 and 10.
    CheckAll<WinAchievement>(totalWins);
    CheckAll<ArenaWinAchievement>(arenaId);
}

void AchievementManager::OnPurchase(ItemClass item) { CheckAll<PurchaseAchievement>(item); }
void AchievementManager::OnLevelGain(int level) { CheckAll<LevelAchievement>(level); }
