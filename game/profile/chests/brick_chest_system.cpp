/*
 * Mirrors the player's brick chest record into a progress count and a next-chest time, and books
 * claims of it. Initialize, and each successful claim that brings a new record, go through
 * TakeRecord. UpdateProgress moves only the local count, so the next record taken replaces what it
 * added.
 */
#include "profile/chests/brick_chest_system.h"
#include "backend/requests/chest_requests.h"
#include "base/date_conversions.h"
#include "base/register.h"
#include "config/init_data.h"
#include "config/time_manager.h"
#include "profile/user_profile_data.h"
#include "profile/user_profile_inventory.h"

void BrickChestSystem::Initialize(const InitData& initData, std::shared_ptr<UserProfileInventory> inventory,
                                  std::shared_ptr<UserProfileData> data) {
    _inventory = std::move(inventory);
    _data = std::move(data);
    // Set before TakeRecord, whose progress event may make listeners read Target.
    _target = initData.LootboxConfigs.BrickChestTarget;
    _lootBoxId = initData.LootboxConfigs.BrickChestId;
    TakeRecord(_data->BrickChestData.value_or(BrickChestData()));
    _isInitialized = true;
}

void BrickChestSystem::TakeRecord(BrickChestData record) {
    _data->BrickChestData = record;
    _nextChestAt = DataConverters::FromUnixTime(record.NextAvailableAt);
    _progress = record.Progress;
    onProgressChanged(_progress);
}

TimeSpan BrickChestSystem::TimeToNextChest() const { return _nextChestAt - TimeManager::UtcNow(); }

// Stops at the target: with 95 of 100, 10 more bricks give 100, and the event still fires.
void BrickChestSystem::UpdateProgress(int bricks) {
    _progress = std::min(AddClamped(_progress, bricks), _target);
    onProgressChanged(_progress);
}

void BrickChestSystem::ClaimChest() {
    if (!_isInitialized) return;
    std::make_shared<PlayFabClaimBrickChestRequest>()->Call(this, [this](const auto& response) {
        if (!response || response->Status != 0 || !response->Reward) return onClaimFailed();
        // The new record comes first, so that listeners to onChestClaimed read the new progress.
        if (response->BrickChestData) TakeRecord(*response->BrickChestData);
        _inventory->AddChestReward(*response->Reward, "CHEST_BRICK_TITLE");
        onChestClaimed(*response->Reward);
    });
}

REGISTER(BrickChestSystem);
