/*
 * Pulls stored times that lie ahead of the clock back to the present. SetWaitsRight first asks
 * IsKnownToBeWrong whether the clock can be believed at all, then passes records to Amend, which
 * loads one, lets a lambda lower its times, and stores it only if the lambda reports a change. The
 * ends of duels are corrected last, by one statement in the database.
 */
#include "server/economy/waits.h"
#include <sys/stat.h>
#include "base/parse_number.h"
#include "protocol/player/chests.h"
#include "protocol/player/missions.h"
#include "protocol/player/promotion_log.h"
#include "protocol/player/quests.h"
#include "server/economy/chests.h"
#include "server/storage/database.h"

namespace {
// The exchange hands back the old time, so the result tells whether it was too late: with a latest
// of 100, 130 becomes 100 and gives true, while 90 stays and gives false.
bool Lower(int64_t& time, UnixTime latest) { return std::exchange(time, std::min(time, latest)) > latest; }

// A time that is missing or is no number stays as it is and counts as unchanged.
bool LowerText(std::optional<std::string>& time, UnixTime latest) {
    auto number = time ? ParseNumber<UnixTime>(*time) : std::nullopt;
    if (!number || !Lower(*number, latest)) return false;
    time = std::to_string(*number);
    return true;
}

template <class Record, class Change>
void Amend(Account& account, const char* key, Change change) {
    auto record = account.Record<Record>(key);
    if (record && change(*record)) account.SetRecord(key, *record);
}
}  // namespace

// Whoever builds or installs it writes this date, so it needs none in the code.
bool IsKnownToBeWrong(UnixTime now) {
    // Read once for the whole process. If stat fails this is 0, and then no time after 1970 counts
    // as wrong.
    static const UnixTime built = [] {
        struct stat program {};
        return stat("/proc/self/exe", &program) == 0 ? program.st_mtime * UnixTime(1000) : 0;
    }();
    return now < built;
}

void SetWaitsRight(Account& account, UnixTime now) {
    if (IsKnownToBeWrong(now)) return;
    Amend<LifeCurrencyData>(account, PlayerDataType::LifeCurrencyData,
                            [&](auto& lives) { return Lower(lives.LastUsedLife, now); });
    Amend<FreeChestData>(account, PlayerDataType::FreeChestData,
                         [&](auto& pile) { return Lower(pile.LastOpenedAt, now); });
    // This field holds the end of a wait and not its start, so the limit lies one pause ahead of
    // now.
    Amend<BrickChestData>(account, PlayerDataType::BrickChestData,
                          [&](auto& chest) { return Lower(chest.NextAvailableAt, now + brickChestPause); });
    // count_if visits each slot. any_of would stop at the first one lowered and leave later slots
    // in the future.
    Amend<std::vector<ChestSlotData>>(account, PlayerDataType::ChestSlotsData, [&](auto& slots) {
        return std::ranges::count_if(slots, [&](auto& slot) { return Lower(slot.StartedOpeningAt, now); }) >
               0;
    });
    Amend<std::vector<PromotionLog>>(account, PlayerDataType::PromotionLogs, [&](auto& logs) {
        return std::ranges::count_if(logs, [&](auto& log) { return LowerText(log.LastStartedAt, now); }) > 0;
    });
    Amend<DailyQuest>(account, PlayerDataType::DailyQuest,
                      [&](auto& quest) { return Lower(quest.StartedAtEpoch, now); });
    // The game keeps its duels in the order of their ends.
    account.Db().Run(R"(UPDATE duels SET log = json_set(log, '$.EndTimeEpoch', ?2)
                        WHERE account = ?1 AND started_at > ?2 AND log ->> '$.EndTimeEpoch' > ?2)",
                     account.Row(), now);
}
