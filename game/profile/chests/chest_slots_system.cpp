/*
 * Keeps a view model for each chest record and changes the records by calls to the backend. A call
 * goes out through Send, which marks the slot as pending until the answer comes; a good answer
 * carries the new record, which UpdateChestSlotData writes over the old one before it refreshes
 * the view model. Records and view models share their positions, so neither list may be reordered
 * or resized alone. Opened chests, whether waited for or paid for, are booked in BookOpenedChest.
 */
#include "profile/chests/chest_slots_system.h"
#include "backend/requests/chest_requests.h"
#include "base/register.h"
#include "config/init_data.h"
#include "profile/screen_requests.h"
#include "profile/user_profile_data.h"
#include "profile/user_profile_inventory.h"
#include "protocol/config/limits.h"
#include "ui/framework/loading_throbber.h"
#include "ui/framework/notice.h"

namespace {
constexpr int anotherIsOpening = 1;  // a status
}

void ChestSlotsSystem::Initialize(Behaviour* manager, const InitData& initData,
                                  std::shared_ptr<UserProfileInventory> inventory,
                                  std::shared_ptr<UserProfileData> data) {
    Clear();
    _inventory = std::move(inventory);
    _data = std::move(data);
    _prices = UnlockPrices::Parse(initData.LootboxConfigs.HCUnlockPerMinutePrice).value_or(UnlockPrices());
    _slotCount = std::min(initData.LootboxConfigs.ChestSlotCount, mostChestSlots);
    _lootboxes = initData.Lootboxes.Lootboxes;

    // Slot count and lootboxes are set by now, because GetLootboxAtSlot needs both below. A player
    // without records gets empty ones with ids from 0; the view models then take their positions
    // from this list.
    std::vector<ChestSlotData>& records = _data->ChestSlotsData;
    if (records.empty())
        for (int id = 0; id < _slotCount; ++id) records.emplace_back().Id = id;
    _viewModels.clear();
    for (size_t i = 0; i < records.size(); ++i) {
        _viewModels.push_back(std::make_shared<class ChestSlotViewModel>(this, _data, i));
        _viewModels.back()->SetLootbox(GetLootboxAtSlot(records[i].Id));
    }
    _isInitialized = true;
    // Stops the routine of an earlier Initialize, so that two don't run side by side.
    _routine.Stop();
    _routine = manager->StartRoutine(EndWaits());
}

void ChestSlotsSystem::Clear() {
    _isInitialized = false;
    _pending.clear();
}

// Looks at the waiting slots once a frame. Refresh moves a finished one to ToOpen, so it is passed
// over in later frames and onChanged isn't raised every time.
Routine ChestSlotsSystem::EndWaits() {
    while (true) {
        co_await EndOfFrame{};
        for (const auto& slot : _viewModels)
            if (slot->State() == ::ChestSlotViewModel::SlotState::Waiting && slot->TimeLeft() <= TimeSpan())
                slot->Refresh();
    }
}

// The static empty list gives callers something to refer to before Initialize has set the data.
const std::vector<ChestSlotData>& ChestSlotsSystem::ChestSlotsData() const {
    static const std::vector<ChestSlotData> none;
    return _data ? _data->ChestSlotsData : none;
}

// The pointer leads into the profile's own list, so writing through it changes the record; it
// holds only until that list grows or is replaced.
ChestSlotData* ChestSlotsSystem::FindRecord(int id) const {
    if (!_data) return nullptr;
    auto at = std::ranges::find(_data->ChestSlotsData, id, &ChestSlotData::Id);
    return at == _data->ChestSlotsData.end() ? nullptr : &*at;
}

// Id and tier must both match, as one chest id may be listed with several tiers. With 4 slots, ids
// 0 to 3 are looked up and others give null. The result points into _lootboxes, which the next
// Initialize replaces.
const Lootbox* ChestSlotsSystem::GetLootboxAtSlot(int id) const {
    const ChestSlotData* record = id >= 0 && id < _slotCount ? FindRecord(id) : nullptr;
    if (!record) return nullptr;
    for (const Lootbox& lootbox : _lootboxes)
        if (lootbox.Id == record->ChestId && lootbox.Tier == record->ChestTier) return &lootbox;
    return nullptr;
}

// Counts only Waiting: a chest that is ready but not yet claimed doesn't block another.
bool ChestSlotsSystem::IsAnyOpening() const {
    return std::ranges::find(_viewModels, ChestSlotViewModel::SlotState::Waiting,
                             &ChestSlotViewModel::State) != _viewModels.end();
}

void ChestSlotsSystem::UpdateChestSlotData(const ChestSlotData& data) {
    ChestSlotData* record = FindRecord(data.Id);
    if (!record) return;
    *record = data;
    // The record's distance from the start of the list is its position, which is also that of its
    // view model.
    _viewModels.at(size_t(record - _data->ChestSlotsData.data()))->SetLootbox(GetLootboxAtSlot(data.Id));
}

// The slot is marked before the call and freed before the handler runs, so a handler may already
// send the next call for it. Callers check IsPending themselves.
template <class Request, class Handler>
void ChestSlotsSystem::Send(int id, Handler handler) {
    _pending.insert(id);
    auto request = std::make_shared<Request>();
    request->SlotId = id;
    request->Call(this, [this, id, handler](const auto& response) {
        _pending.erase(id);
        handler(response);
    });
}

void ChestSlotsSystem::ShowThrobberWhilePending(int id) {
    // The condition turns true as soon as the slot's answer is in.
    GlobalLoadingThrobber::Show(this, [this, id] { return !IsPending(id); });
}

void ChestSlotsSystem::StartOpeningChest(int id) {
    if (IsPending(id)) return;
    Send<PlayFabStartOpeningSlotChestRequest>(
        id, [this](const auto& response) { OnChestOpeningStarted(response); });
    ShowThrobberWhilePending(id);
}

void ChestSlotsSystem::OnChestOpeningStarted(const Answer<cloud::StartOpeningSlotChest>& response) {
    bool started = response && response->Status == 0;
    if (response && response->Status == anotherIsOpening) ShowNotice("FT_CHESTOPENPOPUP_BUTTONSTARTOPENING");
    // Raised for failures too, with false, and before the new record is written: listeners still
    // see the chest as locked.
    onChestOpeningStartedResponse(started);
    if (started && response->ChestSlotData) UpdateChestSlotData(*response->ChestSlotData);
}

void ChestSlotsSystem::ClaimChest(int id) {
    const ChestSlotData* record = FindRecord(id);
    if (!_isInitialized || IsPending(id) || !record || record->ChestId.empty()) return;
    // The opening screen is asked for before the answer is known; a refusal is told later through
    // onChestFailed.
    ScreenRequests::onOpenChest(record->ChestId);
    Send<PlayFabClaimSlotChestRequest>(id, [this](const auto& response) { OnChestClaimed(response); });
}

void ChestSlotsSystem::InstantOpenWithHC(
    int id, std::function<void(const Answer<cloud::OpenSlotChestWithHC>&)> response) {
    if (IsPending(id)) return;
    Send<PlayFabOpenSlotChestWithHCRequest>(id, [this, response](const auto& answer) {
        if (response) response(answer);
        OnChestOpenedWithHC(answer);
    });
}

// An empty bucksPaid means that the chest was waited for. With 12, listeners hear true and 12
// bucks are subtracted; with none, they hear false and 0 is subtracted.
template <class Response>
void ChestSlotsSystem::BookOpenedChest(const std::optional<Response>& response,
                                       std::optional<int> bucksPaid) {
    if (!response || response->Status != 0 || !response->Reward || !response->ChestSlotData)
        return ScreenRequests::onChestFailed();
    // Must come before UpdateChestSlotData, which overwrites the chest that listeners are told of.
    if (const ChestSlotData* record = FindRecord(response->ChestSlotData->Id))
        onSlotChestClaimed(*record, bucksPaid.has_value());
    _inventory->SubtractCurrency(CurrencyCode::Bucks, bucksPaid.value_or(0));
    UpdateChestSlotData(*response->ChestSlotData);
    AddChestReward(*response->Reward);
}

void ChestSlotsSystem::OnChestClaimed(const Answer<cloud::ClaimSlotChest>& response) {
    BookOpenedChest(response, std::nullopt);
}

void ChestSlotsSystem::OnChestOpenedWithHC(const Answer<cloud::OpenSlotChestWithHC>& response) {
    // The 0 is just a filler: without an answer, BookOpenedChest returns before using it.
    BookOpenedChest(response, response ? response->HardCurrency : 0);
}

void ChestSlotsSystem::AddChestReward(const ChestReward& reward) {
    _inventory->AddChestReward(reward);
    ScreenRequests::onChestReward(reward);
    ScreenRequests::onRefreshPageBar();
}

void ChestSlotsSystem::OnSkipChestTime(const Answer<cloud::SkipSlotChestTimeForAd>& response) {
    if (!response || response->Status != 0 || !response->ChestSlotData) return;
    onSlotChestSpeedUp(*response->ChestSlotData);
    UpdateChestSlotData(*response->ChestSlotData);
}

void ChestSlotsSystem::OnRandomChestGenerated(const Answer<cloud::GenerateRandomSlotChest>& response) {
    if (response && response->Status == 0 && response->ChestSlotData)
        UpdateChestSlotData(*response->ChestSlotData);
}

REGISTER(ChestSlotsSystem);
