#pragma once
#include "protocol/player/quests.h"
#include "ui/binding/observable_object.h"

struct Sprite;

// One task of the daily quest, as its row shows it.
class DailySubquestObservable : public ObservableObject {
public:
    void RefreshQuest(const DailySubquest& subquest, bool canReroll);

    const DailySubquest& Subquest() const { return _subquest; }
    std::string Name() const;      // a text's key
    std::string Progress() const;  // "[ 1 / 3 ]"
    const Sprite* Icon() const { return _icon; }
    bool IsDone() const { return _subquest.IsDone(); }
    bool CanReroll() const { return _canReroll && !IsDone(); }
    bool TimeEnded() const { return _timeEnded && !IsDone(); }
    void SetTimeEnded(bool ended);
    bool InRequest() const { return _inRequest; }  // its exchange has no answer yet

    void DoReroll() { Exchange(_subquest.Progress); }
    void Exchange(int progress);  // for another task. The server refuses to take more progress than that
    // Spare from here on: no caller in the game yet.
    // No advert pays for an exchange.
    void RerollSubquest() {}
    void PlayAnAd() {}

private:
    DailySubquest _subquest;
    const Sprite* _icon = nullptr;
    bool _canReroll = false, _timeEnded = false, _inRequest = false;

    BOOST_DESCRIBE_CLASS(DailySubquestObservable, (ObservableObject),
                         (Name, Progress, Icon, IsDone, CanReroll, TimeEnded, SetTimeEnded, InRequest,
                          DoReroll, RerollSubquest, PlayAnAd),
                         (), ())
};

// One prize of the daily quest.
class DailyQuestPrizeObservable : public ObservableObject {
public:
    static constexpr const char* SMALL_SC = "SCPack_1";
    static constexpr const char* BIG_SC = "SCPack_3";
    static constexpr const char* SMALL_HC = "HCPack_1";

    void RefreshPrize(const DailyQuestPrize& prize, bool isSmall, bool toClaim);

    const Sprite* Icon() const { return _icon; }
    int Amount() const { return _prize.Amount; }
    bool IsSC() const;
    bool IsClaimed() const { return _prize.Collected; }
    bool NotAvailable() const { return _notAvailable; }  // not earned yet

private:
    DailyQuestPrize _prize;
    const Sprite* _icon = nullptr;
    bool _notAvailable = false;

    BOOST_DESCRIBE_CLASS(DailyQuestPrizeObservable, (ObservableObject),
                         (Icon, Amount, IsSC, IsClaimed, NotAvailable), (), ())
};
