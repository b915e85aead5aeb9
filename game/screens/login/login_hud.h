/*
 * Switches between a throbber and the panel with the login buttons: SetIsLoading shows the one and
 * hides the other. OnPrepare begins with the throbber, and the game's initialization either sends
 * the player on or brings up the buttons.
 */
#pragma once
#include "ui/framework/ui_view.h"

class Text;

struct UILoginHUDDM : UIHUDDM {
    BOOST_DESCRIBE_CLASS(UILoginHUDDM, (UIHUDDM), (), (), ())
};

// The first screen: a loading sign while the game starts, then the ways in, unless the player has chosen one.
class UILoginHUD : public ViewOf<UILoginHUDDM, UIHUD> {
public:
    void OnFacebookLoginClick();
    void OnPlayAsGuestClick();
    void OnTermsDescriptionClick();
    void ShowVersionInfo();
    void SetIsLoading(bool isLoading);
    // Static, since it needs no view: it reads the profile and goes to the main menu or the first
    // duel.
    static void LoadMainMenuOrStartTutorial();

private:
    Ref<Object> _loginPanel, _guestButton, _fbLoginButton, _loadingThrobber;
    Ref<Text> _guestLabel, _fbLoginLabel, _termsDescription, _version;

    void OnInit() override;
    void OnPrepare() override;
    void OnGameInitialized();
    void NameKnownPlayer();

    BOOST_DESCRIBE_CLASS(UILoginHUD, (UIHUD),
                         (OnFacebookLoginClick, OnPlayAsGuestClick, OnTermsDescriptionClick), (),
                         (_loginPanel, _guestButton, _fbLoginButton, _loadingThrobber, _guestLabel,
                          _fbLoginLabel, _termsDescription, _version))
};
