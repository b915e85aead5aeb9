#pragma once
#include "backend/backend_client.h"
#include "ui/framework/ui_popup.h"

class AdSystem;
class Text;

struct UIPaybackPopupDM : UIPopupDM {
    int CoinsRecovered = 0;                         // only shown: the server says what is paid
    std::string ReportId = BackendClient::NewId();  // of the message that claims them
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

    void OnPrepare() override;
    void OnUpdateView() override;
    void CloseIfAnswered();

    BOOST_DESCRIBE_CLASS(UIPaybackPopup, (UIPopup), (OnClaimButtonClick, OnExitButtonClick), (),
                         (_coinsLabel, _adSystem))
};
