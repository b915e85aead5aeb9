#pragma once
#include "ui/framework/ui_popup.h"

class Image;
class Text;
struct Sprite;

struct UIPurchaseConfirmationPopupDM : UIPopupDM {
    std::function<void()> onAccept;

    BOOST_DESCRIBE_CLASS(UIPurchaseConfirmationPopupDM, (UIPopupDM), (), (), ())
};

// Asks whether something shall be bought, without showing what. No screen opens it: it stands in the scene
// "OldWindows".
class UIPurchaseConfirmationPopup : public ViewOf<UIPurchaseConfirmationPopupDM, UIPopup> {
public:
    void OnAcceptClick();

    BOOST_DESCRIBE_CLASS(UIPurchaseConfirmationPopup, (UIPopup), (OnAcceptClick), (), ())
};

struct UIShopItemPopupDM : UIPopupDM {
    std::string ItemId;
    std::string price;      // what the player gets
    std::string priceText;  // what he pays
    const Sprite* itemIcon = nullptr;
    std::function<void()> onAccept;

    BOOST_DESCRIBE_CLASS(UIShopItemPopupDM, (UIPopupDM), (), (), ())
};

// Asks whether a pack shall be bought.
class UIShopItemPopup : public ViewOf<UIShopItemPopupDM, UIPopup> {
public:
    void OnAcceptClick();

private:
    Ref<Text> _itemNameText, _price, _priceText;
    Ref<Image> _itemIcon;

    void OnPrepare() override;

    BOOST_DESCRIBE_CLASS(UIShopItemPopup, (UIPopup), (OnAcceptClick), (),
                         (_itemNameText, _price, _priceText, _itemIcon))
};
