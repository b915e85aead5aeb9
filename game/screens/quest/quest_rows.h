#pragma once
#include <memory>
#include "engine/objects/behaviour.h"

class DailyQuestPrizeObservable;
class DailySubquestObservable;
class Image;
class Text;

// A task of the daily quest: how far it is, and the button that exchanges it for another.
class QuestTaskRow : public Behaviour {
public:
    void Show(std::shared_ptr<DailySubquestObservable> task, bool mayExchange);

    void Awake() override;

private:
    Ref<Image> _icon, _fill;
    Ref<Text> _name, _progress;
    Ref<Object> _exchange, _spinner, _done;
    std::shared_ptr<DailySubquestObservable> _task;

    void Exchange();

    BOOST_DESCRIBE_CLASS(QuestTaskRow, (Behaviour), (), (),
                         (_icon, _fill, _name, _progress, _exchange, _spinner, _done))
};

// A prize of the daily quest: locked, ready or claimed.
class QuestPrizeCard : public Behaviour {
public:
    void Show(const DailyQuestPrizeObservable& prize, int tasksNeeded);

private:
    Ref<Image> _card, _icon;
    Ref<Text> _amount, _tasksNeeded;
    Ref<Object> _locked, _ready, _claimed;

    BOOST_DESCRIBE_CLASS(QuestPrizeCard, (Behaviour), (), (),
                         (_card, _icon, _amount, _tasksNeeded, _locked, _ready, _claimed))
};
