#pragma once
#include <memory>
#include "base/event.h"
#include "config/time_manager.h"
#include "engine/scenes/asset.h"

class InitData;
class UserProfileData;
class UserProfileInventory;
struct ChestReward;

// A bonus for coming back each day. It has no rules: nothing sets it up, and a claim does nothing.
class DailyBonusSystem : public Asset {
public:
    Event<const ChestReward&> onDailyBonusClaimed;
    int Target = 0;
    TimeSpan WaitingTime;
    DateTime NextAt;

    void Initialize(const InitData&, std::shared_ptr<UserProfileInventory> inventory,
                    std::shared_ptr<UserProfileData>) {
        _inventory = std::move(inventory);
        _isInitialized = true;
    }
    void Clear() { _isInitialized = false; }
    bool IsInitialized() const { return _isInitialized; }

    TimeSpan TimeToNextChest() const { return NextAt - TimeManager::UtcNow(); }
    void ClaimDailyBonus() {}
    void OnDailyBonusClaimed() {}

private:
    std::shared_ptr<UserProfileInventory> _inventory;
    bool _isInitialized = false;
};
