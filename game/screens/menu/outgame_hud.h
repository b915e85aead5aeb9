#pragma once
#include "ui/framework/ui_view.h"

class AvatarFrame;
class CurrencyAnimation;
class InitData;
class Text;
class UserProfile;
struct UIBuyLifePopupDM;

struct UIOutgameHUDDM : UIHUDDM {
    BOOST_DESCRIBE_CLASS(UIOutgameHUDDM, (UIHUDDM), (), (), ())
};

// The strip over all pages and menus: the player's face, his balances, the settings and the way back.
class UIOutgameHUD : public ViewOf<UIOutgameHUDDM, UIHUD> {
public:
    static constexpr int AMOUNT_OF_BUYLIFE_OPTIONS = 2;

    // Coins and bucks fly from an element of any canvas to their balances. Only a picture: it books nothing.
    static void FlyReward(const Object* from, int coins, int bucks);

    void OnSettingsClick();
    void OnProfileClick();
    void OnReturnClick();
    void OnSCClick();
    void OnHCClick();

    // The two stand for each other.
    void ShowSettingsButton();
    void ShowReturnButton();
    void HideSettingsButton() { _settingsButton->SetActive(false); }
    void HideReturnButton() { _returnButton->SetActive(false); }

    void PrepareLifeBarPanel();
    void OnLiveCurrencyCooldown();               // a life has come while the bar watched
    void OnLivesEmulated(int amountOfEmulated);  // and these while it didn't
    void OnLifeBuyRequested(int amountLivesRequested);
    void CloseBuyLifePopup();
    // Spare from here on: no caller in the game yet.
    void OnLCClick() {}

private:
    Ref<UserProfile> _userProfile;
    Ref<InitData> _initData;
    Ref<Text> _scValueTMP, _hcValueTMP;
    Ref<Object> _settingsButton, _profileButton, _returnButton;
    Ref<AvatarFrame> _face;
    Ref<CurrencyAnimation> _flyingCoins, _flyingBucks;
    Ref<Object> _coinSign, _buckSign;  // where they land
    Ref<Object> _liveBarPanel;
    bool _isBuyingLives = false;

    void OnInit() override;
    void OnUpdateView() override;
    void OnFlushView() override;
    void OnDeInit() override;

    void ShowFace();
    void OnMenuChanged(UIMenuDM* top, int);
    void ShowButtonsOfPages();

    UIPanel* LifeBar() const { return _liveBarPanel->Get<UIPanel>(); }
    std::shared_ptr<UIBuyLifePopupDM> MakeLifeOffers();
    void RebuildLifeBar();
    void OnBuyExtraLivesRespond();

    BOOST_DESCRIBE_CLASS(UIOutgameHUD, (UIHUD),
                         (OnSettingsClick, OnProfileClick, OnReturnClick, OnSCClick, OnHCClick, OnLCClick),
                         (),
                         (_userProfile, _initData, _scValueTMP, _hcValueTMP, _settingsButton, _profileButton,
                          _returnButton, _face, _flyingCoins, _flyingBucks, _coinSign, _buckSign,
                          _liveBarPanel))
};
