/*
 * Asks the player, after a won duel, to link Facebook, and shows the reward for it. OpenIfDue is
 * the gate: it needs a social network, an unlinked account, a win and a pause that has run out.
 * Being seen raises the stored show count, and closing after being seen stores when the next
 * prompt may come. A successful link closes the popup, whether the news arrives while it is open
 * or is noticed at the next update.
 */
#include "screens/social_network/facebook_login_popup.h"
#include <algorithm>
#include "base/date_conversions.h"
#include "base/format.h"
#include "base/parse_number.h"
#include "base/register.h"
#include "config/init_data.h"
#include "core/store/prefs_keys.h"
#include "engine/app/prefs.h"
#include "engine/ui/text.h"
#include "platform/social_network.h"
#include "profile/user_profile.h"
#include "protocol/player/currency.h"
#include "services/analytics/analytics_manager.h"
#include "services/login/login_calls.h"
#include "ui/localization/sprite_strings.h"

namespace {
// 172,800,000 still fits the int in which the product is worked out; from 25 days on it would
// overflow before it is widened.
constexpr int64_t promptPause = 2 * 24 * 60 * 60 * 1000;  // milliseconds
}

bool UIFacebookLoginPopupDM::CanShowPopup() const {
    if (UserProfile::FacebookLinked || !LastMatchWasWon) return false;
    const int64_t now = ToTimestamp(DateTime::UtcNow());
    // The stored value is the time from which the prompt may return, not when it was shown. A
    // missing or unreadable one counts as 0, so the prompt is due at once.
    const int64_t earliest =
        ParseWrittenNumber<int64_t>(Prefs::GetString(PrefsKeys::FBPopupShowTime, "0")).value_or(0);
    // Only a clock that was ahead can have set a time that lies further away than one pause.
    return earliest < now || earliest > now + promptPause;
}

void UIFacebookLoginPopupDM::DelayTime() {
    Prefs::SetString(PrefsKeys::FBPopupShowTime,
                     std::to_string(ToTimestamp(DateTime::UtcNow()) + promptPause));
}

void UIFacebookLoginPopup::OpenIfDue() {
    auto prompt = std::make_shared<UIFacebookLoginPopupDM>();
    if (SocialNetwork::instance && prompt->CanShowPopup()) UIPopupGroup::Open(prompt);
}

void UIFacebookLoginPopup::OnInit() {
    PlayFabLoginCalls::OnFBLinkSuccess.Add(this, &UIFacebookLoginPopup::CloseIfLinked);
}

void UIFacebookLoginPopup::OnSeen() {
    // Clamped, so that the count stays at its limit instead of overflowing.
    int count = AddClamped(Prefs::GetInt(PrefsKeys::FBPopupShowCount), 1);
    Prefs::SetInt(PrefsKeys::FBPopupShowCount, count);
    AnalyticsManager::LogFbPopup(count);
}

void UIFacebookLoginPopup::OnUpdateView() {
    const auto& rewards = _initData->OneTimeRewards.OneTimeRewards;
    // The reward may be missing from the configuration: then the text stays empty, and the same
    // goes for each currency whose amount is 0.
    auto reward = std::ranges::find(rewards, OneTimeRewardIds::FbReward, &ShortRewardInfo::Id);
    std::string text;
    if (reward != rewards.end() && reward->SC > 0)
        text = Format("{0}{1:n0} ", TMPSpriteStrings::SoftCurrency, reward->SC);
    if (reward != rewards.end() && reward->HC > 0)
        text += Format("{0}{1:n0}", TMPSpriteStrings::HardCurrency, reward->HC);
    _reward->SetText(text);
    CloseIfLinked();  // while it was covered
}

void UIFacebookLoginPopup::OnCloseEnd() {
    // A popup that was closed before he saw it doesn't cost the player the two days.
    if (WasSeen()) DataModel()->DelayTime();
}

void UIFacebookLoginPopup::OnConnectButtonClick() {
    if (UserProfile::FacebookLinked) return LogInfo("User is already linked to facebook.");
    PlayFabLoginCalls::StartFacebookLogin(AnalyticsSocialLoginPlace::Popup);
}

void UIFacebookLoginPopup::CloseIfLinked() {
    // The link's event also arrives when the link was made elsewhere and this popup isn't open,
    // hence the second check.
    if (UserProfile::FacebookLinked && UIPopupGroup::IsPopupOpen(DataModelType())) Close();
}

REGISTER(UIFacebookLoginPopupDM);
REGISTER(UIFacebookLoginPopup);
