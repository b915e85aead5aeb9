/*
 * Fills a few small windows with values and handles their buttons. Each Initialize stores what the
 * window shows and, through Set, passes on the property's name; the click handlers then act on a
 * service, a callback or an event, and some of them close the window.
 */
#include "devtools/old_windows/small_windows.h"
#include "base/register.h"
#include "config/build_info.h"
#include "config/init_data.h"
#include "config/web_addresses.h"
#include "profile/user_profile.h"
#include "services/login/login_manager.h"
#include "ui/localization/sprite_strings.h"

std::string UIWindowUserProfile::GameVersion() const { return BuildInfo::Instance()->ReleaseVersion; }

void UIWindowUserProfile::Initialize(::UserProfile* profile) {
    Set(_userProfile, Ref(profile), "UserProfile");
    Set(_isSignedIn, LoginManager::UseGooglePlayServices(), "IsSignedToGooglePlay");
}

void UIWindowUserProfile::OnGooglePlaySignOutClick() {
    LoginManager::SetUseGooglePlayServices(false);
    // The window shows its own copy of the setting, so that has to change along with the one in
    // LoginManager.
    Set(_isSignedIn, false, "IsSignedToGooglePlay");
}

void UIWindowUserProfile::OnPlayServicesClick() {
    LoginManager::LinkAccountWithGooglePlayOrGamecenter(AnalyticsSocialLoginPlace::Settings);
}

void UIWindowFacebookLogin::Initialize(bool isWinningStreak, int reward, std::function<void()> callback) {
    _callback = std::move(callback);
    Set(_reward, reward, "Reward");
    Set(_isWinningStreak, isWinningStreak, "IsWinningStreak");
}

void UIWindowFacebookLogin::OnButtonClick() {
    if (_callback) _callback();
    Close();
}

// _clicked is reset because the window can be initialized again, and a click from its last use
// must not count.
void UIWindowNotEnoughFunds::Initialize(bool isHC, std::function<void()> callback) {
    Set(_isHC, isHC, "IsHC");
    _clicked = false;
    _callback = std::move(callback);
}

// Only remembers the choice. The callback runs in CloseInstantly, once the window is closed.
void UIWindowNotEnoughFunds::OnGoToShopClick() {
    _clicked = true;
    Close();
}

void UIWindowNotEnoughFunds::CloseInstantly() {
    UIWindow::CloseInstantly();
    // The callback is taken out of the field before it runs, so it can't run twice, and it may
    // initialize this window again without its new callback being lost. Closing without a click
    // drops it uncalled.
    if (auto callback = std::exchange(_callback, {}); callback && _clicked) callback();
}

std::string UIWindowDailyGift::SoftCurrencyString() const {
    return Concat(_softCurrency, TMPSpriteStrings::SoftCurrency);
}

void UIWindowDailyGift::Initialize(int softCurrency) {
    Set(_softCurrency, softCurrency, "SoftCurrency");
    // The string is derived from the amount and has no field of its own, so it is notified
    // separately, after the amount has changed.
    NotifyProperty("SoftCurrencyString", SoftCurrencyString());
}

void UIWindowDailyGift::OnClaimClick() {
    onClaimClick();
    Close();
}

// Listeners last for one showing: they must be added again before the next, and those of an
// earlier gift don't fire for a later one.
void UIWindowDailyGift::CloseInstantly() {
    UIWindow::CloseInstantly();
    onClaimClick.Clear();
}

void UIWindowRateUs::OnYesButtonClick() { WebAddresses::Open(InitData::StoreURL()); }

REGISTER(UIWindowUserProfile);
REGISTER(UIWindowNotEnoughFunds);
REGISTER(UIWindowFacebookLogin);
REGISTER(UIWindowDailyGift);
REGISTER(UIWindowRateUs);
REGISTER(UIWindowBallInformation);
REGISTER(UIWindowBundleItem);
REGISTER(UIWindowDailyQuest);
