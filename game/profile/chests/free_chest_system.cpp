/*
 * Counts the free chests ready to collect and works out when the next is due from the last one's
 * time plus the waiting time. TakeRecord replaces both count and time with the record's, and
 * Refresh then adds a chest if the clock allows it. A claim goes to the backend only while the
 * count is above zero, and its reward is booked in OnChestClaimed.
 */
#include "profile/chests/free_chest_system.h"
#include "backend/requests/chest_requests.h"
#include "base/date_conversions.h"
#include "base/register.h"
#include "config/init_data.h"
#include "config/time_manager.h"
#include "profile/screen_requests.h"
#include "profile/user_profile_data.h"
#include "profile/user_profile_inventory.h"

void FreeChestSystem::Initialize(const InitData& initData, std::shared_ptr<UserProfileInventory> inventory,
                                 std::shared_ptr<UserProfileData> data) {
    _inventory = std::move(inventory);
    _data = std::move(data);
    _chestMaxCount = initData.LootboxConfigs.FreeChestMaxCapacity;
    _lootBoxId = initData.LootboxConfigs.FreeChestId;
    const std::vector<Lootbox>& lootboxes = initData.Lootboxes.Lootboxes;
    // Found by id alone, so the first lootbox with that id sets the waiting time.
    auto kind = std::ranges::find(lootboxes, _lootBoxId, &Lootbox::Id);
    if (kind != lootboxes.end())
        _waitingTime = TimeSpan::Seconds(kind->OpeningTimeInSeconds);
    else
        LogError("The free chest is of an unknown kind: ", _lootBoxId);
    // A player without a record starts with a full pile. Limit and waiting time must be set before
    // this, as Refresh relies on them.
    TakeRecord(_data->FreeChestData.value_or(FreeChestData{.ToCollectCount = _chestMaxCount}));
    Refresh();
    _isInitialized = true;
}

void FreeChestSystem::TakeRecord(FreeChestData record) {
    _data->FreeChestData = record;
    _lastChestAt = DataConverters::FromUnixTime(record.LastOpenedAt);
    _toCollectCount = record.ToCollectCount;
}

TimeSpan FreeChestSystem::TimeToNextChest() const { return NextChestAt() - TimeManager::UtcNow(); }

void FreeChestSystem::Refresh() {
    if (TimeToNextChest() > TimeSpan() || _toCollectCount >= _chestMaxCount) return;
    // Moves on by one waiting time, not to the present, so time already waited counts. With a wait
    // of 4 hours, a last chest at 8:00 and 13:00 now, it becomes 12:00 and the next is due at
    // 16:00.
    _lastChestAt = NextChestAt();
    ++_toCollectCount;
}

void FreeChestSystem::ResetValues(int64_t lastOpenedAt, int toCollectCount) {
    // The record takes the count first, the reverse of this method's parameters.
    TakeRecord({toCollectCount, lastOpenedAt});
    Refresh();
}

void FreeChestSystem::ClaimChest(std::function<void(const Answer&)> response) {
    if (!_isInitialized) return;
    auto answer = [this, response](const Answer& claim) {
        if (response) response(claim);
        OnChestClaimed(claim);
    };
    if (_toCollectCount > 0)
        std::make_shared<PlayFabClaimFreeChestRequest>()->Call(this, answer);
    else
        answer(std::nullopt);
}

void FreeChestSystem::OnChestClaimed(const Answer& response) {
    if (!response || response->Status != 0 || !response->Reward) return;
    if (response->FreeChestData) TakeRecord(*response->FreeChestData);
    _inventory->AddChestReward(*response->Reward);
    ScreenRequests::onChestReward(*response->Reward);
    onChestClaimed(*response->Reward);
}

REGISTER(FreeChestSystem);
