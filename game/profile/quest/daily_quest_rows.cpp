/*
 * Turns a task and a prize of the daily quest into rows that the screen can bind to. A refresh
 * copies the record from the server, then notifies the properties worked out from it. An exchange
 * sends the task's id and progress, and its answer goes to DailyQuestObservable as a whole quest,
 * not straight into this row.
 */
#include "profile/quest/daily_quest_rows.h"
#include "backend/requests/quest_requests.h"
#include "base/register.h"
#include "config/sprites_manager.h"
#include "profile/quest/daily_quest_observable.h"
#include "protocol/player/currency.h"
#include "ui/framework/notice.h"

void DailySubquestObservable::RefreshQuest(const DailySubquest& subquest, bool canReroll) {
    // Exchange won't start while this flag is up, so fresh data also frees a row whose request is
    // still open.
    Set(_inRequest, false, "InRequest");
    _subquest = subquest;
    _canReroll = canReroll;
    _icon = SpritesManager::GetSprite(subquest.Id);
    NotifyProperty("CanReroll", CanReroll());
    NotifyProperty("Progress", Progress());
    NotifyProperty("Name", Name());
    NotifyProperty("Icon", _icon);
    NotifyProperty("IsDone", IsDone());
}

std::string DailySubquestObservable::Name() const { return Concat("Quest.", _subquest.Id, ".Name"); }

std::string DailySubquestObservable::Progress() const {
    return Concat("[ ", _subquest.Progress, " / ", _subquest.Target, " ]");
}

void DailySubquestObservable::SetTimeEnded(bool ended) {
    // Kept as given. TimeEnded() also asks that the task isn't done, so a finished one reports
    // false even here.
    _timeEnded = ended;
    NotifyProperty("TimeEnded", TimeEnded());
}

void DailySubquestObservable::Exchange(int progress) {
    // Set gives false when the flag was up already, so a second press before the answer sends
    // nothing.
    if (!Set(_inRequest, true, "InRequest")) return;
    auto request = std::make_shared<PlayFabRerollDailySubquestRequest>();
    request->Id = _subquest.Id;
    request->Progress = progress;
    // The row may be gone when the answer comes, so it is held by a Ref. The quest is stored or
    // fetched again even without it.
    request->Call([row = Ref(this)](const auto& response) {
        if (row) row->Set(row->_inRequest, false, "InRequest");
        if (!response) return;
        if (response->Status == 0) return DailyQuestObservable::StoreQuest(response->Quest);
        DailyQuestObservable::GetNewDailyQuest();  // it has got further than was shown
        if (row) ShowNotice("FT_SOMETHINGWENTWRONG");
    });
}

void DailyQuestPrizeObservable::RefreshPrize(const DailyQuestPrize& prize, bool isSmall, bool toClaim) {
    _prize = prize;
    // A collected prize stays available whatever toClaim says; false for both gives true here.
    _notAvailable = !toClaim && !prize.Collected;
    // IsSC() reads _prize, so the copy above must come first. isSmall matters for coins alone, as
    // bucks have a single pack.
    _icon = SpritesManager::GetSprite(SpriteType::CurrencyPack, !IsSC()   ? SMALL_HC
                                                                : isSmall ? SMALL_SC
                                                                          : BIG_SC);
    NotifyProperty("IsClaimed", IsClaimed());
    NotifyProperty("Amount", Amount());
    NotifyProperty("IsSC", IsSC());
    NotifyProperty("NotAvailable", _notAvailable);
    NotifyProperty("Icon", _icon);
}

bool DailyQuestPrizeObservable::IsSC() const { return _prize.Currency == CurrencyCode::Coins; }

REGISTER(DailySubquestObservable);
REGISTER(DailyQuestPrizeObservable);
