/*
 * Puts old windows on show with invented results. Start prepares the daily bonus panel; Show looks
 * a window up by name among the children of _windows, gives it the data its type asks for and then
 * opens it. Confirm and ConfirmPurchase do without that lookup and open popups through
 * UIPopupGroup.
 */
#include "samples/old_windows_sample.h"
#include "base/register.h"
#include "devtools/old_windows/shop_window.h"
#include "devtools/old_windows/small_windows.h"
#include "devtools/old_windows/spare_views.h"
#include "match/player_info.h"
#include "screens/shop/purchase_popups.h"
#include "spare/screens/legacy_results/ui_reward_panel.h"
#include "spare/screens/legacy_results/ui_window_game_result.h"

namespace {
constexpr int prize = 100, experience = 25, coinIcon = 0;

// The prize is counted from the moment in which it appears.
Routine CountPrize(Ref<UIRewardPanel> panel) {
    co_await Seconds{0.2f};
    panel->AnimateReward(prize, coinIcon, true, false);
}

// Builds a finished game for the result window: a local player who has won, and the prize that
// CountPrize later counts up.
std::shared_ptr<GameInfo> WonDuel() {
    auto duel = std::make_shared<GameInfo>();
    duel->LocalPlayer = std::make_shared<PlayerInfo>();
    duel->LocalPlayer->SetIsWinner(true);
    duel->SetPrize(prize);
    return duel;
}
}  // namespace

void OldWindowsSample::Start() {
    auto* bonus = FindAllInChildren<UIDailyBonusPanel>(true).front();
    bonus->Init(nullptr);
    bonus->SetTimerPanel(true);
}

void OldWindowsSample::Show(std::string window) {
    for (Object* place : _windows->Children()) {
        // The loop goes on after a match, so children that share a name all open; an unknown name
        // opens nothing.
        if (place->name != window) continue;
        // From here on, each Get picks out one type of window, and a place without that component
        // skips the line.
        if (auto* shop = place->Get<UIWindowShop>()) shop->Initialize(ItemClass::None);
        if (auto* gift = place->Get<UIWindowDailyGift>()) gift->Initialize(250);
        if (auto* connect = place->Get<UIWindowFacebookLogin>()) connect->Initialize(true, 25, {});
        if (auto* funds = place->Get<UIWindowNotEnoughFunds>())
            funds->Initialize(true, [this] { Show("Shop"); });
        if (auto* outcome = place->Get<UIWindowGameResultMessage>()) outcome->Initialize(true);
        auto* result = place->Get<UIWindowGameResult>();
        if (result) result->Initialize(WonDuel(), experience);
        place->Get<UIWindow>()->Open();
        // Counting starts after Open and then waits another 0.2 seconds; the result window must
        // hold at least one UIRewardPanel.
        if (result) result->StartRoutine(CountPrize(result->FindAllInChildren<UIRewardPanel>(true).front()));
    }
}

void OldWindowsSample::Confirm() {
    auto question = std::make_shared<UIConfirmationPopupDM>();
    question->Title = "Confirmation";
    question->Text = "A title, a text and one button.";
    question->ButtonTypes = UIConfirmationPopupDM::Button::Ok;
    UIPopupGroup::Open(question);
}

void OldWindowsSample::ConfirmPurchase() {
    UIPopupGroup::Open(std::make_shared<UIPurchaseConfirmationPopupDM>());
}

REGISTER(OldWindowsSample);
