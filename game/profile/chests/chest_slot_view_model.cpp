/*
 * Turns one chest record and the clock into a slot state, and sends the player's clicks on to
 * ChestSlotsSystem. The record is looked up by position at each use, while icon, opening time and
 * lootbox are copies made by SetLootbox. State is worked out only in Refresh, so it stays as it
 * was until somebody calls that.
 */
#include "profile/chests/chest_slot_view_model.h"
#include "base/date_conversions.h"
#include "config/sprites_manager.h"
#include "config/time_manager.h"
#include "profile/chests/chest_slots_system.h"
#include "profile/screen_requests.h"
#include "profile/user_profile_data.h"
#include "ui/framework/notice.h"

ChestSlotViewModel::ChestSlotViewModel(ChestSlotsSystem* system, std::shared_ptr<UserProfileData> data,
                                       size_t position)
    : _system(system), _data(std::move(data)), _position(position) {}

const ChestSlotData& ChestSlotViewModel::Record() const { return _data->ChestSlotsData.at(_position); }

std::string ChestSlotViewModel::ArenaTier() const { return Concat("Arena ", Record().ChestTier); }

// A chest of 3600 seconds, started 600 seconds ago, has 3000 left.
TimeSpan ChestSlotViewModel::TimeLeft() const {
    return _openingTime - (TimeManager::UtcNow() - _startedOpeningAt);
}

// The record must hold the new chest already, since Name picks the sprite. Without a lootbox only
// the state is worked out anew.
void ChestSlotViewModel::SetLootbox(const Lootbox* lootbox) {
    if (lootbox) {
        _openingTime = TimeSpan::Seconds(lootbox->OpeningTimeInSeconds);
        _icon = SpritesManager::GetSprite(SpriteType::Chest, Name());
        _lootbox = *lootbox;
    }
    Refresh();
}

void ChestSlotViewModel::Refresh() {
    if (Name().empty()) {
        _state = SlotState::Empty;
    } else if (Record().StartedOpeningAt == 0) {
        _state = SlotState::Locked;
    } else {
        // Set before TimeLeft is asked, which counts from it.
        _startedOpeningAt = DataConverters::FromUnixTime(Record().StartedOpeningAt);
        _state = TimeLeft() > TimeSpan() ? SlotState::Waiting : SlotState::ToOpen;
    }
    onChanged();
}

void ChestSlotViewModel::DefaultClick() {
    if (_state == SlotState::Empty)
        ShowNotice("FT_EMPTYCHESTSLOT_TAPONTHIS");
    else if (_state == SlotState::ToOpen)
        Claim();
    else
        OpenChestInfoPopup();
}

void ChestSlotViewModel::OpenChestInfoPopup() { ScreenRequests::onOpenChestInfo(this); }
void ChestSlotViewModel::StartOpening() { _system->StartOpeningChest(SlotId()); }
void ChestSlotViewModel::Claim() { _system->ClaimChest(SlotId()); }

// The pending check comes first because the system drops a second call silently.
void ChestSlotViewModel::InstantOpenWithHC() {
    if (_state == SlotState::Empty || _system->IsPending(SlotId())) return;
    _system->InstantOpenWithHC(SlotId(),
                               [chestId = Name()](const auto&) { ScreenRequests::onOpenChest(chestId); });
    _system->ShowThrobberWhilePending(SlotId());
}
