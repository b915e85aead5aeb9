#pragma once
#include <functional>
#include <string>
#include <vector>
#include "ui/framework/ui_data_model.h"

class BoosterItem;
class GameplayControllerPVE;

// What a mission asks the player. The popups that show these are in screens/mission.

// Before the first turn.
struct UIBoosterSelectionPopupDM : UIPopupDM {
    std::vector<std::shared_ptr<BoosterItem>> Boosters;
    int Level = 0;
    int Stars = 0;  // earned on it before
    Ref<GameplayControllerPVE> GameplayControllerReference;
    bool isCounted = false;  // as a start, toward the next advert

    BOOST_DESCRIBE_CLASS(UIBoosterSelectionPopupDM, (UIPopupDM), (), (), ())
};

struct UIMissionFailPopupDM : UIPopupDM {
    std::function<void()> OnContinue, OnLeave;
    int HCCost = 0;
    int HowManyAdditionalShots = 0;  // rows by which a revive pushes the enemy back
    int Level = 0;

    BOOST_DESCRIBE_CLASS(UIMissionFailPopupDM, (UIPopupDM), (), (), ())
};

struct UIMissionCompletePopupDM : UIPopupDM {
    int PreviousStars = 0, Stars = 0;
    int Reward = 0;  // coins
    std::string LevelId;
    int LevelNumber = 0;
    bool BetterScore = false;
    std::string ReportId;  // of the message that reports it

    BOOST_DESCRIBE_CLASS(UIMissionCompletePopupDM, (UIPopupDM), (), (), ())
};
