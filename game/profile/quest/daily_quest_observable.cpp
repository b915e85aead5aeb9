/*
 * Shows the daily quest to bound screens and fetches a new one when the old is finished. Answers
 * go through StoreQuest, which writes the profile and raises a static event; started instances
 * receive it in OnDailyQuestChanged and renew their end time, rows and totals. Update watches the
 * clock, since the end of a quest comes without an event. The waiting flag is static too, so that
 * instances do not each send their own request from Update.
 */
#include "profile/quest/daily_quest_observable.h"
#include "backend/requests/quest_requests.h"
#include "base/date_conversions.h"
#include "base/register.h"
#include "config/time_manager.h"
#include "engine/scenes/resources.h"
#include "profile/user_profile.h"
#include "profile/user_profile_data.h"
#include "profile/user_profile_inventory.h"

namespace {
// A new row is filled before the list shows it. Rows beyond the quest's stay as they are.
template <class Row, class Refresh>
void RefreshRow(ObservableCollection<std::shared_ptr<Row>>& rows, int position, Refresh refresh) {
    // Callers count up from 0, so a missing row is the next one, and Add puts it at the right
    // position.
    if (position < rows.Count()) return refresh(*rows[position]);
    auto row = std::make_shared<Row>();
    refresh(*row);
    rows.Add(row);
}

void Pay(UserProfileInventory& inventory, const char* currency, int amount) {
    if (amount <= 0) return;
    LogInfo("[ClaimDailyQuestReward] Adding ", currency, ": ", amount);
    inventory.AddCurrency(currency, amount);
}
}  // namespace

void DailyQuestObservable::Start() {
    if (!_userProfile) _userProfile = Resources::FindAsset<UserProfile>("UserProfile");
    _onQuestStored.Add(this, &DailyQuestObservable::OnDailyQuestChanged);
    _userProfile->onUserInitialized.Add(this, &DailyQuestObservable::OnProfileReady);
}

void DailyQuestObservable::OnProfileReady(UserProfile* profile) {
    OnCurrentUserInitialized(profile);
    if (!WaitingForNewQuest()) GetNewDailyQuest();  // for what duels have added; else Update asks
}

void DailyQuestObservable::OnCurrentUserInitialized(UserProfile*) {
    OnDailyQuestChanged(_userProfile->Data->DailyQuest);
}

void DailyQuestObservable::Update() {
    // _hasToldEnd keeps the value last sent, so bindings hear of the end once and not on each
    // frame.
    if (_quest && QuestEnded() != _hasToldEnd) NotifyEnd();
    if (!UserProfile::IsLoggedIn || _waitingForQuest || !WaitingForNewQuest()) return;
    // Set before the request, so that the following frames do not ask again.
    _waitingForQuest = true;
    NotifyEnd();
    GetNewDailyQuest();
}

bool DailyQuestObservable::QuestEnded() const { return _endTime < TimeManager::UtcNow(); }

void DailyQuestObservable::OnDailyQuestChanged(const std::optional<DailyQuest>& quest) {
    _quest = quest;
    // Without a quest, rows and end time stay as they were, and WaitingForNewQuest turns true.
    if (!quest) return;
    // Length counts hours: 24 ends the quest one day after its start.
    _endTime = DataConverters::FromUnixTime(quest->StartedAtEpoch).AddHours(quest->Length);
    NotifyProperty("EndTime", _endTime);
    // An ended quest does not lift the flag, or Update could ask again at once.
    if (!QuestEnded()) _waitingForQuest = false;
    LoadSubquests();
    LoadPrizes();
    // Comes after LoadPrizes, because WaitingForNewQuest depends on the claim state that is worked
    // out there.
    NotifyEnd();
}

void DailyQuestObservable::LoadSubquests() {
    int position = 0;
    for (const DailySubquest& subquest : _quest->Subquests)
        RefreshRow(Subquests, position++,
                   [&](auto& row) { row.RefreshQuest(subquest, !_quest->RerollUsed); });
}

void DailyQuestObservable::LoadPrizes() {
    auto total = [&](const char* currency) {
        int sum = 0;
        // Collected prizes count too, so the totals do not shrink as the player claims.
        for (const DailyQuestPrize& prize : _quest->Prizes)
            if (prize.Currency == currency) sum = AddClamped(sum, prize.Amount);
        return sum;
    };
    NotifyProperty("SoftCurrencyToWin", _softCurrencyToWin = total(CurrencyCode::Coins));
    NotifyProperty("HardCurrencyToWin", _hardCurrencyToWin = total(CurrencyCode::Bucks));

    // Prizes open by the number of finished subquests, not by which ones. With 2 of 3 done and
    // only the first prize collected, the second can be claimed, the third cannot, and 1 < 2 makes
    // a claim available.
    auto done = std::ranges::count_if(_quest->Subquests, &DailySubquest::IsDone);
    auto collected = std::ranges::count_if(_quest->Prizes, &DailyQuestPrize::Collected);
    for (int i = 0; i < int(_quest->Prizes.size()); ++i) {
        const DailyQuestPrize& prize = _quest->Prizes[size_t(i)];
        RefreshRow(Prizes, i,
                   [&](auto& row) { row.RefreshPrize(prize, i == 0, i < done && !prize.Collected); });
    }
    NotifyProperty("IsClaimAvailable", _isClaimAvailable = collected < done);
}

void DailyQuestObservable::NotifyEnd() {
    NotifyProperty("QuestEnded", _hasToldEnd = QuestEnded());
    NotifyProperty("WaitingForNewQuest", WaitingForNewQuest());
}

void DailyQuestObservable::StoreQuest(const std::optional<DailyQuest>& quest) {
    // The profile is written before the event, so that a listener who reads it finds the new
    // quest.
    if (UserProfile* profile = UserProfile::Current()) profile->Data->DailyQuest = quest;
    _onQuestStored(quest);
}

void DailyQuestObservable::GetNewDailyQuest() {
    std::make_shared<PlayFabGetNewDailyQuestRequest>()->Call([](const auto& response) {
        // A failed answer stores nothing, and the quest on show stays.
        if (response && response->Status == 0) StoreQuest(response->Quest);
    });
}

void DailyQuestObservable::ClaimReward() {
    // The flag is still true while a claim is open, so a second call ends here and sends nothing.
    if (!Set(_inRequest, true, "InRequest")) return;
    std::make_shared<PlayFabClaimDailyQuestRewardRequest>()->Call(
        [quest = Ref(this), inventory = _userProfile->Inventory](const auto& response) {
            // Reset before the status is tested, so that a failed claim can be tried again.
            if (quest) quest->Set(quest->_inRequest, false, "InRequest");
            if (!response || response->Status != 0) return;
            _waitingForQuest = false;  // that may have been the last prize of an ended quest
            StoreQuest(response->Quest);
            Pay(*inventory, CurrencyCode::Coins, response->SCReward);
            Pay(*inventory, CurrencyCode::Bucks, response->HCReward);
            if (quest) quest->onRewardClaimed(response->SCReward, response->HCReward);
        });
}

REGISTER(DailyQuestObservable);
