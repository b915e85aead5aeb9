/*
 * Declares the popup that asks whether to quit: staying merely closes it, while leaving goes to a
 * handler that ends the game.
 */
#pragma once
#include "ui/framework/ui_popup.h"

struct UIQuitGamePopupDM : UIPopupDM {
    BOOST_DESCRIBE_CLASS(UIQuitGamePopupDM, (UIPopupDM), (), (), ())
};

// Asks before the back key ends the game.
class UIQuitGamePopup : public ViewOf<UIQuitGamePopupDM, UIPopup> {
public:
    void OnStayButtonClick() { Close(); }
    void OnLeaveButtonClick();

    BOOST_DESCRIBE_CLASS(UIQuitGamePopup, (UIPopup), (OnStayButtonClick, OnLeaveButtonClick), (), ())
};
