/*
 * Shows the player's settings and passes his taps on to the managers that hold them. The popup
 * keeps no copy of a switch: a click flips the manager's value and then reads it back for the
 * toggle. The Facebook buttons follow the link event, which is heard from OnInit until OnDeInit.
 * Help and privacy open the configured address, or an own page when there is none.
 */
#include "screens/settings/settings_popup.h"
#include <boost/describe/enum_to_string.hpp>
#include "base/format.h"
#include "base/log.h"
#include "base/register.h"
#include "config/build_info.h"
#include "config/web_addresses.h"
#include "core/sound/sound_manager.h"
#include "profile/user_profile.h"
#include "screens/settings/rate_us_manager.h"
#include "services/login/login_calls.h"
#include "services/login/login_manager.h"
#include "services/notifications/notification_manager.h"
#include "ui/elements/custom_toggle.h"

namespace {
constexpr const char* storeName = "Direct";  // how this build reaches its players
}  // namespace

void UISettingsPopup::OnInit() {
    PlayFabLoginCalls::OnFBLinkSuccess.Add(this, &UISettingsPopup::OnFacebookLinkRefresh);
}

void UISettingsPopup::OnDeInit() { PlayFabLoginCalls::OnFBLinkSuccess.RemoveAll(this); }

void UISettingsPopup::OnUpdateView() {
    musicToggle->SetInstant(SoundManager::Instance()->Music());
    soundToggle->SetInstant(SoundManager::Instance()->Sound());
    notificationsToggle->SetInstant(NotificationManager::Notifications());
}

void UISettingsPopup::OnSoundToggleClick() {
    SoundManager* sounds = SoundManager::Instance();
    sounds->SetSound(!sounds->Sound());
    soundToggle->SetAnimated(sounds->Sound());
    // Comes after the switch, so that the click is heard as soon as sound is on; turning it off
    // plays nothing.
    if (sounds->Sound()) sounds->PlaySound(SoundId::menu_click);
}

void UISettingsPopup::OnMusicToggleClick() {
    SoundManager* sounds = SoundManager::Instance();
    sounds->SetMusic(!sounds->Music());
    musicToggle->SetAnimated(sounds->Music());
}

void UISettingsPopup::OnNotificationsToggleClick() {
    NotificationManager::SetNotifications(!NotificationManager::Notifications());
    notificationsToggle->SetAnimated(NotificationManager::Notifications());
}

bool UISettingsPopup::IsFbLinked() const { return UserProfile::FacebookLinked; }

void UISettingsPopup::SetIsFbLinked(bool isLinked) {
    // The two buttons share one flag, so exactly one of them is active after this call.
    loginFbButton->SetActive(!isLinked);
    unlinkFbButton->SetActive(isLinked);
}

void UISettingsPopup::OnFacebookLinkRefresh() {
    LogWarning("FB linked ", IsFbLinked() ? "True" : "False");
    SetIsFbLinked(IsFbLinked());
}

void UISettingsPopup::OnFacebookButtonClick() {
    LoginManager::LinkAccountWithFacebook(AnalyticsSocialLoginPlace::Settings);
}

void UISettingsPopup::OnFacebookLogoutClick() {
    // The link is looked up at the tap, not taken from the button shown: without one, the tap
    // starts linking instead.
    IsFbLinked() ? LoginManager::UnlinkFacebook() : OnFacebookButtonClick();
}

void UISettingsPopup::OnAchievementsClick() {
    LoginManager::LinkAccountWithGooglePlayOrGamecenter(AnalyticsSocialLoginPlace::Settings);
}

void UISettingsPopup::OnHelpAndSupportClick() {
    // A copy, because the query is appended to it below and the configured address must stay as it
    // is.
    std::string address = WebAddresses::Get().support;
    if (address.empty()) return WebAddresses::OpenOwnPage("help");
    const UserProfile* player = UserProfile::Current();
    const BuildInfo* build = BuildInfo::Instance();
    // Without a profile the address is opened bare. With player id 12 the addition begins with
    // ?userId=12 and ends with &store=Direct. It brings its own question mark, so the configured
    // address must not contain a query already. A platform without a described name leaves its
    // value empty.
    if (player)
        address += Format("?userId={0}&platform={1}&version={2}&store={3}", player->PlayFabId,
                          boost::describe::enum_to_string(build->ReleasePlatform(), ""),
                          build->ReleaseVersion, storeName);
    WebAddresses::Open(address);
}

void UISettingsPopup::OnPrivacyPolicyClick() {
    const std::string& address = WebAddresses::Get().privacy;
    address.empty() ? WebAddresses::OpenOwnPage("privacy") : WebAddresses::Open(address);
}

// Goes straight to the store, past the pause and the other conditions of the rating popup. If
// there is a store address, this also ends the later questions.
void UISettingsPopup::OnRateTheAppClick() { RateUsManager::OpenStore(); }

void UISettingsPopup::OnLanguageClick() { LogInfo("Language"); }

REGISTER(UISettingsPopupDM);
REGISTER(UISettingsPopup);
