// Lives, and what missions cost and bring. The stars are the game's word: the server sees no board.
#include "protocol/functions/missions.h"
#include "base/json.h"
#include "protocol/config/campaign.h"
#include "server/backend/calls.h"
#include "server/economy/books.h"
#include "server/economy/chest_draw.h"
#include "server/economy/economy_config.h"
#include "server/guestbook.h"
#include "server/storage/schema.h"

using Levels = std::vector<MissionLevel>;
REGISTER_DATA_FILE(Levels, "Levels");

// The mission that a life has paid for, until it is won or the next one starts.
REGISTER_TABLES("attempts", R"(
    CREATE TABLE attempts (
        account INTEGER PRIMARY KEY REFERENCES accounts,
        revives INTEGER NOT NULL CHECK (revives >= 0)
    ) STRICT;)");

namespace {
constexpr int denied = 1;            // Status
constexpr int deniedBelowZero = -1;  // Status, where the game takes every other one for success

// The lives, with all that time has brought. The game's bar counts in just this way.
class Lives {
public:
    // Every call that builds a Lives first gets the lives that time has brought, and they are
    // stored at once. So Count and Clock are up to date from here on.
    Lives(Account& account, UnixTime now)
        : _account(account),
          _limit(account.Config().GameConfigs.LifeCurrencyLimit),
          _clock(StoredRecord<LifeCurrencyData>(account, PlayerDataType::LifeCurrencyData)),
          _now(now) {
        UnixTime period = account.Config().GameConfigs.LifeCurrencyReffillRateSeconds * second;
        // Whole periods since the clock's time, but no more than there is room for. With a period
        // of 30 minutes, 70 minutes gone and three lives missing, this is 2; with one missing it
        // is 1. A clock that lies ahead of now gives 0.
        int64_t refilled = std::clamp<int64_t>((now - _clock.LastUsedLife) / period, 0, Missing());
        if (refilled == 0) return;
        Add(int(refilled));
        // The clock moves by the periods that were paid out, not to now, or the begun period would
        // be lost. After 70 minutes at 30 each it moves by 60, and the other 10 count for the next
        // life.
        SetClock(_clock.LastUsedLife + refilled * period);
    }

    int Count() const { return _account.Balance(CurrencyCode::Lives); }
    // A balance above the limit gives 0, not a negative number. The clamp in the constructor needs
    // that, since its upper bound must not lie below its lower one.
    int Missing() const { return std::max(_limit - Count(), 0); }
    const LifeCurrencyData& Clock() const { return _clock; }

    // Whatever exceeds the limit is dropped, so callers that sell lives must check Missing()
    // first.
    void Add(int lives) { _account.AddBalance(CurrencyCode::Lives, std::min(lives, Missing())); }
    [[nodiscard]] bool TakeOne() {
        // With full lives the constructor leaves the clock alone, so it may hold a time long past.
        // Without this step, the life taken now would come back at the next call. It must run
        // before Spend, after which a life is missing. Below the limit the clock runs on, and the
        // begun period is kept.
        if (Missing() == 0) SetClock(_now);  // it stood still
        return _account.Spend(CurrencyCode::Lives, 1);
    }

private:
    Account& _account;
    int _limit;
    LifeCurrencyData _clock;
    UnixTime _now;

    void SetClock(UnixTime time) {
        _clock.LastUsedLife = time;
        _account.SetRecord(PlayerDataType::LifeCurrencyData, _clock);
    }
};

cloud::StartPVEGame::Response StartPVEGame(Account& account, const cloud::StartPVEGame&, UnixTime now) {
    Lives lives(account, now);
    bool started = lives.TakeOne();
    // The account is the primary key, so this drops an attempt that is still open, and the revives
    // count from 0 again.
    if (started) account.Db().Run("REPLACE INTO attempts (account, revives) VALUES (?, 0)", account.Row());
    return {started ? 0 : denied, lives.Count(), lives.Clock()};
}

cloud::BuyExtraLife::Response BuyExtraLife(Account& account, const cloud::BuyExtraLife& call, UnixTime now) {
    Lives lives(account, now);
    int amount = call.LifeAmountToBuy;
    // The amount is checked before any Bucks are spent, and Missing() bounds it, so that Add drops
    // no life that was paid for. With three lives missing, 4 is denied as a whole rather than cut
    // to 3. The product is taken in 64 bits so that it can't overflow an int.
    bool bought =
        amount >= 1 && amount <= lives.Missing() &&
        account.Spend(CurrencyCode::Bucks, int64_t(amount) * account.Config().GameConfigs.LifeCurrencyHCCost);
    if (bought) lives.Add(amount);
    return {bought ? 0 : denied, account.Balance(CurrencyCode::Bucks), lives.Clock(), lives.Count()};
}

cloud::ReviveRequest::Response ReviveRequest(Account& account, const cloud::ReviveRequest&, UnixTime) {
    // Without a row there is no attempt under way, and the revive is denied before anything is
    // spent.
    auto revives = account.Db().Number("SELECT revives FROM attempts WHERE account = ?", account.Row());
    const auto& costs = account.Config().GameConfigs.ReviveCost;
    // The stored count is that of earlier revives, so the next one asks for the entry after it.
    // With costs of 10, 20 and 40, the first revive pays 10, and the fifth still pays 40.
    bool paid = revives && account.Spend(CurrencyCode::Bucks, EntryFor(costs, AddClamped(*revives, 1)));
    if (paid) account.Db().Run("UPDATE attempts SET revives = revives + 1 WHERE account = ?", account.Row());
    return {paid ? 0 : deniedBelowZero, account.Balance(CurrencyCode::Bucks)};
}

cloud::UpdatePVEProgress::Response UpdatePVEProgress(Account& account, const cloud::UpdatePVEProgress& call,
                                                     UnixTime now) {
    Lives lives(account, now);
    // The lives are read when the answer is made, so the last one below includes the life that has
    // just been added.
    auto answer = [&](int status, int coins = 0) {
        return cloud::UpdatePVEProgress::Response{status, coins, lives.Count(), lives.Clock()};
    };
    const auto& levels = account.Config().File<Levels>();
    const MissionLevel* level = FindById(levels, call.LevelId);
    if (!level) {  // a stranger's words stay out of the host's log
        Guestbook::Note("A game has played a level that Levels.json lacked when this server started");
        account.Log("Levels.json lacked this level when the server started:", call.LevelId);
    }
    auto progress = StoredRecord<Campaign::Progress>(account, PlayerDataType::PVEProgressStatus);
    // The pointer leads into levels, so its distance from the start, plus 1, is the level's number
    // in the list. The null test must stand first.
    if (!level || !Campaign::LevelUnlocked(levels, progress, int(level - levels.data()) + 1))
        return answer(denied);
    if (call.Stars < 1 || call.Stars > Campaign::mostStars) return answer(denied);
    int before = progress[level->Id].StarAmount;
    // No new star is still a success, but brings no coins and no life. It returns before the
    // DELETE, so the attempt stays open and a better result can still use it.
    if (call.Stars <= before) return answer(0);
    // This both checks and uses up the attempt. When no row is deleted, no life was paid for this
    // try, and one attempt can't bring a reward twice.
    if (account.Db().Run("DELETE FROM attempts WHERE account = ?", account.Row()) == 0) return answer(denied);

    progress[level->Id].StarAmount = call.Stars;
    account.SetRecord(PlayerDataType::PVEProgressStatus, progress);
    // Only the gain is counted: going from 1 star to 3 adds 2. ClaimPVEChest compares this total
    // with what a chest needs.
    account.AddStatistic(PlayerStatisticName::MissionStars, call.Stars - before);
    int coins = Campaign::LevelReward(account.Config().GameConfigs.PVERewards, call.Stars, before);
    account.AddBalance(CurrencyCode::Coins, coins);
    lives.Add(1);  // a new star gives the life back that its try has cost
    return answer(0, coins);
}

using Claims = std::vector<PVEChestClaimStatusData>;

// Every star chest in the configuration's order: the map uses an index of one list in the other.
Claims ListStarChests(const Account& account) {
    // The record holds only what ClaimPVEChest has added to it. The loop gives every other chest a
    // false, so the list has full length even for a player who has claimed nothing.
    auto claimed = StoredRecord<Claims>(account, PlayerDataType::PVEChestClaimStatus);
    Claims all;
    for (const PVEChest& chest : account.Config().PvEChestRewards.PvEChestRewards)
        all.push_back({chest.ChestId,
                       std::ranges::count(claimed, chest.ChestId, &PVEChestClaimStatusData::PVEChestID) > 0});
    return all;
}

cloud::ClaimPVEChest::Response ClaimPVEChest(Account& account, const cloud::ClaimPVEChest& call, UnixTime) {
    const auto& chests = account.Config().PvEChestRewards.PvEChestRewards;
    auto chest = std::ranges::find(chests, call.ChestId, &PVEChest::ChestId);
    auto claimed = StoredRecord<Claims>(account, PlayerDataType::PVEChestClaimStatus);
    // The test for end() comes first because the next one reads the chest.
    if (chest == chests.end() || account.Statistic(PlayerStatisticName::MissionStars) < chest->StarAmount ||
        std::ranges::count(claimed, call.ChestId, &PVEChestClaimStatusData::PVEChestID))
        return {.Status = deniedBelowZero, .ClaimStatus = ListStarChests(account)};
    claimed.push_back({chest->ChestId, true});
    // This must come before the answer, where ListStarChests reads the record again and has to
    // show this chest as claimed.
    account.SetRecord(PlayerDataType::PVEChestClaimStatus, claimed);
    return {
        .ChestId = chest->ChestId,
        .LootBoxID = chest->LootBoxID,
        .ClaimStatus = ListStarChests(account),
        .Reward = OpenChest(account, *FindLootbox(account.Config(), chest->LootBoxID, chest->LootBoxTier))};
}

cloud::UsePowerUp::Response UsePowerUp(Account& account, const cloud::UsePowerUp& call, UnixTime) {
    // An id that the catalogue lacks gives None, and is denied like an item of the wrong class.
    ItemClass kind = ClassOf(FindItem(account.Config(), call.Id));
    if ((kind != ItemClass::PowerUp && kind != ItemClass::Booster) || account.ItemCount(call.Id) < 1)
        return {.Status = denied};
    account.AddItem(call.Id, -1);
    return {.SkillId = call.Id};
}

// Lives are reported as they are stored: the game adds what time has brought.
void ReportMissions(Account& account, CombinedInfo& info, UnixTime) {
    info.ReadOnlyData.try_emplace(PlayerDataType::LifeCurrencyData, ToJson(LifeCurrencyData{}));
    // This replaces whatever is there, since the stored record lacks the unclaimed chests.
    info.ReadOnlyData[PlayerDataType::PVEChestClaimStatus] = ToJson(ListStarChests(account));
}
}  // namespace

REGISTER_CALL(StartPVEGame);
REGISTER_CALL(BuyExtraLife);
REGISTER_CALL(ReviveRequest);
REGISTER_CALL(UpdatePVEProgress);
REGISTER_CALL(ClaimPVEChest);
REGISTER_CALL(UsePowerUp);
REGISTER_COMBINED_INFO(ReportMissions);
