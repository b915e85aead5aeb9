/*
 * Declares a confirmation popup and a daily bonus panel, each paired with a data model. The popup
 * keeps no state: its getters read the model on each call and fall back to empty text and no
 * buttons while there is none.
 */
#pragma once
#include "ui/framework/ui_popup.h"

class UITMPTimerPanel;

// Two views that no screen uses yet. They stand in the scene "OldWindows".

struct UIConfirmationPopupDM : UIPopupDM {
    // These are single choices, not flags to combine, so a popup has an Ok button, a Cancel button
    // or neither, and HasOk and HasCancel are never both true.
    enum class Button { Nothing, Ok, Cancel };
    Button ButtonTypes = Button::Nothing;
    std::string Title, Text;

    BOOST_DESCRIBE_CLASS(UIConfirmationPopupDM, (UIPopupDM), (Title, Text), (), ())
};

class UIConfirmationPopup : public ViewOf<UIConfirmationPopupDM, UIPopup> {
public:
    std::string Title() const { return DataModel() ? DataModel()->Title : ""; }
    std::string Text() const { return DataModel() ? DataModel()->Text : ""; }
    bool HasOk() const { return Has(UIConfirmationPopupDM::Button::Ok); }
    bool HasCancel() const { return Has(UIConfirmationPopupDM::Button::Cancel); }

private:
    bool Has(UIConfirmationPopupDM::Button button) const {
        return DataModel() && DataModel()->ButtonTypes == button;
    }

    BOOST_DESCRIBE_CLASS(UIConfirmationPopup, (UIPopup), (Title, Text, HasOk, HasCancel), (), ())
};

// Carries no data of its own; it is there because ViewOf takes a model type.
struct UIDailyBonusPanelDM : UIPanelDM {
    BOOST_DESCRIBE_CLASS(UIDailyBonusPanelDM, (UIPanelDM), (), (), ())
};

class UIDailyBonusPanel : public ViewOf<UIDailyBonusPanelDM, UIPanel> {
public:
    void OnClick();
    void SetTimerPanel(bool isActive);  // an hour's countdown
    void OnTimerFinished() { UpdateView(); }

private:
    Ref<UITMPTimerPanel> _timerPanel;

    BOOST_DESCRIBE_CLASS(UIDailyBonusPanel, (UIPanel), (OnClick, SetTimerPanel), (), (_timerPanel))
};
