/*
 * Plays passages of the real game through its interface: a duel given up with the back key and
 * left by way of its results, and the popup that asks before quitting. Both tests begin in the
 * menu, act by keys and taps, and compare what is shown with the profile or the app's state.
 */
#include "engine/scenes/scene.h"
#include "profile/user_profile.h"
#include "profile/user_profile_inventory.h"
#include "screens/quit/ui_quit_game_popup.h"
#include "testing/game_test.h"
#include "ui/kit/goods.h"

namespace {
using DuelInTheGame = GameTest;

TEST_F(DuelInTheGame, TheBackKeyLeadsToASurrenderAndTheResultsLeadHome) {
    StartInMenu();
    GameStateManager::GoToState(GameStateType::GamePVP);
    WaitFor("Match/Player", 30);
    Wait(1);
    PressKey("Escape");
    Tap("Surrender");
    WaitFor("Defeat");
    UserProfileInventory& inventory = *UserProfile::Current()->Inventory;
    EXPECT_EQ(Find("Hud/Bar/Right/Bucks")->Get<CurrencyPill>()->Amount(), inventory.HardCurrency());
    EXPECT_EQ(Find("Hud/Bar/Right/Coins")->Get<CurrencyPill>()->Amount(), inventory.SoftCurrency());
    // A change while the results are shown has to reach the pill, grouped by thousands.
    inventory.SetSoftCurrency(12345);
    EXPECT_EQ(TextOf("Hud/Bar/Right/Coins"), "12,345");
    WaitUntil([] { return CanTap("QuitResults"); });
    PressKey("Escape");
    WaitForMenu();
    EXPECT_FALSE(Scenes::Find("UIGameplayPVP"));
}

TEST_F(DuelInTheGame, TheQuitPopupEndsTheGameOnlyWhenAsked) {
    StartInMenu();
    // "Leave" has to come last: it leaves the app quitting and the popup open.
    for (auto [answer, quits] : {std::pair("Stay", false), {"Leave", true}}) {
        UIPopupGroup::Open(std::make_shared<UIQuitGamePopupDM>());
        Tap(answer);
        EXPECT_EQ(App::IsQuitting(), quits);
        EXPECT_EQ(UIPopupGroup::IsPopupOpen(), quits);
        Wait(1);
    }
}
}  // namespace
