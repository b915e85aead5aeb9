#pragma once
#include "ui/framework/ui_popup.h"

class BaseItemSet;
class PriceButton;
class ShopData;
class Text;
class UserProfile;

// Exactly one of the three is called.
struct UIBuyGoldPopupDM : UIPopupDM {
    std::function<void()> onAccept;  // the purchase has begun, and may still fail
    std::function<void()> onNotEnoughtHC;
    std::function<void()> onClose;
    bool isAnswered = false;

    BOOST_DESCRIBE_CLASS(UIBuyGoldPopupDM, (UIPopupDM), (), (), ())
};

// Offers the smallest pack of coins to a player who can't pay for a rematch.
class UIBuyGoldPopup : public ViewOf<UIBuyGoldPopupDM, UIPopup> {
public:
    void OnRestartButtonClicked();
    void OnClose() { Answer(DataModel()->onClose); }

private:
    Ref<UserProfile> _userProfile;
    Ref<BaseItemSet> _baseItemSet;
    Ref<ShopData> _shopData;
    Ref<PriceButton> _restartButton;
    Ref<Text> _amountLabel;

    void OnUpdateView() override;
    void OnCloseEnd() override;
    void Answer(std::function<void()> tell);

    BOOST_DESCRIBE_CLASS(UIBuyGoldPopup, (UIPopup), (OnRestartButtonClicked, OnClose), (),
                         (_userProfile, _baseItemSet, _shopData, _restartButton, _amountLabel))
};
