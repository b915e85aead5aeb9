/*
 * Puts one task or one prize of the daily quest on its card. Each Show sets all parts of the card
 * anew, so nothing remains of what a reused row showed before. A task row also keeps its task,
 * because the tap on the exchange button comes later and acts on it.
 */
#include "screens/quest/quest_rows.h"
#include <algorithm>
#include "base/format.h"
#include "base/register.h"
#include "engine/objects/object.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "screens/quest/exchange_popup.h"
#include "ui/elements/interactable_element.h"
#include "ui/kit/goods.h"
#include "ui/localization/localization_service.h"
#include "ui/localization/sprite_strings.h"

namespace {
constexpr Color claimedCard{0.42f, 0.47f, 0.72f, 1}, claimedIcon{1, 1, 1, 0.4f};
}

void QuestTaskRow::Awake() {
    _exchange->Get<InteractableElement>()->pointerClick.Add(this,
                                                            [this](PointerEventData*, bool) { Exchange(); });
}

void QuestTaskRow::Exchange() {
    // Without progress nothing can be lost, so the exchange starts at once. Otherwise a popup asks
    // first; it gets the id as well, to notice when another task has taken this one's place.
    if (_task->Subquest().Progress == 0) return _task->DoReroll();
    auto question = std::make_shared<UIExchangeTaskPopupDM>();
    question->Task = _task;
    question->Id = _task->Subquest().Id;
    UIPopupGroup::Open(question);
}

void QuestTaskRow::Show(std::shared_ptr<DailySubquestObservable> task, bool mayExchange) {
    _task = std::move(task);
    const DailySubquest& record = _task->Subquest();
    _icon->sprite = _task->Icon();
    _icon->object->SetActive(_task->Icon());
    _name->SetText(LocalizationService::Instance()->Get(_task->Name()));
    _progress->SetText(Format("{0:n0}/{1:n0}", record.Progress, record.Target));
    // The lower bound of 1 prevents a division by zero. 3 of 4 fills 0.75, and 5 of 4 stays at 1.
    _fill->fillAmount = std::clamp(float(record.Progress) / float(std::max(record.Target, 1)), 0.f, 1.f);
    _exchange->SetActive(mayExchange && _task->CanReroll());
    _spinner->SetActive(_task->InRequest());
    _done->SetActive(_task->IsDone());
}

void QuestPrizeCard::Show(const DailyQuestPrizeObservable& prize, int tasksNeeded) {
    // Ready means unlocked and not yet claimed. Such a card is gold and a locked one blue, but the
    // claimed state is looked at first.
    bool isReady = !prize.IsClaimed() && !prize.NotAvailable();
    _card->SetColor(prize.IsClaimed() ? claimedCard : isReady ? ItemCard::gold : ItemCard::blue);
    _icon->sprite = prize.Icon();
    _icon->SetColor(prize.IsClaimed() ? claimedIcon : Color{1, 1, 1, 1});
    _amount->SetText(Format("{0} {1:n0}",
                            prize.IsSC() ? TMPSpriteStrings::SoftCurrency : TMPSpriteStrings::HardCurrency,
                            prize.Amount()));
    _tasksNeeded->SetText(std::to_string(tasksNeeded));
    _locked->SetActive(prize.NotAvailable());
    _ready->SetActive(isReady);
    _claimed->SetActive(prize.IsClaimed());
}

REGISTER(QuestTaskRow);
REGISTER(QuestPrizeCard);
