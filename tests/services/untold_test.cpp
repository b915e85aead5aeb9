/*
 * Checks that what the server has booked is told in the menu when the screen that should have
 * shown it was cut off, and that it is not told again. Some tests bring the game to a moment, hide
 * or restart it, and let Told() record the notices that come up in the menu. Others put an entry
 * into the store with Untold::Note and watch how its notice behaves beside popups and other
 * notices.
 */
#include "backend/untold.h"
#include "core/store/prefs_keys.h"
#include "protocol/player/record_keys.h"
#include "screens/quit/ui_quit_game_popup.h"
#include "testing/menu_driver.h"
#include "tests/services/services_test.h"
#include "ui/framework/floating_text.h"

namespace {
constexpr const char *notice = "FloatingText/Plate/Text", *slot = "Slot Chest Panel(Clone)";

// What the server has booked, and what became of the screen that would have told it.
class UntoldGrants : public ServicesTest, public MenuDriver {
protected:
    struct Interruption {
        const char* name;
        std::function<void()> strike;
    };
    const std::vector<Interruption> interruptions = {{"hidden",
                                                      [] {
                                                          App::SetPaused(true);
                                                          // MoveClock takes hours, so this is 65 seconds,
                                                          // which pass while the app is paused.
                                                          MoveClock(65.0 / 3600);
                                                          App::SetPaused(false);
                                                      }},
                                                     {"restarted", [this] { Relaunch(); }}};

    // All that the menu tells by itself, each with its time on the screen in seconds.
    std::vector<std::pair<std::string, double>> Told() {
        WaitForMenu();
        std::vector<std::pair<std::string, double>> told;
        // Looks at the screen each tenth of a second and ends after about 2 seconds without a
        // notice. A shorter gap between two notices is bridged, and if none comes at all the list
        // stays empty, which is what the tests for silence rely on.
        for (double silence = 0; silence < 2; Wait(0.1)) {
            silence = Sees(notice) ? 0 : silence + 0.1;
            if (!Sees(notice)) continue;
            // A change of text starts a new entry. The same words shown twice in a row therefore
            // count as one entry, with their times added.
            if (told.empty() || told.back().first != TextOf(notice)) told.emplace_back(TextOf(notice), 0);
            told.back().second += 0.1;
        }
        return told;
    }
};

TEST_F(UntoldGrants, WhatAnInterruptionHidesIsToldInTheMenuOnce) {
    const struct {
        const char* name;
        std::function<void()> reach;
        const char* told;
    } moments[] = {
        {"an advert that is earned",
         [&] {
             BeginDuel();
             EndDuel(MatchResult::Lose);
             Tap("QuitResults");
             Tap("Payback/Window/Content/Claim");
             // The reward is earned but the advert is still open, so the interruption falls before
             // the screen that would show the coins.
             WaitFor("Reward earned! Close to collect it.");
             Wait(0.1);
         },
         "Some of your coins are back!<br>\\+[0-9]+\u00a0<sprite=0>"},
        {"a chest that waits to be opened",
         [&] {
             Tap("Free Chest");
             WaitFor("Tap to open!");
         },
         "You opened a chest!<br>\\+.+"},
        {"the results of a duel",
         [&] {
             BeginDuel();
             Duel()->LocalPlayerController()->Info->SetIsWinner(true);
             EndDuel(MatchResult::Win);
         },
         "You won your duel against .+!<br>\\+.+"},
        {"a mission", [&] { BeginMission(); }, "Your mission was cut short.<br>It cost 1 life."},
    };
    StartInMenu();
    for (const auto& moment : moments)
        for (const Interruption& interruption : interruptions) {
            SCOPED_TRACE(Concat(moment.name, ", ", interruption.name));
            server->WithAccount(UserProfile::Current()->PlayFabId, [&](Account& account) {
                account.AddBalance("SC", 100);
                account.SetRecord(PlayerDataType::FreeChestData, FreeChestData{2, server->Now()});
            });
            // The time kept by the round before would otherwise still be there when the Payback
            // offer is needed again.
            Prefs::Delete(PrefsKeys::RecoveryAdTime);
            Reload();
            moment.reach();
            interruption.strike();
            const auto told = Told();
            ASSERT_EQ(told.size(), 1u);
            EXPECT_THAT(told[0].first, testing::MatchesRegex(moment.told));
            // A second start of the menu shows that the telling itself has struck the entry off.
            Reload();
            EXPECT_THAT(Told(), IsEmpty());
        }
}

TEST_F(UntoldGrants, AnAdvertThatIsEarnedWithoutALineIsPaidOnceThereIsOne) {
    StartInMenu();
    BeginDuel();
    EndDuel(MatchResult::Lose);
    // The results are played on to Rematch, so the duel counts as seen and only the coins are left
    // to tell.
    SkipTo("Rematch");
    Tap("QuitResults");
    const int coins = Inventory().SoftCurrency();
    Tap("Payback/Window/Content/Claim");
    // The failure lasts until Mend, so no attempt gets through before "Try again" is tapped.
    server->Fail("WatchAdRecoverCoins", Fault::LostBefore, TestServer::always);
    WatchAdvert(5.2);
    WaitFor("No connection", 60);
    server->Mend();
    Tap("Try again");
    const auto told = Told();
    EXPECT_EQ(Inventory().SoftCurrency(), coins + FirstArena().Recovery());
    ASSERT_EQ(told.size(), 1u);
    EXPECT_THAT(told[0].first, testing::StartsWith("Some of your coins are back!"));
    TakeErrors();
}

TEST_F(UntoldGrants, WhatHeHasSeenOrLeftByHimselfIsNotToldAgain) {
    // The argument "until" decides how much of the results he sees: Rematch lets them run on,
    // QuitResults leaves as soon as that button is there.
    auto duel = [&](MatchResult result, const char* until) {
        BeginDuel();
        Duel()->LocalPlayerController()->Info->SetIsWinner(result == MatchResult::Win);
        EndDuel(result);
        SkipTo(until);
        Tap("QuitResults");
    };
    const struct {
        const char* name;
        std::function<void()> play;
    } moments[] = {
        {"a free chest", [] { Tap("Free Chest"), EmptyChest(); }},
        {"a chest that is opened at once",
         [] {
             // The first pair of taps starts the opening, the second pair on the same slot opens
             // the chest without the wait.
             for (const char* button : {slot, "Start Opening Button", slot, "Open Now Button"}) Tap(button);
             EmptyChest();
         }},
        {"a chest from the shop",
         [] {
             GoTo("Shop");
             ScrollTo("Chest_Gold/Card");
             Tap("Chest_Gold/Card");
             Tap("Buy Button");
             EmptyChest();
             GoTo("Main");
         }},
        {"a victory", [&] { duel(MatchResult::Win, "Rematch"); }},
        {"a victory that he leaves at once", [&] { duel(MatchResult::Win, "QuitResults"); }},
        {"a defeat that he leaves at once", [&] { duel(MatchResult::Lose, "QuitResults"); }},
        {"a mission that he wins", [] { WinMission(); }},
        {"and once more, without a new star", [] { WinMission(); }},
        {"a mission that he leaves",
         [] {
             BeginMission();
             Tap("Pause");
             Tap("Ways/Leave");
             WaitForMap();
         }},
    };
    StartWith([&](Account& account) {
        account.AddBalance("SC", 10'000);
        account.AddBalance("HC", 10'000);
        account.SetRecord(PlayerDataType::FreeChestData, FreeChestData{2, server->Now()});
        account.SetRecord(PlayerDataType::ChestSlotsData,
                          std::vector<ChestSlotData>{{0, "Chest_Silver", 1, 0}, {1, "", 0, 0}});
    });
    // The moments share one account and run in this order: the second mission win brings no new
    // star because the first one came before it.
    for (const auto& [name, play] : moments) {
        SCOPED_TRACE(name);
        play();
        WaitForMenu();
        WaitUntil([] { return !Sees(notice); }, "the end of what the screen itself has told");
        // Asks the store itself, since a screen may have shown a notice of its own. The reason
        // after << is read only when the check fails, so an empty store is not dereferenced.
        EXPECT_FALSE(Untold::Oldest()) << Untold::Oldest()->Reason;
        WaveAwayOffers();
    }
}

TEST_F(UntoldGrants, ANoticeGivesWayToAPopupThatComesUpByItselfAndIsToldAfterIt) {
    StartInMenu();
    Untold::Note({"CHEST_OPENED", "", {{120, 0, {}}}});
    WaitFor(notice, 3);
    auto surprise = [] {
        UIPopupGroup::Open(std::make_shared<UIQuitGamePopupDM>());
        Wait(0.1);
    };
    surprise();
    EXPECT_FALSE(Sees(notice));
    UIPopupGroup::CloseAll();
    EXPECT_EQ(Told().size(), 1u);

    bool isRead = false;
    // The callback reports that the notice counts as read, which after 1.5 seconds it does when
    // the popup comes up.
    FloatingTextController::Show("+40", {}, [&] { isRead = true; });
    Wait(1.5);  // that is read sooner than it goes by itself
    surprise();
    EXPECT_TRUE(isRead);
    UIPopupGroup::CloseAll();

    FloatingTextController::Show("No connection.");  // nothing tells that again
    surprise();
    EXPECT_TRUE(Sees(notice));
}

TEST_F(UntoldGrants, ANoticeIsToldUntilItHasStoodAsLongAsItsWordsTakeToRead) {
    StartInMenu();
    // Four items besides the coins make a long text, whose reading time is well above the 3
    // seconds of a short one.
    Grant chest{{120, 2, {}}};
    for (const char* id : {"dorrigan", "grumbolt", "Ball_Thundercloud", "PowerUp_DestroyClosestLine"})
        chest.Items.push_back({.ItemId = id, .UsesIncrementedBy = 4});
    Untold::Note({"CHEST_OPENED", "", chest});
    WaitFor(notice, 3);
    // Pushes the chest notice off before it has been read. Told() therefore records the short
    // notice first, for about 3 seconds, and then the chest notice again, for more than 6.
    FloatingTextController::Show("Not yet.");
    const auto told = Told();
    ASSERT_EQ(told.size(), 2u);
    EXPECT_NEAR(told[0].second, 3, 0.5);
    EXPECT_THAT(told[1].first, testing::StartsWith("You opened a chest!"));
    EXPECT_GT(told[1].second, 6);
    EXPECT_THAT(Told(), IsEmpty());

    SCOPED_TRACE("nor has another account anything to do with it, and a damaged list holds nothing up");
    const std::string key = Concat("Untold_", BackendClient::ServerKey(), "_", BackendClient::AccountId());
    // This is not valid JSON: the list is dropped with exactly one logged error, and the menu
    // comes up without a notice.
    Prefs::SetString(key, "[{");
    Reload();
    EXPECT_THAT(Told(), IsEmpty());
    EXPECT_THAT(TakeErrors(), ElementsAre("The kept Untold are damaged: [{"));
}
}  // namespace
