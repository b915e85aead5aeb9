/*
 * Joins the arenas of the configuration with the progress stored for an account, and derives from
 * that which arenas and tiers he has reached. ArenasOf is the base: it makes the list anew at each
 * call and stores nothing. TierOfTrophies goes by his present trophies instead.
 */
#include "server/economy/arenas.h"
#include "server/backend/calls.h"
#include "server/economy/books.h"
#include "server/economy/economy_config.h"

namespace {
bool CanBeChosen(const ArenaData& arena) { return arena.IsEnabled && arena.IsVisible; }

void ReportArenas(Account& account, CombinedInfo& info, UnixTime) {
    auto arenas = ArenasOf(account);
    // ArenasOf puts the enabled arenas first, so the cut drops just the rest: of 6 records with 5
    // arenas enabled, the game gets 5.
    arenas.resize(std::ranges::count(account.Config().ArenaConfig.ArenaData, true, &ArenaData::IsEnabled));
    info.ReadOnlyData[PlayerDataType::ArenasProgress] = ToJson(arenas);
}
}  // namespace

std::vector<ArenaProgress> ArenasOf(const Account& account) {
    auto stored = StoredRecord<std::vector<ArenaProgress>>(account, PlayerDataType::ArenasProgress);
    std::vector<ArenaProgress> arenas;
    for (const ArenaData& arena : account.Config().ArenaConfig.ArenaData) {
        if (!arena.IsEnabled) continue;
        const ArenaProgress* progress = FindById(stored, arena.Id);
        arenas.push_back(progress ? *progress : ArenaProgress{arena.Id, arena.UnlockAtRating == 0});
    }
    // Kept so that storing this list loses no progress in an arena that is disabled for a while.
    for (const ArenaProgress& progress : stored)
        if (!FindById(arenas, progress.Id)) arenas.push_back(progress);
    return arenas;
}

std::vector<const ArenaData*> UnlockedArenas(const Account& account) {
    auto progress = ArenasOf(account);
    std::vector<const ArenaData*> unlocked;
    // FindById can't answer null here: CanBeChosen asks for an enabled arena, and ArenasOf has a
    // record for each of those.
    for (const ArenaData& arena : account.Config().ArenaConfig.ArenaData)
        if (CanBeChosen(arena) && FindById(progress, arena.Id)->Unlocked) unlocked.push_back(&arena);
    return unlocked;
}

int HighestUnlockedTier(const Account& account) {
    int tier = 1;
    for (const ArenaData* arena : UnlockedArenas(account)) tier = std::max(tier, arena->Tier);
    return tier;
}

// An arena that nobody sees yet counts, too, as it does for the game's shop.
int TierOfTrophies(const Account& account) {
    int trophies = account.Statistic(PlayerStatisticName::Trophies);
    int tier = 1;
    for (const ArenaData& arena : account.Config().ArenaConfig.ArenaData)
        if (arena.IsEnabled && arena.UnlockAtRating <= trophies) tier = std::max(tier, arena.Tier);
    return tier;
}

REGISTER_COMBINED_INFO(ReportArenas);
