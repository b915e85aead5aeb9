#pragma once
#include <memory>
#include <optional>
#include "base/date_time.h"
#include "base/event.h"
#include "profile/shop/reward_lines.h"
#include "protocol/config/item_records.h"
#include "protocol/player/chests.h"

class ChestSlotsSystem;
class UserProfileData;

// One chest slot as screens see it: what its record and the clock say.
class ChestSlotViewModel : public Referable {
public:
    enum class SlotState { Empty, Locked, Waiting, ToOpen };
    BOOST_DESCRIBE_NESTED_ENUM(SlotState, Empty, Locked, Waiting, ToOpen)

    Event<> onChanged;  // after every Refresh
    bool IsSomethingOpening = false;

    ChestSlotViewModel(ChestSlotsSystem* system, std::shared_ptr<UserProfileData> data, size_t position);

    SlotState State() const { return _state; }
    int SlotId() const { return Record().Id; }
    const std::string& Name() const { return Record().ChestId; }  // empty in an empty slot
    std::string ArenaTier() const;                                // "Arena 2"
    DateTime StartedOpeningAt() const { return _startedOpeningAt; }
    TimeSpan TimeLeft() const;  // once it is opening; negative when the time is over
    // An emptied slot keeps these of its last chest.
    TimeSpan OpeningTime() const { return _openingTime; }
    const Sprite* Icon() const { return _icon; }
    std::vector<SingleRewardDescription> Rewards() const {
        return LootboxExtension::GetSingleRewards(_lootbox);
    }

    void SetLootbox(const Lootbox* lootbox);
    void Refresh();

    void DefaultClick();
    void OpenChestInfoPopup();
    void StartOpening();
    void Claim();
    void InstantOpenWithHC();
    void SpeedUpByAd() {}  // no advert shortens the wait

private:
    Ref<ChestSlotsSystem> _system;
    std::shared_ptr<UserProfileData> _data;
    size_t _position;  // of its record among the data's
    SlotState _state = SlotState::Empty;
    TimeSpan _openingTime;
    DateTime _startedOpeningAt;
    const Sprite* _icon = nullptr;
    Lootbox _lootbox;

    const ChestSlotData& Record() const;
};
