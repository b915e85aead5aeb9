#pragma once
#include <functional>
#include <memory>
#include "base/date_time.h"
#include "protocol/functions/chests.h"
#include "ui/binding/observable_asset.h"

class InitData;
class UserProfileData;
class UserProfileInventory;

// The chest that comes by waiting, and piles up to a limit.
class FreeChestSystem : public ObservableScriptableObject {
public:
    using Answer = std::optional<cloud::ClaimFreeChest::Response>;

    Event<const ChestReward&> onChestClaimed;

    void Initialize(const InitData& initData, std::shared_ptr<UserProfileInventory> inventory,
                    std::shared_ptr<UserProfileData> data);
    void Clear() { _isInitialized = false; }
    bool IsInitialized() const { return _isInitialized; }

    const std::string& LootBoxId() const { return _lootBoxId; }
    int ToCollectCount() const { return _toCollectCount; }
    int ChestMaxCount() const { return _chestMaxCount; }
    TimeSpan WaitingTime() const { return _waitingTime; }
    DateTime NextChestAt() const { return _lastChestAt + _waitingTime; }
    TimeSpan TimeToNextChest() const;  // negative once it is due

    void Refresh();  // adds a chest that is due: one at most, and not to the record
    // The caller hears the answer before it is booked; with none, at once, when no chest is ready.
    void ClaimChest(std::function<void(const Answer&)> response = {});
    void ResetValues(int64_t lastOpenedAt, int toCollectCount);
    // Spare from here on: no caller in the game yet.
    DateTime LastChestAt() const { return _lastChestAt; }

private:
    std::shared_ptr<UserProfileInventory> _inventory;
    std::shared_ptr<UserProfileData> _data;
    std::string _lootBoxId;
    int _toCollectCount = 0, _chestMaxCount = 0;
    TimeSpan _waitingTime;
    DateTime _lastChestAt;
    bool _isInitialized = false;

    void TakeRecord(FreeChestData record);
    void OnChestClaimed(const Answer& response);

    BOOST_DESCRIBE_CLASS(FreeChestSystem, (ObservableScriptableObject), (ToCollectCount, ChestMaxCount), (),
                         ())
};
