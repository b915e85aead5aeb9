/*
 * Lets one popup serve two kinds of chest by giving each a data model of its own under a common
 * base. The popup asks the base for the rewards, and casts to the derived type for what only a
 * slot or an offer has. The reward panels are made at run time from a template and kept for reuse.
 */
#pragma once
#include "profile/chests/chest_slot_view_model.h"
#include "ui/framework/ui_popup.h"

class AdSystem;
class ChestSlotsSystem;
class GrayscaleHelper;
class Image;
class ShopData;
class Text;
class UISingleRewardPanel;
class UITMPTimerPanel;
class UserProfile;

struct UIChestInfoPopupDM : UIPopupDM {
    // Empty unless overridden, so a plain base model shows no rewards.
    virtual std::vector<SingleRewardDescription> Rewards() const { return {}; }

    BOOST_DESCRIBE_CLASS(UIChestInfoPopupDM, (UIPopupDM), (), (), ())
};

// Refers to the slot itself and not to a snapshot, so the popup sees its state and time change.
struct UIChestSlotInfoPopupDM : UIChestInfoPopupDM {
    Ref<ChestSlotViewModel> ChestSlot;
    std::vector<SingleRewardDescription> Rewards() const override;

    BOOST_DESCRIBE_CLASS(UIChestSlotInfoPopupDM, (UIChestInfoPopupDM), (), (), ())
};

// Holds the offer by value, so it doesn't depend on the place it was copied from.
struct UIChestShopInfoPopupDM : UIChestInfoPopupDM {
    ::Lootbox Lootbox;
    std::vector<SingleRewardDescription> Rewards() const override;

    BOOST_DESCRIBE_CLASS(UIChestShopInfoPopupDM, (UIChestInfoPopupDM), (), (), ())
};

// What a chest may hold. One in a slot is started here, or opened at once; one of the shop is bought.
class UIChestInfoPopup : public ViewOf<UIChestInfoPopupDM, UIPopup> {
public:
    void OnStartOpeningClick();
    void OnInstantOpenClick();
    void OnAdSkipClick();
    void OnBuyButtonClick();
    // Called through the ad system's event and not by a button, so it is left out of the described
    // methods below.
    void OnAdReady();

    void OnEnable() override;
    void OnDisable() override;
    // Null when the model is of another kind. The pointer belongs to the model and must not be
    // kept beyond it.
    template <class T>
    T* CastDataModel() const {
        return dynamic_cast<T*>(DataModel());
    }

private:
    Ref<AdSystem> _adSystem;
    Ref<ShopData> _shopData;
    Ref<UserProfile> _userProfile;
    Ref<ChestSlotsSystem> _chestSlotsSystem;
    Ref<UITMPTimerPanel> _timerPanel;
    Ref<Object> _timerTransform;
    Ref<Image> _chestIcon;
    Ref<Text> _chestNameTMP, _arenaTierTMP, _openingTimeTMP, _openingTimeButtonTMP, _buyButtonPriceTMP;
    Ref<Object> _openButtonTransform, _openNowButtonTransform, _buyButtonTransform;
    Ref<GrayscaleHelper> _adGrayscale;
    Ref<Object> _singleRewardPanelTemplate;
    // As long as the longest list of rewards shown so far; the surplus is hidden, not destroyed.
    // It is filled by code, so it isn't described below.
    std::vector<Ref<UISingleRewardPanel>> _singleRewardPanels;

    void OnInit() override;
    void OnPrepare() override;
    void OnUpdateView() override;
    void OnCloseEnd() override;
    void OnDeInit() override;

    ChestSlotViewModel* Slot() const;  // none for a chest of the shop
    void RefreshRewardPanels();
    void ShowChest(const std::string& id, std::string arena);
    void ShowSlot(const ChestSlotViewModel& slot);
    void ShowOffer(const Lootbox& lootbox);
    // Closes on either answer, as the flag is not looked at.
    void OnChestOpeningStartedResponse(bool) { CloseIfCurrent(); }
    // Does nothing while another popup is on top or when there is no model.
    void CloseIfCurrent();

    BOOST_DESCRIBE_CLASS(UIChestInfoPopup, (UIPopup),
                         (OnStartOpeningClick, OnInstantOpenClick, OnAdSkipClick, OnBuyButtonClick), (),
                         (_adSystem, _shopData, _userProfile, _chestSlotsSystem, _timerPanel, _timerTransform,
                          _chestIcon, _chestNameTMP, _arenaTierTMP, _openingTimeTMP, _openingTimeButtonTMP,
                          _buyButtonPriceTMP, _openButtonTransform, _openNowButtonTransform,
                          _buyButtonTransform, _adGrayscale, _singleRewardPanelTemplate))
};
