#pragma once
#include <functional>
#include <optional>
#include <set>
#include <string>
#include "platform/stand_ins/person_file.h"
#include "ui/framework/ui_data_model.h"

// What the stand-ins ask of the player, and tell him. The views are in screens/social_network.

// One of the two handlers is called, once; or none, when the game takes the dialog away.
struct UIPersonLoginPopupDM : UIPopupDM {
    std::optional<KeptPerson> known;
    bool canMakeNew = false;
    std::function<void(const KeptPerson&)> onChosen;
    std::function<void()> onCancelled;
    bool isAnswered = false;

    BOOST_DESCRIBE_CLASS(UIPersonLoginPopupDM, (UIPopupDM), (), (), ())
};

struct UIAppRequestPopupDM : UIPopupDM {
    std::string title, ownId;
    std::function<void(bool isSent)> onEnd;
    bool isSent = false;

    BOOST_DESCRIBE_CLASS(UIAppRequestPopupDM, (UIPopupDM), (), (), ())
};

struct UISharePopupDM : UIPopupDM {
    std::function<void()> onEnd;

    BOOST_DESCRIBE_CLASS(UISharePopupDM, (UIPopupDM), (), (), ())
};

struct UIAchievementsPopupDM : UIPopupDM {
    std::set<std::string> achieved;  // ids

    BOOST_DESCRIBE_CLASS(UIAchievementsPopupDM, (UIPopupDM), (), (), ())
};
