#pragma once
#include "ui/framework/ui_popup.h"

class BaseItemSet;
class BundleItem;
class Image;
class ShopData;
class Text;
class UserProfile;

struct UINotEnoughBucksPopupDM : UIPopupDM {
    int ItemPrice;  // the whole price of what the player wanted

    explicit UINotEnoughBucksPopupDM(int itemPrice) : ItemPrice(itemPrice) {}

    BOOST_DESCRIBE_CLASS(UINotEnoughBucksPopupDM, (UIPopupDM), (), (), ())
};

// Offers the first pack of bucks that covers what is missing, or else the largest.
class UINotEnoughBucksPopup : public ViewOf<UINotEnoughBucksPopupDM, UIPopup> {
public:
    void OnBuyButtonClick();

private:
    Ref<UserProfile> _userProfile;
    Ref<BaseItemSet> _itemSet;
    Ref<ShopData> _shopData;
    Ref<RectTransform> _window;
    Ref<Object> _offer;
    Ref<Image> _packImage;
    Ref<Text> _packRewardTMP, _packPriceTMP;
    std::shared_ptr<BundleItem> _hrPack;  // none when the catalogue has no packs

    void OnPrepare() override;
    void OnUpdateView() override;

    BOOST_DESCRIBE_CLASS(UINotEnoughBucksPopup, (UIPopup), (OnBuyButtonClick), (),
                         (_userProfile, _itemSet, _shopData, _window, _offer, _packImage, _packRewardTMP,
                          _packPriceTMP))
};

// Opens that popup when ScreenRequests asks for it.
class NotEnoughBucksListener : public Behaviour {
public:
    void Awake() override;

    BOOST_DESCRIBE_CLASS(NotEnoughBucksListener, (Behaviour), (), (), ())
};
