/*
 * Serves three sources of chests: the slots that AwardChest fills, the pile of free chests that
 * grows with time, and the chest that bricks earn. A claim reads the stored record, brings it into
 * line with the present configuration and tests its rule; then it books the reward and stores the
 * new state, or refuses before either. Slots does the reading and storing for the slots, and its
 * changes last only if Save is called.
 */
#include "server/economy/chests.h"
#include <span>
#include "protocol/functions/chests.h"
#include "server/backend/calls.h"
#include "server/economy/arenas.h"
#include "server/economy/books.h"
#include "server/economy/chest_draw.h"
#include "server/economy/economy_config.h"

namespace {
constexpr int anotherIsOpening = 1;  // Status
constexpr int tooFewBucks = 1;       // Status

// The slots, each chest in them of a kind that the configuration knows.
class Slots {
public:
    explicit Slots(Account& account)
        : _account(account),
          _config(account.Config()),
          _stored(StoredRecord<std::vector<ChestSlotData>>(account, PlayerDataType::ChestSlotsData)) {
        while (std::ssize(_stored) < Count()) _stored.push_back({int(_stored.size()), ""});
        // A chest that the configuration has dropped becomes a free chest near its tier and keeps
        // its start time. Kind, and with it Open and OpensAt, rely on this, as they don't test for
        // null.
        for (ChestSlotData& slot : InUse()) {
            if (slot.ChestId.empty() || FindLootbox(_config, slot.ChestId, slot.ChestTier)) continue;
            const Lootbox* substitute =
                NearestLootbox(_config, _config.LootboxConfigs.FreeChestId, slot.ChestTier);
            slot.ChestId = substitute->Id;
            slot.ChestTier = substitute->Tier;
        }
    }

    // A chest beyond a lowered slot count stays stored.
    std::span<ChestSlotData> InUse() { return std::span(_stored).first(Count()); }
    // The id comes from the call, so its range is tested before it serves as an index.
    ChestSlotData* Filled(int id) {
        return id >= 0 && id < Count() && !_stored[id].ChestId.empty() ? &_stored[id] : nullptr;
    }
    const Lootbox& Kind(const ChestSlotData& slot) const {
        return *FindLootbox(_config, slot.ChestId, slot.ChestTier);
    }
    // A locked chest counts as started now.
    UnixTime OpensAt(const ChestSlotData& slot, UnixTime now) const {
        // Started at 5,000 with an opening time of 3,600 seconds, it opens at 3,605,000.
        return (slot.StartedOpeningAt ? slot.StartedOpeningAt : now) +
               Kind(slot).OpeningTimeInSeconds * second;
    }
    ChestReward Open(ChestSlotData& slot) {
        // The draw must come before the slot is emptied, because Kind reads the chest from it.
        // Callers still hold the slot and answer with it empty.
        ChestReward reward = OpenChest(_account, Kind(slot));
        slot = {slot.Id, ""};
        Save();
        return reward;
    }
    void Save() { _account.SetRecord(PlayerDataType::ChestSlotsData, _stored); }

private:
    Account& _account;
    const Configuration& _config;
    std::vector<ChestSlotData> _stored;

    int Count() const { return _config.LootboxConfigs.ChestSlotCount; }
};

cloud::StartOpeningSlotChest::Response StartOpeningSlotChest(Account& account,
                                                             const cloud::StartOpeningSlotChest& call,
                                                             UnixTime now) {
    Slots slots(account);
    ChestSlotData* slot = slots.Filled(call.SlotId);
    if (!slot || slot->StartedOpeningAt) return {.Status = refused};
    // A chest whose time is up doesn't block another, even if nobody has claimed it.
    for (const ChestSlotData& other : slots.InUse())
        if (other.StartedOpeningAt && !IsDue(slots.OpensAt(other, now), now))
            return {.Status = anotherIsOpening};
    slot->StartedOpeningAt = now;
    slots.Save();
    return {.ChestSlotData = *slot};
}

cloud::ClaimSlotChest::Response ClaimSlotChest(Account& account, const cloud::ClaimSlotChest& call,
                                               UnixTime now) {
    Slots slots(account);
    ChestSlotData* slot = slots.Filled(call.SlotId);
    if (!slot || !slot->StartedOpeningAt || !IsDue(slots.OpensAt(*slot, now), now))
        return {.Status = refused};
    ChestReward reward = slots.Open(*slot);
    return {.ChestSlotData = *slot, .Reward = reward};
}

cloud::OpenSlotChestWithHC::Response OpenSlotChestWithHC(Account& account,
                                                         const cloud::OpenSlotChestWithHC& call,
                                                         UnixTime now) {
    Slots slots(account);
    ChestSlotData* slot = slots.Filled(call.SlotId);
    if (!slot) return {.Status = refused};
    // A locked chest is priced by its full time, a started one by the rest: of 3,600 seconds,
    // 3,000 are left after 600.
    int secondsLeft = AddClamped(0, (slots.OpensAt(*slot, now) - now) / second);
    auto prices = UnlockPrices::Parse(account.Config().LootboxConfigs.HCUnlockPerMinutePrice);
    int price = prices->SecondsToHardCurrency(secondsLeft);
    // The payment goes first, so that without enough bucks the chest stays in its slot.
    if (!account.Spend(CurrencyCode::Bucks, price)) return {.Status = tooFewBucks};
    ChestReward reward = slots.Open(*slot);
    return {.HardCurrency = price, .Reward = reward, .ChestSlotData = *slot};
}

ChestReward OpenChestOfTrophies(Account& account, const std::string& kind) {
    return OpenChest(account, *NearestLootbox(account.Config(), kind, TierOfTrophies(account)));
}

// Without a record the pile is full. Chests that time has added since the last claim aren't
// counted here; ClaimFreeChest does that.
FreeChestData FreeChestOf(const Account& account) {
    int capacity = account.Config().LootboxConfigs.FreeChestMaxCapacity;
    auto pile =
        account.Record<FreeChestData>(PlayerDataType::FreeChestData).value_or(FreeChestData{capacity});
    pile.ToCollectCount = std::min(pile.ToCollectCount, capacity);  // the game tests for equality
    return pile;
}

cloud::ClaimFreeChest::Response ClaimFreeChest(Account& account, const cloud::ClaimFreeChest&, UnixTime now) {
    const LootboxConfig& config = account.Config().LootboxConfigs;
    UnixTime period =
        FindById(account.Config().Lootboxes.Lootboxes, config.FreeChestId)->OpeningTimeInSeconds * second;
    FreeChestData pile = FreeChestOf(account);
    // Adds a chest for each period gone by, up to the limit. With room for 3, a period of 4 hours
    // and an empty pile whose time is 9 hours old, 2 are added and the time moves up by 8 hours,
    // so that the ninth counts towards the next.
    while (pile.ToCollectCount < config.FreeChestMaxCapacity && IsDue(pile.LastOpenedAt + period, now)) {
        pile.LastOpenedAt += period;
        ++pile.ToCollectCount;
    }
    if (pile.ToCollectCount == 0) return {.Status = refused, .FreeChestData = pile};
    // The clock stands while the pile is full. An old time would bring chests without end.
    if (pile.ToCollectCount == config.FreeChestMaxCapacity) pile.LastOpenedAt = now;
    --pile.ToCollectCount;
    account.SetRecord(PlayerDataType::FreeChestData, pile);
    return {.FreeChestData = pile, .Reward = OpenChestOfTrophies(account, config.FreeChestId)};
}

BrickChestData BrickChestOf(const Account& account, int moreBricks = 0) {
    auto chest = StoredRecord<BrickChestData>(account, PlayerDataType::BrickChestData);
    // The game tests for equality.
    chest.Progress =
        std::min(AddClamped(chest.Progress, moreBricks), account.Config().LootboxConfigs.BrickChestTarget);
    return chest;
}

cloud::ClaimBrickChest::Response ClaimBrickChest(Account& account, const cloud::ClaimBrickChest&,
                                                 UnixTime now) {
    const LootboxConfig& config = account.Config().LootboxConfigs;
    // The pause needs no test of its own: until it ends CountForBrickChest stores nothing, and
    // Progress stays at the 0 set below.
    if (BrickChestOf(account).Progress < config.BrickChestTarget) return {.Status = refused};
    BrickChestData next{.Progress = 0, .NextAvailableAt = now + brickChestPause};
    account.SetRecord(PlayerDataType::BrickChestData, next);
    return {.BrickChestData = next, .Reward = OpenChestOfTrophies(account, config.BrickChestId)};
}

void ReportChests(Account& account, CombinedInfo& info, UnixTime) {
    Slots slots(account);
    info.ReadOnlyData[PlayerDataType::ChestSlotsData] =
        ToJson(std::vector(slots.InUse().begin(), slots.InUse().end()));
    info.ReadOnlyData[PlayerDataType::FreeChestData] = ToJson(FreeChestOf(account));
    info.ReadOnlyData[PlayerDataType::BrickChestData] = ToJson(BrickChestOf(account));
}

std::string DrawKind(Account& account, const ArenaData& arena) {
    if (arena.Id == tutorialArena) return tutorialChest;
    const auto& pool = account.Config().File<EconomyConfig>().LootboxPools.at(arena.LootboxPool);
    // Gathered in the order of the pool, so that the index drawn leads back to its kind.
    std::vector<int> weights;
    for (const auto& [kind, weight] : pool) weights.push_back(weight);
    return std::next(pool.begin(), DrawWeighted(account.Chance(), weights))->first;
}
}  // namespace

// The tutorial looks for its chest in the first slot. One that lies there moves to the free slot.
std::optional<ChestSlotData> AwardChest(Account& account, const ArenaData& arena) {
    Slots slots(account);
    for (ChestSlotData& slot : slots.InUse()) {
        if (!slot.ChestId.empty()) continue;
        const Lootbox* chest = NearestLootbox(account.Config(), DrawKind(account, arena), arena.Tier);
        ChestSlotData& place = arena.Id == tutorialArena ? slots.InUse().front() : slot;
        // With chest A in slot 0 and slot 2 free, the tutorial moves A to slot 2, start time
        // included, before it fills slot 0. In other arenas the place is the free slot itself, and
        // this line leaves it empty.
        slot = {slot.Id, place.ChestId, place.ChestTier, place.StartedOpeningAt};
        place = {place.Id, chest->Id, chest->Tier};
        slots.Save();
        return place;
    }
    return {};
}

void CountForBrickChest(Account& account, int bricks, UnixTime now) {
    // With a target of 100, 95 and 10 more make 100, and the other 5 are lost. So are bricks that
    // come before NextAvailableAt, as the sum isn't stored then.
    BrickChestData chest = BrickChestOf(account, bricks);
    if (now >= chest.NextAvailableAt) account.SetRecord(PlayerDataType::BrickChestData, chest);
}

REGISTER_CALL(StartOpeningSlotChest);
REGISTER_CALL(ClaimSlotChest);
REGISTER_CALL(OpenSlotChestWithHC);
REGISTER_CALL(ClaimFreeChest);
REGISTER_CALL(ClaimBrickChest);
REGISTER_COMBINED_INFO(ReportChests);
