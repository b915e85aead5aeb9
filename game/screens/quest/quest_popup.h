#pragma once
#include "profile/quest/daily_quest_observable.h"
#include "ui/framework/ui_popup.h"

class Text;

struct UIDailyQuestPopupDM : UIPopupDM {
    Ref<DailyQuestObservable> Quest;  // it lives on the main page, where it stays active

    BOOST_DESCRIBE_CLASS(UIDailyQuestPopupDM, (UIPopupDM), (), (), ())
};

// The day's tasks, and the prizes that they unlock one by one.
class UIDailyQuestPopup : public ViewOf<UIDailyQuestPopupDM, UIPopup> {
public:
    bool CanClaim() const;
    void Claim();

    void LateUpdate() override;

private:
    Ref<Object> _running, _waiting;  // one of the two is seen
    Ref<Object> _tasks, _prizes;     // get a copy of their template for each
    Ref<Object> _taskTemplate, _prizeTemplate;
    Ref<Object> _claimLabel, _claimSpinner;
    Ref<Text> _timeLeft;
    bool _isStale = false;

    DailyQuestObservable& Quest() const { return *DataModel()->Quest; }
    void OnPrepare() override;
    void OnUpdateView() override;
    void Follow(IObservableModel& model);
    void ShowTasks();
    void ShowPrizes();
    void ShowTimeLeft();
    void OnRewardClaimed(int coins, int bucks);

    BOOST_DESCRIBE_CLASS(UIDailyQuestPopup, (UIPopup), (CanClaim, Claim), (),
                         (_running, _waiting, _tasks, _prizes, _taskTemplate, _prizeTemplate, _claimLabel,
                          _claimSpinner, _timeLeft))
};

// The way to the quest on the main page. It calls for attention while a prize waits.
class DailyQuestButton : public Behaviour {
public:
    void Start() override;

private:
    Ref<DailyQuestObservable> _quest;
    Ref<Object> _badge;
    Ref<Text> _label, _progress;

    void Show();

    BOOST_DESCRIBE_CLASS(DailyQuestButton, (Behaviour), (), (), (_quest, _badge, _label, _progress))
};
