#pragma once
#include "ui/framework/ui_view.h"

class AvatarFrame;
class InitData;
class Text;
class UserProfile;

struct UIOutgameHUDDM : UIHUDDM {
    BOOST_DESCRIBE_CLASS(UIOutgameHUDDM, (UIHUDDM), (), (), ())
};

// The strip over all pages and menus: the player's face, his balances, the settings and the way back.
class UIOutgameHUD : public ViewOf<UIOutgameHUDDM, UIHUD> {
public:
    void OnSettingsClick();
    void OnProfileClick();
    void OnReturnClick();
    void OnSCClick();
    void OnHCClick();
    void OnLCClick() {}

    // The two stand for each other.
    void ShowSettingsButton();
    void ShowReturnButton();
    void HideSettingsButton() { _settingsButton->SetActive(false); }
    void HideReturnButton() { _returnButton->SetActive(false); }

private:
    Ref<UserProfile> _userProfile;
    Ref<InitData> _initData;
    Ref<Text> _scValueTMP, _hcValueTMP;
    Ref<Object> _settingsButton, _profileButton, _returnButton;
    Ref<AvatarFrame> _face;
    Ref<Object> _liveBarPanel;

    void OnInit() override;
    void OnUpdateView() override;
    void OnDeInit() override;

    void ShowFace();
    void OnMenuChanged(UIMenuDM* top, int);
    void ShowButtonsOfPages();

    BOOST_DESCRIBE_CLASS(UIOutgameHUD, (UIHUD),
                         (OnSettingsClick, OnProfileClick, OnReturnClick, OnSCClick, OnHCClick, OnLCClick),
                         (),
                         (_userProfile, _initData, _scValueTMP, _hcValueTMP, _settingsButton, _profileButton,
                          _returnButton, _face, _liveBarPanel))
};
