#pragma once
#include <memory>
#include "base/date_time.h"
#include "protocol/player/chests.h"
#include "ui/binding/observable_asset.h"

class InitData;
class UserProfileData;
class UserProfileInventory;

// The chest that fills with the bricks destroyed in duels, and rests for a day once it is claimed.
class BrickChestSystem : public ObservableScriptableObject {
public:
    Event<const ChestReward&> onChestClaimed;  // and booked
    Event<> onClaimFailed;                     // refused, or no answer
    Event<int> onProgressChanged;

    void Initialize(const InitData& initData, std::shared_ptr<UserProfileInventory> inventory,
                    std::shared_ptr<UserProfileData> data);
    void Clear() { _isInitialized = false; }
    bool IsInitialized() const { return _isInitialized; }

    int Progress() const { return _progress; }
    int Target() const { return _target; }
    TimeSpan WaitingTime() const { return TimeSpan::Hours(24); }
    DateTime NextChestAt() const { return _nextChestAt; }
    TimeSpan TimeToNextChest() const;

    void UpdateProgress(int bricks);
    void ClaimChest();  // the server checks that it is full
    // Spare from here on: no caller in the game yet.
    const std::string& LootBoxId() const { return _lootBoxId; }

private:
    std::shared_ptr<UserProfileInventory> _inventory;
    std::shared_ptr<UserProfileData> _data;
    std::string _lootBoxId;
    int _progress = 0, _target = 0;
    DateTime _nextChestAt;
    bool _isInitialized = false;

    void TakeRecord(BrickChestData record);

    BOOST_DESCRIBE_CLASS(BrickChestSystem, (ObservableScriptableObject), (Progress, Target), (), ())
};
