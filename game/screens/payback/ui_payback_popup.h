#pragma once
#include "ui/framework/ui_popup.h"

class AdSystem;
class Text;
class UserProfile;

struct UIPaybackPopupDM : UIPopupDM {
    int CoinsRecovered = 0;  // only shown: the server says what is paid
    bool isClaimed = false, isAnswered = false;

    BOOST_DESCRIBE_CLASS(UIPaybackPopupDM, (UIPopupDM), (CoinsRecovered), (), ())
};

// After a lost duel: an advert wins back a part of the fee.
class UIPaybackPopup : public ViewOf<UIPaybackPopupDM, UIPopup> {
public:
    static void Offer(AdSystem& adverts, int coins);  // only with a ready advert, and something to win

    void OnClaimButtonClick();
    void OnExitButtonClick();
    void SendRecoverCoinsRequest();

private:
    Ref<Text> _coinsLabel;
    Ref<AdSystem> _adSystem;
    Ref<UserProfile> _userProfile;

    void OnPrepare() override;
    void OnUpdateView() override;
    void CloseIfAnswered();

    BOOST_DESCRIBE_CLASS(UIPaybackPopup, (UIPopup), (OnClaimButtonClick, OnExitButtonClick), (),
                         (_coinsLabel, _adSystem, _userProfile))
};
