#pragma once
#include "profile/quest/daily_quest_rows.h"
#include "ui/framework/ui_popup.h"

class QuestTaskRow;

struct UIExchangeTaskPopupDM : UIPopupDM {
    std::shared_ptr<DailySubquestObservable> Task;
    std::string Id;  // of the task that the player has tapped: the next quest puts another into its place

    BOOST_DESCRIBE_CLASS(UIExchangeTaskPopupDM, (UIPopupDM), (), (), ())
};

// Asks before a task is exchanged that is begun: its progress would be lost.
class UIExchangeTaskPopup : public ViewOf<UIExchangeTaskPopupDM, UIPopup> {
public:
    void Exchange();

    void LateUpdate() override;

private:
    Ref<QuestTaskRow> _task;
    int _shownProgress = 0;  // a duel may add to it while he thinks

    bool IsOpen() const { return DataModel() && UIPopupGroup::CurrentPopupDM().get() == DataModel(); }
    bool IsWorthAsking() const;
    void OnUpdateView() override;

    BOOST_DESCRIBE_CLASS(UIExchangeTaskPopup, (UIPopup), (Exchange), (), (_task))
};
