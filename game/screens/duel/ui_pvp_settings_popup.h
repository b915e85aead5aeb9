#pragma once
#include "ui/framework/ui_popup.h"

struct UIPVPSettingsPopupDM : UIPopupDM {
    BOOST_DESCRIBE_CLASS(UIPVPSettingsPopupDM, (UIPopupDM), (), (), ())
};

// Play on, or give up? The duel goes on behind it.
class UIPVPSettingsPopup : public ViewOf<UIPVPSettingsPopupDM, UIPopup> {
public:
    void OnContinueButtonClick() { CloseIfOpen(); }
    void OnSurrenderButtonClick();

private:
    void OnInit() override;
    void OnDeInit() override;
    void CloseIfOpen();

    BOOST_DESCRIBE_CLASS(UIPVPSettingsPopup, (UIPopup), (OnContinueButtonClick, OnSurrenderButtonClick), (),
                         ())
};
