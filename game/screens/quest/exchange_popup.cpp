#include "screens/quest/exchange_popup.h"
#include "base/register.h"
#include "screens/quest/quest_rows.h"

void UIExchangeTaskPopup::OnUpdateView() {
    _task->Show(DataModel()->Task, false);
    _shownProgress = DataModel()->Task->Subquest().Progress;
}

// Not when the task has got done while the player thinks, or the next quest has begun.
bool UIExchangeTaskPopup::IsWorthAsking() const {
    const DailySubquestObservable& task = *DataModel()->Task;
    return task.Subquest().Id == DataModel()->Id && task.Subquest().Progress > 0 && task.CanReroll();
}

void UIExchangeTaskPopup::LateUpdate() {
    if (IsOpen() && !IsWorthAsking()) Close();
}

void UIExchangeTaskPopup::Exchange() {
    if (!IsOpen() || !IsWorthAsking()) return;
    DataModel()->Task->Exchange(_shownProgress);
    Close();
}

REGISTER(UIExchangeTaskPopupDM);
REGISTER(UIExchangeTaskPopup);
