#pragma once
#include <optional>
#include "base/date_time.h"
#include "profile/quest/daily_quest_rows.h"
#include "ui/binding/observable_behaviour.h"
#include "ui/binding/observable_collection.h"

class UserProfile;

// The daily quest as screens bind it. It shows the stored quest when it starts and after every answer, and
// asks for a new one when that has ended with nothing left to claim. Only the server counts progress.
class DailyQuestObservable : public ObservableBehaviour {
public:
    ObservableCollection<std::shared_ptr<DailySubquestObservable>> Subquests;
    ObservableCollection<std::shared_ptr<DailyQuestPrizeObservable>> Prizes;
    Event<int, int> onRewardClaimed;  // coins and bucks, which are booked already

    void Start() override;
    void Update() override;

    DateTime EndTime() const { return _endTime; }
    bool QuestEnded() const;
    bool WaitingForNewQuest() const { return !_quest || (QuestEnded() && !_isClaimAvailable); }
    bool IsClaimAvailable() const { return _isClaimAvailable; }
    int SoftCurrencyToWin() const { return _softCurrencyToWin; }  // of all prizes, claimed or not
    int HardCurrencyToWin() const { return _hardCurrencyToWin; }
    bool InRequest() const { return _inRequest; }  // a claim has no answer yet

    void OnCurrentUserInitialized(UserProfile*);
    void OnDailyQuestChanged(const std::optional<DailyQuest>& quest);
    void ClaimReward();  // the server checks that there is one

    static void GetNewDailyQuest();  // or the present one, as the server has it now
    // An answer's quest goes into the profile, whether or not its screen is still there.
    static void StoreQuest(const std::optional<DailyQuest>& quest);
    static void StopWaiting() { _waitingForQuest = false; }  // at a reload: the answer will never come

private:
    static inline bool _waitingForQuest = false;  // one request, until a running quest is shown
    static inline Event<const std::optional<DailyQuest>&> _onQuestStored;
    Ref<UserProfile> _userProfile;
    std::optional<DailyQuest> _quest;
    DateTime _endTime;
    bool _isClaimAvailable = false, _inRequest = false, _hasToldEnd = false;
    int _softCurrencyToWin = 0, _hardCurrencyToWin = 0;

    void OnProfileReady(UserProfile* profile);
    void LoadSubquests();
    void LoadPrizes();
    void NotifyEnd();

    BOOST_DESCRIBE_CLASS(DailyQuestObservable, (ObservableBehaviour),
                         (Subquests, Prizes, EndTime, QuestEnded, WaitingForNewQuest, IsClaimAvailable,
                          SoftCurrencyToWin, HardCurrencyToWin, InRequest, OnCurrentUserInitialized,
                          ClaimReward),
                         (), (_userProfile))
};
