#pragma once
#include "ui/framework/ui_popup.h"

class CustomToggle;

struct UISettingsPopupDM : UIPopupDM {
    BOOST_DESCRIBE_CLASS(UISettingsPopupDM, (UIPopupDM), (), (), ())
};

// The player's switches, his link to the social network, and the ways to the game's pages on the web.
class UISettingsPopup : public ViewOf<UISettingsPopupDM, UIPopup> {
public:
    void OnSoundToggleClick();
    void OnMusicToggleClick();
    void OnNotificationsToggleClick();
    void OnFacebookButtonClick();
    void OnFacebookLogoutClick();
    void OnAchievementsClick();
    void OnHelpAndSupportClick();
    void OnPrivacyPolicyClick();
    void OnRateTheAppClick();

    bool IsFbLinked() const;
    void SetIsFbLinked(bool isLinked);  // shows the button that fits
    void OnFacebookLinkRefresh();
    // Spare from here on: no caller in the game yet.
    void OnLanguageClick();

private:
    Ref<CustomToggle> musicToggle, soundToggle, notificationsToggle;
    Ref<Object> loginFbButton, unlinkFbButton;

    void OnInit() override;
    void OnPrepare() override { OnFacebookLinkRefresh(); }
    void OnUpdateView() override;
    void OnDeInit() override;

    BOOST_DESCRIBE_CLASS(UISettingsPopup, (UIPopup),
                         (OnSoundToggleClick, OnMusicToggleClick, OnNotificationsToggleClick,
                          OnFacebookButtonClick, OnFacebookLogoutClick, OnAchievementsClick, OnLanguageClick,
                          OnHelpAndSupportClick, OnPrivacyPolicyClick, OnRateTheAppClick),
                         (), (musicToggle, soundToggle, notificationsToggle, loginFbButton, unlinkFbButton))
};
