#pragma once
#include "ui/framework/ui_popup.h"

class BaseItemSet;
class BundleItem;
class Image;
class PriceButton;
class ShopData;
class Text;
class UserProfile;

// Exactly one of the three is called.
struct UIBuyGoldPopupDM : UIPopupDM {
    int EntryFee;
    std::function<void()> onAccept;  // the purchase has begun, and may still fail
    std::function<void()> onNotEnoughtHC;
    std::function<void()> onClose;
    bool isAnswered = false;

    explicit UIBuyGoldPopupDM(int entryFee) : EntryFee(entryFee) {}

    BOOST_DESCRIBE_CLASS(UIBuyGoldPopupDM, (UIPopupDM), (), (), ())
};

// Offers a player who can't pay for a rematch the smallest pack of coins that does, or says that he can't pay
// that either.
class UIBuyGoldPopup : public ViewOf<UIBuyGoldPopupDM, UIPopup> {
public:
    void OnRestartButtonClicked();
    void OnClose() { Answer(DataModel()->onClose); }

private:
    Ref<UserProfile> _userProfile;
    Ref<BaseItemSet> _baseItemSet;
    Ref<ShopData> _shopData;
    Ref<PriceButton> _restartButton;
    Ref<Image> _packImage;
    Ref<Text> _text, _amountLabel;
    std::shared_ptr<BundleItem> _pack;  // none when the catalogue has no packs

    int64_t MissingCoins() const;
    bool CanHelp() const;
    void OnUpdateView() override;
    void OnCloseEnd() override;
    void Answer(std::function<void()> tell);

    BOOST_DESCRIBE_CLASS(UIBuyGoldPopup, (UIPopup), (OnRestartButtonClicked, OnClose), (),
                         (_userProfile, _baseItemSet, _shopData, _restartButton, _packImage, _text,
                          _amountLabel))
};
