/*
 * Shows a match's result as a timed sequence, and a shorter message that closes itself. Initialize
 * must come before Open, which reads the game info and starts the sequence: experience drifts and
 * fades while the prize is shown, then the prize gives way to the rematch area. Setters announce
 * their properties to bindings, and buttons reach the owner through the two events.
 */
#include "spare/screens/legacy_results/ui_window_game_result.h"
#include "base/register.h"
#include "config/arena_set.h"
#include "config/web_addresses.h"
#include "engine/motion/tween.h"
#include "engine/objects/object.h"
#include "engine/ui/text.h"
#include "match/player_info.h"
#include "platform/social_network.h"
#include "services/analytics/analytics_manager.h"
#include "ui/localization/localization_service.h"

namespace {
// Seconds.
constexpr float scaleTime = 0.3f, driftTime = 2.5f, timeBeforePrize = 0.5f, prizeTime = 2.7f;
constexpr float messageDeafTime = 0.5f, messageTime = 2.5f;

// Starts from zero scale, so an area that was shown before grows again.
void Grow(Object* area) {
    area->SetActive(true);
    area->SetLocalScale({0, 0, 0});
    ScaleTo(area, {1, 1, 1}, scaleTime).WithEase(Ease::OutBack);
}

// The area stays active until the tween is done, or the shrinking would not be seen. The tween is
// returned so that a caller can wait for it.
Tween Shrink(Object* area) {
    return ScaleTo(area, {0, 0, 0}, scaleTime).WithEase(Ease::InBack).OnDone([area] {
        area->SetActive(false);
    });
}
}  // namespace

void UIWindowGameResult::Initialize(std::shared_ptr<GameInfo> gameInfo, int experience) {
    _gameInfo = std::move(gameInfo);
    SetExperience(experience);
    SetIsShareEnabled(false);
}

void UIWindowGameResult::SetExperience(int experience) {
    // The assignment is part of the argument, so the field already holds the new value when the
    // announcement goes out.
    NotifyProperty("Experience", _experience = experience);
}

void UIWindowGameResult::SetIsShareEnabled(bool isEnabled) {
    NotifyProperty("IsShareEnabled", _isShareEnabled = isEnabled);
}

void UIWindowGameResult::SetCanAddFriend(bool canAdd) {
    NotifyProperty("CanAddFriend", _canAddFriend = canAdd);
}

void UIWindowGameResult::Open() {
    // Put back what an earlier showing left visible, before the window opens.
    _xpText->SetAlpha(0);
    _prizeRect->SetActive(false);
    _rematchRect->SetActive(false);
    UIWindow::Open();
    // Ends a sequence still running from an earlier Open, so that two don't move the same areas.
    StopRoutines();
    StartRoutine(Animate());
    LogInfo("Coin restore ",
            _gameInfo->LocalPlayer->IsWinner() ? "is winner" : "Is not able to restore coins now");
}

Routine UIWindowGameResult::Animate() {
    co_await EndOfFrame{};
    Grow(_prizeRect);
    _xpText->SetAlpha(1);
    // InQuart keeps the text readable for long: halfway through, only a sixteenth of its alpha is
    // gone.
    AlphaTo(_xpText, 0, driftTime).WithEase(Ease::InQuart);
    _xpRect->SetPosition(_xpRectFrom->Position());
    MoveTo(_xpRect, _xpRectTo->Position(), driftTime);
    co_await Seconds{timeBeforePrize};
    NotifyProperty(_gameInfo->LocalPlayer->IsWinner() ? "LocalPlayerCoinGrowth" : "OpponentPlayerCoinGrowth",
                   _gameInfo->Prize());
    // The prize stays for 3.2 seconds in all, longer than the 2.5 of the drift, so the experience
    // is gone before the areas change.
    co_await Seconds{prizeTime};
    Tween shrinking = Shrink(_prizeRect);
    co_await shrinking;
    Grow(_rematchRect);
}

void UIWindowGameResult::Close() {
    // Handlers belong to one showing; whoever opens the window again must add them again.
    onRematchClick.Clear();
    onBackButtonClick.Clear();
    UIWindow::Close();
}

void UIWindowGameResult::OnRematchButtonClick() {
    // An arena that the set doesn't have can't be played again, so the click does nothing and the
    // area stays.
    if (!_arenaSet->ItemDictionary.contains(_gameInfo->ArenaId())) return;
    Shrink(_rematchRect);
    onRematchClick();
}

void UIWindowGameResult::OnBackButtonClick() {
    // Must come before Close, which clears this event's handlers.
    onBackButtonClick();
    Close();
}

void UIWindowGameResult::OnShareButtonClick() {
    if (!SocialNetwork::instance) return;
    std::string page =
        Concat(WebAddresses::Get().site, _gameInfo->LocalPlayer->IsWinner() ? "/feed/Won-" : "/feed/Lost-",
               LocalizationService::Instance()->Language().Abbreviation, ".html");
    SocialNetwork::instance->FeedShare(page, [](const std::string& error) {
        // An empty error means success; only then is the share counted.
        if (error.empty()) AnalyticsManager::LogSocialShare(AnalyticsSocialType::Facebook);
    });
}

void UIWindowGameResultMessage::Initialize(bool hasWon) { NotifyProperty("HasWon", _hasWon = hasWon); }

void UIWindowGameResultMessage::Open() {
    UIWindow::Open();
    StopRoutines();
    StartRoutine(CloseLater());
}

Routine UIWindowGameResultMessage::CloseLater() {
    // Clicks on the close button are ignored until this turns true, half a second later. Without a
    // click the window closes after 3 seconds.
    _isShown = false;
    co_await Seconds{messageDeafTime};
    _isShown = true;
    co_await Seconds{messageTime};
    Close();
}

void UIWindowGameResultMessage::OnCloseButtonClick() {
    if (!_isShown) return;
    // Otherwise the waiting routine would close the window a second time.
    StopRoutines();
    Close();
}

REGISTER(UIWindowGameResult);
REGISTER(UIWindowGameResultMessage);
