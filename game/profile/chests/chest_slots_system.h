#pragma once
#include <functional>
#include <set>
#include "engine/objects/routine.h"
#include "engine/scenes/asset.h"
#include "profile/chests/chest_slot_view_model.h"
#include "protocol/functions/chests.h"
#include "protocol/functions/unserved.h"

class InitData;
class UserProfileInventory;

enum class ChestRewardType { SoftCurrency, HardCurrency, PowerUp, Ball, Avatar };
BOOST_DESCRIBE_ENUM(ChestRewardType, SoftCurrency, HardCurrency, PowerUp, Ball, Avatar)

// The slots in which won chests wait. The server owns them: every change is a call that answers the new
// record. While a slot's call is pending, another one for that slot does nothing.
class ChestSlotsSystem : public Asset {
public:
    template <class Function>
    using Answer = std::optional<typename Function::Response>;

    // The record still holds the chest. True when it was opened at once, for bucks.
    static inline Event<const ChestSlotData&, bool> onSlotChestClaimed;
    static inline Event<const ChestSlotData&> onSlotChestSpeedUp;
    static inline Event<bool> onChestOpeningStartedResponse;

    // The manager runs the routine that ends the slots' waits.
    void Initialize(Behaviour* manager, const InitData& initData,
                    std::shared_ptr<UserProfileInventory> inventory, std::shared_ptr<UserProfileData> data);
    void Clear();
    bool IsInitialized() const { return _isInitialized; }

    int SlotCount() const { return _slotCount; }
    const std::vector<ChestSlotData>& ChestSlotsData() const;
    const std::vector<std::shared_ptr<class ChestSlotViewModel>>& ChestSlotViewModel() const {
        return _viewModels;
    }
    const Lootbox* GetLootboxAtSlot(int id) const;
    bool IsAnyOpening() const;  // then no other one can be started
    static int SecondsToHardCurrency(int seconds) { return _prices.SecondsToHardCurrency(seconds); }

    void StartOpeningChest(int id);
    void ClaimChest(int id);
    // The caller hears the answer before it is booked.
    void InstantOpenWithHC(int id,
                           std::function<void(const Answer<cloud::OpenSlotChestWithHC>&)> response = {});
    void SpeedUpByAd(int) {}  // no advert shortens the wait
    bool IsPending(int id) const { return _pending.contains(id); }
    void ShowThrobberWhilePending(int id);

    void UpdateChestSlotData(const ChestSlotData& data);
    void AddChestReward(const ChestReward& reward);
    void OnChestOpeningStarted(const Answer<cloud::StartOpeningSlotChest>& response);
    void OnChestClaimed(const Answer<cloud::ClaimSlotChest>& response);
    void OnChestOpenedWithHC(const Answer<cloud::OpenSlotChestWithHC>& response);
    // Spare from here on: no caller in the game yet.
    void OnSkipChestTime(const Answer<cloud::SkipSlotChestTimeForAd>& response);
    void OnRandomChestGenerated(const Answer<cloud::GenerateRandomSlotChest>& response);

private:
    static inline UnlockPrices _prices;
    std::shared_ptr<UserProfileInventory> _inventory;
    std::shared_ptr<UserProfileData> _data;
    std::vector<std::shared_ptr<class ChestSlotViewModel>> _viewModels;
    std::vector<Lootbox> _lootboxes;
    std::set<int> _pending;  // slots whose call has no answer yet
    RoutineHandle _routine;
    int _slotCount = 0;
    bool _isInitialized = false;

    ChestSlotData* FindRecord(int id) const;
    template <class Request, class Handler>
    void Send(int id, Handler handler);
    template <class Response>
    void BookOpenedChest(const std::optional<Response>& response, std::optional<int> bucksPaid);
    Routine EndWaits();

    BOOST_DESCRIBE_CLASS(ChestSlotsSystem, (Asset), (), (), ())
};
