/*
 * Draws the daily quest with its tasks, prizes and remaining time, and the button that opens it.
 * In the popup a change in the quest or in a task only sets a mark; LateUpdate then redraws
 * everything once, or just the countdown when nothing has changed. The button draws itself at each
 * update of the quest instead. Both read the same quest object, which the button hands over in the
 * popup's data model.
 */
#include "screens/quest/quest_popup.h"
#include <algorithm>
#include "base/format.h"
#include "base/register.h"
#include "config/time_manager.h"
#include "engine/ui/text.h"
#include "screens/menu/outgame_hud.h"
#include "screens/quest/quest_rows.h"
#include "ui/elements/interactable_element.h"
#include "ui/localization/gui_text.h"
#include "ui/localization/time_formatter.h"

namespace {
// The row at that place; a new one when the list ends before it.
template <class Row>
Row* RowAt(Object* list, int place, Object* rowTemplate) {
    // Rows are used again by their place and copied only when missing. With two children, place 1
    // gives the second and place 2 makes a third, so callers go through the places upwards from 0.
    const auto& rows = list->Children();
    return (size_t(place) < rows.size() ? rows[size_t(place)] : rowTemplate->Copy(list))->Get<Row>();
}
}  // namespace

void UIDailyQuestPopup::OnPrepare() {
    Follow(Quest());
    // Preparing may happen again for the same popup. Without the removal a second subscription
    // would let one claim's coins fly twice.
    Quest().onRewardClaimed.RemoveAll(this);
    Quest().onRewardClaimed.Add(this, &UIDailyQuestPopup::OnRewardClaimed);
}

// An answer changes many members one after the other. They are drawn together, at the frame's end.
void UIDailyQuestPopup::Follow(IObservableModel& model) {
    // ShowTasks comes here at each redraw, so the earlier subscription must go first or they would
    // pile up.
    model.onBindingUpdate.RemoveAll(this);
    model.onBindingUpdate.Add(this, [this](const ObservableMessage&) { _isStale = true; });
}

void UIDailyQuestPopup::LateUpdate() {
    if (!DataModel() || !DataModel()->Quest) return;
    _isStale ? UpdateView() : ShowTimeLeft();
}

void UIDailyQuestPopup::OnUpdateView() {
    // Cleared before the drawing, so that a change reported during it still leads to another one.
    _isStale = false;
    _running->SetActive(!Quest().WaitingForNewQuest());
    _waiting->SetActive(Quest().WaitingForNewQuest());
    ShowTasks();
    ShowPrizes();
    ShowTimeLeft();
    _claimLabel->SetActive(!Quest().InRequest());
    _claimSpinner->SetActive(Quest().InRequest());
}

void UIDailyQuestPopup::ShowTasks() {
    const auto& tasks = Quest().Subquests.ToArray();
    // A quest has one exchange, and none after its end.
    bool mayExchange =
        !Quest().QuestEnded() && std::ranges::none_of(tasks, &DailySubquestObservable::InRequest);
    int place = 0;
    for (const auto& task : tasks) {
        Follow(*task);
        RowAt<QuestTaskRow>(_tasks, place++, _taskTemplate)->Show(task, mayExchange);
    }
}

void UIDailyQuestPopup::ShowPrizes() {
    // The place also tells the price: the first prize needs 1 finished task, the third needs 3.
    for (int place = 0; place < Quest().Prizes.Count(); ++place)
        RowAt<QuestPrizeCard>(_prizes, place, _prizeTemplate)->Show(*Quest().Prizes[place], place + 1);
}

void UIDailyQuestPopup::ShowTimeLeft() {
    const bool isDone = std::ranges::all_of(Quest().Subquests.ToArray(), &DailySubquestObservable::IsDone);
    // Rounded up, so 0.2 seconds still count as 1 and the text for the end appears only when no
    // time is left.
    auto seconds = float(std::ceil((Quest().EndTime() - TimeManager::UtcNow()).TotalSeconds()));
    _timeLeft->SetText(seconds > 0 ? Format(GuiText(isDone ? "QUEST_NEXT_IN" : "QUEST_TIME_LEFT"),
                                            TimeFormatter::GetPrettyTimeFormat(seconds, 2))
                                   : GuiText("QUEST_ENDED"));
}

bool UIDailyQuestPopup::CanClaim() const { return Quest().IsClaimAvailable(); }

void UIDailyQuestPopup::Claim() {
    if (CanClaim()) Quest().ClaimReward();
}

// Also when the popup was closed meanwhile.
void UIDailyQuestPopup::OnRewardClaimed(int coins, int bucks) {
    UIOutgameHUD::FlyReward(_prizes, coins, bucks);
}

// ---- The button

void DailyQuestButton::Start() {
    _quest->onBindingUpdate.Add(this, [this](const ObservableMessage&) { Show(); });
    Get<InteractableElement>()->pointerClick.Add(this, [this](PointerEventData*, bool) {
        auto popup = std::make_shared<UIDailyQuestPopupDM>();
        popup->Quest = _quest;
        UIPopupGroup::Open(popup);
    });
    Show();
}

void DailyQuestButton::Show() {
    const auto& tasks = _quest->Subquests.ToArray();
    auto done = std::ranges::count_if(tasks, &DailySubquestObservable::IsDone);
    // Duels count for nothing from a quest's end until its prizes are claimed.
    const bool mustClaim = _quest->QuestEnded() && _quest->IsClaimAvailable();
    // While the quest still runs, a prize that can be claimed lights only the badge; the label
    // changes after the end.
    _label->SetText(GuiText(mustClaim ? "CLAIM" : "MENU_QUEST"));
    _progress->SetText(_quest->WaitingForNewQuest() ? "…" : Concat(done, "/", tasks.size()));
    _badge->SetActive(_quest->IsClaimAvailable());
}

REGISTER(UIDailyQuestPopupDM);
REGISTER(UIDailyQuestPopup);
REGISTER(DailyQuestButton);
