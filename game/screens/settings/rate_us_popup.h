#pragma once
#include "ui/framework/ui_popup.h"

struct UIRateUsPopupDM : UIPopupDM {
    BOOST_DESCRIBE_CLASS(UIRateUsPopupDM, (UIPopupDM), (), (), ())
};

// Asks for a rating in the store. The answer decides when it may ask again.
class UIRateUsPopup : public ViewOf<UIRateUsPopupDM, UIPopup> {
public:
    void OnYesButtonClick();
    void OnLaterButtonClick();
    void OnNoButtonClick();

private:
    void OnInit() override;
    void OnPrepare() override;

    BOOST_DESCRIBE_CLASS(UIRateUsPopup, (UIPopup), (OnYesButtonClick, OnLaterButtonClick, OnNoButtonClick),
                         (), ())
};
