#pragma once
#include <memory>
#include "base/describe.h"
#include "base/ref.h"

// What a screen shows. Screens are opened by their data models: make one, and hand it to a group:
//
//     UIPopupGroup::Open(std::make_shared<UIRewardPopupDM>(reward));
//
// A screen's data model derives from the one of its kind, and needs a REGISTER line beside the screen's own.
class UIDataModel : public Referable {
public:
    bool IsMenuDM() const;
    // Spare from here on: no caller in the game yet.
    bool IsPopupDM() const;
    bool IsContextPanelDM() const;

    BOOST_DESCRIBE_CLASS(UIDataModel, (), (), (), ())
};

struct UIWindowDM : UIDataModel {
    BOOST_DESCRIBE_CLASS(UIWindowDM, (UIDataModel), (), (), ())
};
struct UIMenuDM : UIWindowDM {
    BOOST_DESCRIBE_CLASS(UIMenuDM, (UIWindowDM), (), (), ())
};
struct UIPopupDM : UIWindowDM {
    // The player sees it coming, and so has read it sooner. Its first show resets this.
    bool isAwaited = false;

    BOOST_DESCRIBE_CLASS(UIPopupDM, (UIWindowDM), (), (), ())
};
struct UIPanelDM : UIDataModel {
    BOOST_DESCRIBE_CLASS(UIPanelDM, (UIDataModel), (), (), ())
};
struct UIHUDDM : UIDataModel {
    BOOST_DESCRIBE_CLASS(UIHUDDM, (UIDataModel), (), (), ())
};
struct UIContextPanelDM : UIDataModel {
    BOOST_DESCRIBE_CLASS(UIContextPanelDM, (UIDataModel), (), (), ())
};
