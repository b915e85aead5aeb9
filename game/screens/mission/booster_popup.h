#pragma once
#include "engine/app/per_run.h"
#include "pve/mission_popups.h"
#include "ui/framework/ui_popup.h"

class Image;
class InitData;
class InteractableElement;
class ShopData;
class Text;
class UserProfile;
struct PointerEventData;

// One booster in the popup: a box to tick while the player has some, else its price.
class BoosterSlot : public Behaviour {
public:
    Ref<InteractableElement> iconButton, toggle, buyButton;

    void Show(const BoosterItem& booster, bool isTicked);

private:
    Ref<Image> _icon;
    Ref<Object> _checkmark, _glow;
    Ref<Text> _price, _amount;

    BOOST_DESCRIBE_CLASS(BoosterSlot, (Behaviour), (iconButton, toggle, buyButton), (),
                         (_icon, _checkmark, _glow, _price, _amount))
};

// Before a mission's first turn: which boosters go along?
class UIBoosterSelectionPopup : public ViewOf<UIBoosterSelectionPopupDM, UIPopup> {
public:
    void OnPlayButtonClick();
    void OnBoosterIconClick(size_t index);
    void OnToggleClick(size_t index);
    void OnBuyButtonClick(size_t index);
    void OnBoosterIconStartHold(size_t index, PointerEventData* press = nullptr);
    void OnBoosterIconStopHold();

private:
    static inline PerRun<int> _gamesPlayed = 0;  // since the last advert

    Ref<Text> _levelLabel;
    std::vector<Ref<Object>> _stars, _darkStars;
    std::vector<Ref<BoosterSlot>> _slots;
    Ref<InteractableElement> _play;
    Ref<Image> _speechBubbleAvatar;
    Ref<ShopData> _shopData;
    Ref<UserProfile> _userProfile;
    Ref<InitData> _initData;
    std::vector<bool> _checkmarksStates;  // until they are played, or the scene goes

    void OnInit() override;
    void OnPrepare() override;
    void OnUpdateView() override;
    void CountStart();

    BOOST_DESCRIBE_CLASS(UIBoosterSelectionPopup, (UIPopup), (OnPlayButtonClick), (),
                         (_levelLabel, _stars, _darkStars, _slots, _play, _speechBubbleAvatar, _shopData,
                          _userProfile, _initData))
};
