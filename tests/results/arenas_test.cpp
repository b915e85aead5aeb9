/*
 * Plays through the strip of arena cards in the running menu, with taps and drags as a player
 * makes them. The tests start the menu, often with a changed account, open the arenas and then
 * check what is on screen, which ball is selected and what the server was asked. Some go on into a
 * duel and come back by the results. Waits between the gestures matter, since the strip has to
 * come to rest and messages have to fade before the next check means anything.
 */
#include "backend/match_reports.h"
#include "config/arena_set.h"
#include "engine/app/prefs.h"
#include "engine/scenes/resources.h"
#include "profile/items/item_kinds.h"
#include "profile/screen_requests.h"
#include "profile/user_profile_data.h"
#include "profile/user_profile_settings.h"
#include "profile/user_profile_statistics.h"
#include "protocol/functions/duels.h"
#include "pvp/duel_entry.h"
#include "screens/payback/ui_payback_popup.h"
#include "testing/host.h"
#include "tests/results/around_duels_test.h"

namespace {
using Arenas = AroundDuels;
constexpr const char* secondCard = "Arena Panel(Clone) (1)/Body";

std::string SelectedBall() { return UserProfile::Current()->Inventory->GetCurrentlySelectedBall()->ItemId(); }
bool IsInMenu() { return GameStateManager::CurrentType() == GameStateType::MainMenu; }

TEST_F(Arenas, ANewPlayerEntersOnlyTheFirstAndOnlyWithItsFee) {
    StartInMenu();
    OpenArenas();
    EXPECT_TRUE(Sees("Next arena: Toy Harbour"));
    EXPECT_TRUE(Sees("<sprite=3>0/60"));
    EXPECT_FALSE(Sees("BallChooser/Next"));
    // With the first card at x = 500 in a view 1000 wide, aside is 450, so the tap lands at 950,
    // on the edge of the next card. Dragging by the same distance brings that card to the middle.
    Vector2 middle = PlaceOf(Find(firstCard)), aside{middle.x * 0.9f, 0};
    TapAt(middle + aside);  // the next card's edge
    Wait(0.5);
    EXPECT_FALSE(Sees("Win more trophies to enter this arena."));

    Drag(middle, middle - aside);
    Wait(1);
    Tap(secondCard);
    WaitFor("Win more trophies to enter this arena.");
    Drag(middle, middle + aside);
    Wait(1);
    // One coin short of the fee, and below exactly the fee, to catch a comparison that is off by
    // one.
    Inventory().SetSoftCurrency(FirstArena().EntryFee() - 1);
    Tap(firstCard);
    WaitFor("You can't afford this yet.");
    EXPECT_TRUE(IsInMenu());

    Inventory().SetSoftCurrency(FirstArena().EntryFee());
    int changes = 0;
    GameStateManager::Instance()->onStateChange.Add(&listener,
                                                    [&](GameStateType, GameStateType) { ++changes; });
    Vector2 place = PlaceOf(Find(firstCard));
    Wait(1);  // since the last tap there
    // Two taps in a row on a card that opens must lead to one change of state, not two.
    TapAt(place), TapAt(place);
    WaitFor("Search/Stage/Title");
    EXPECT_EQ(TextOf("Search/Stage/Title"), "Backyard");
    EXPECT_EQ(changes, 1);
}

TEST_F(Arenas, ACardTakesTheFirstTapThatDoesNotStopTheStrip) {
    StartInMenu();
    OpenArenas();
    Wait(1);
    const Vector2 middle = PlaceOf(Find(firstCard)), aside{middle.x * 0.9f, 0};
    // Short pauses after a quick drag, when a tap could still be mistaken for one that stops the
    // strip.
    for (double pause : {0.3, 0.35}) {
        Drag(middle, middle - aside, 0.15);
        Wait(pause);
        TapAt(middle);
        Wait(0.1);
        EXPECT_TRUE(Sees("Win more trophies to enter this arena.")) << pause;
        // The message must be gone before the second round, or it would pass on the first one's
        // message.
        Wait(3);
        Drag(middle, middle + aside);
        Wait(1);
    }
}

// He taps the next card's edge, which does nothing, pulls it to the middle, and taps it until it opens.
TEST_F(Arenas, ACardOpensAsSoonAsItStandsInTheMiddle) {
    StartInMenu();
    UserProfile::Current()->Data->UpdateArenaProgress({.Id = "arena_2", .Unlocked = true});
    OpenArenas();
    Wait(1);
    const Vector2 middle = PlaceOf(Find(firstCard)), aside{middle.x * 0.9f, 0};
    TapAt(middle + aside);
    Drag(middle, middle - aside, 0.15);
    // The loop gives up after 2 seconds, so a card that never opens fails the check for half a
    // second instead of hanging the test.
    const double start = Time::SinceStart();
    while (IsInMenu() && !GameStateManager::IsChanging() && Time::SinceStart() < start + 2) TapAt(middle);
    EXPECT_LT(Time::SinceStart(), start + 0.5);
    WaitFor("Search/Stage/Title");
    EXPECT_EQ(TextOf("Search/Stage/Title"), "Toy Harbour");
}

TEST_F(Arenas, TheStripGoesToANewArenaWhichOpensOnce) {
    StartInMenu();
    ArenaSet& arenas = *Resources::FindAsset<ArenaSet>("ArenaSet");
    UserProfile& profile = *UserProfile::Current();
    profile.Statistics->SetTrophies(70);
    const int goal = arenas.Items[1]->MaxTrophies();
    // Ten points past the goal; the card must still show goal/goal and not more than is asked for.
    profile.Data->UpdateArenaProgress({.Id = "arena_2", .Unlocked = true, .RankingPoints = goal + 10});
    // The first opening shows the lock and then removes it, the second shows none from the start.
    for (bool isNew : {true, false}) {
        OpenArenas();
        EXPECT_EQ(Sees(Concat(secondCard, "/Locked")), isNew);
        Wait(1.5);
        EXPECT_FALSE(Sees(Concat(secondCard, "/Locked")));
        EXPECT_TRUE(Sees(Concat("<sprite=3>70/", arenas.Items[2]->UnlockAtRating())));
        EXPECT_TRUE(Sees(Concat("<sprite=3>", goal, "/", goal)));
        // Closed after the first round only, since the tap below needs the strip open.
        if (isNew) PressKey("Escape"), Wait(1);
    }
    Tap(secondCard);
    EXPECT_EQ(arenas.SelectedArena()->Id(), "arena_2");
}

TEST_F(Arenas, TheChooserSelectsWhatItShowsAndSellsWhatHasRunOut) {
    StartWith([](Account& account) {
        account.AddItem("Ball_Button", 3);
        account.AddItem("Ball_Sunspark", 3);  // for higher arenas
        SetBalance(account, "HC", 9);
    });
    // The history alone brings Ball_Marble into the chooser, although he owns none.
    UserProfile::Current()->Settings->AddToBallHistory("Ball_Marble", 1);
    OpenArenas();
    // The third step shows Ball_Marble, but the selection stays on Ball_White, for a ball that has
    // run out is not selected.
    std::pair<const char*, const char*> steps[] = {
        {"Previous", "Ball_Button"}, {"Next", "Ball_White"}, {"Next", "Ball_White"}};  // the last has run out
    for (auto [button, ball] : steps) {
        Tap(Concat("BallChooser/", button));
        EXPECT_EQ(SelectedBall(), ball);
    }
    Tap(firstCard);
    WaitFor("You have run out of these balls.");
    EXPECT_TRUE(IsInMenu());

    // The purchase takes all 9 bucks, and only now does the ball become the selected and
    // remembered one.
    Tap("BallChooser/Buy");
    WaitFor("9 left, one per duel");
    EXPECT_EQ(Inventory().HardCurrency(), 0);
    EXPECT_EQ(SelectedBall(), "Ball_Marble");
    EXPECT_EQ(Prefs::GetString("SelectedBall1"), "Ball_Marble");
}

TEST_F(Arenas, WithoutAnOpenOneThereIsNoBallToChoose) {
    StartInMenu();
    Host host;
    for (size_t which = 0; which < 5; ++which)
        host.ChangeArena(
            *server, [](ArenaData& arena) { arena.IsEnabled = false; }, which);
    // The game has read its arenas already, so it has to load again to see them disabled.
    Reload();
    OpenArenas();
    EXPECT_FALSE(Sees(firstCard));
    EXPECT_FALSE(Sees("BallChooser"));
}

// What he has chosen for arenas of a tier is offered there, and elsewhere the ball that he has. It is his
// only once he plays.
TEST_F(Arenas, ALookAtThemChangesNoBall) {
    StartWith([](Account& account) {
        account.AddItem("Ball_Marble", 3), account.AddItem("Ball_Button", 3);
        account.SetStatistic(PlayerStatisticName::Trophies, 70);
    });
    UserProfile::Current()->Data->UpdateArenaProgress({.Id = "arena_2", .Unlocked = true});
    // With nothing remembered the selected ball is offered; otherwise the remembered one.
    const std::pair<const char*, const char*> offers[] = {{"", "Marble"}, {"Ball_Button", "Button"}};
    for (auto [remembered, offered] : offers) {
        SCOPED_TRACE(offered);
        dynamic_cast<BallItem&>(*Inventory().GetOwnedItemByItemId("Ball_Marble")).Select();
        Prefs::SetString("SelectedBall2", remembered);
        OpenArenas();
        Wait(1);
        EXPECT_EQ(TextOf("BallChooser/Header/Label"), offered);
        // Neither the selection nor the remembered ball may change by opening and closing the
        // strip.
        EXPECT_EQ(SelectedBall(), "Ball_Marble");
        EXPECT_EQ(Prefs::GetString("SelectedBall2"), remembered);
        PressKey("Escape");
        Wait(1);
    }
    OpenArenas();
    Wait(1);
    // The last round left Ball_Button remembered for this tier, and entering the arena makes it
    // the selection.
    Tap(secondCard);
    EXPECT_EQ(SelectedBall(), "Ball_Button");
}

// A look at the chooser must leave him a ball to play, for a friend may challenge him then.
TEST_F(Arenas, AUsedUpBallIsOfferedOnlyIfItIsSoldAndNeverSelected) {
    StartWith(
        [](Account& account) { account.AddItem("Ball_Marble", 1), account.AddItem("Ball_Pumpkin", 1); });
    // Both balls are owned once and used up by one duel, but only Ball_Marble can be bought again.
    for (auto [ball, isSold] : {std::pair("Ball_Marble", true), {"Ball_Pumpkin", false}}) {
        SCOPED_TRACE(ball);
        OpenArenas();
        // Steps on until the wanted ball is selected; the limit of three keeps a missing one from
        // looping forever.
        for (int taps = 0; taps < 3 && SelectedBall() != ball; ++taps) Tap("BallChooser/Next");
        Tap(firstCard);
        SkipTo("Match/Player");
        Skip(1.5);
        EndDuel(MatchResult::Lose);
        SkipTo("Results/Rematch");
        Tap("Results/Rematch");
        // The rematch finds the ball gone and asks for another, with the buy button only where the
        // ball is sold.
        WaitFor("Take this ball");
        EXPECT_EQ(Sees("BallChooser/Buy"), isSold);
        Tap("QuitResults");
        WaitForMenu();
        UIPopupGroup::CloseAll();

        OpenArenas();
        EXPECT_EQ(Sees("BallChooser/Buy"), isSold);
        EXPECT_EQ(SelectedBall(), "Ball_White");
        PressKey("Escape");
        Wait(1);
    }
}

// Nobody who has played his last ball is kept from a duel, or declines his friends.
TEST_F(Arenas, TheDefaultBallStandsInForOneThatIsUsedUp) {
    StartWith([](Account& account) { account.AddItem("Ball_Marble", 1); });
    dynamic_cast<BallItem&>(*Inventory().GetOwnedItemByItemId("Ball_Marble")).Select();
    // A chest brings the ball again, so it stands there twice.
    Inventory().AddChestRewardItems({{.ItemId = "Ball_Marble", .RemainingUses = 1}});
    Inventory().TryUseItemFromInventory("Ball_Marble", 1);
    for (bool isAfterRestart : {false, true}) {
        SCOPED_TRACE(isAfterRestart);
        if (isAfterRestart) {
            // The ball was used up in the game alone, so the account has to lose it too before the
            // reload.
            server->WithAccount(UserProfile::Current()->PlayFabId,
                                [](Account& account) { account.AddItem("Ball_Marble", -1); });
            Reload();
        }
        EXPECT_EQ(SelectedBall(), "Ball_White");
        EXPECT_TRUE(CheckDuelEntry(*UserProfile::Current(),
                                   *Resources::FindAsset<ArenaSet>("ArenaSet")->GetAffordableArena(0)));
    }
}

TEST_F(Arenas, BallsThatCannotBePaidAskForBucks) {
    StartWith([](Account& account) {
        // One buck short of the price of 9 that the popup is told.
        SetBalance(account, "HC", 8);
        SetBalance(account, "SC", 5000);
    });
    UserProfile::Current()->Settings->AddToBallHistory("Ball_Marble", 1);
    int price = 0;
    ScreenRequests::onOpenNotEnoughBucks.Add(&listener, [&](int bucks) { price = bucks; });
    OpenArenas();
    Tap("BallChooser/Next");
    // Taken before the popup opens, as the second tap has to land on the same spot with the popup
    // on top. It must neither close the popup nor buy anything in it.
    const Vector2 place = PlaceOf(Find("BallChooser/Buy"));
    Tap("BallChooser/Buy");
    EXPECT_EQ(price, 9);
    EXPECT_EQ(server->Count("BuyBalls"), 0);
    Wait(1);
    TapAt(place);  // once more, and calmly
    Wait(1);
    EXPECT_TRUE(Sees("NotEnoughBucks/Window"));
    EXPECT_EQ(server->Count("PurchaseItem"), 0);
}

TEST_F(Arenas, ThePaybackPaysWhatTheServerSaysAndOnlyOnce) {
    StartInMenu();
    BeginDuel();
    EndDuel(MatchResult::Lose);
    Tap("QuitResults");
    WaitForMenu();
    int coins = Inventory().SoftCurrency();
    // The second round sends the same kind of claim for a loss that is already paid, and the
    // server turns it down.
    for (bool isPaid : {true, false}) {
        Prefs::Delete("RecoveryAdTime");
        UIPopupGroup::CloseAll();
        auto offer = std::make_shared<UIPaybackPopupDM>();
        // A made up amount: the popup shows it, but the balance must grow by the arena's own
        // recovery.
        offer->CoinsRecovered = 999;
        UIPopupGroup::Open(offer);
        WaitFor("<sprite=0>999");
        MatchReports::Keep(offer->ReportId, cloud::WatchAdRecoverCoins());  // as after the advert
        Scenes::FindFirst<UIPaybackPopup>()->SendRecoverCoinsRequest();
        WaitUntil([] { return !UIPopupGroup::IsPopupOpen(); });
        // Holds in both rounds, as coins was noted before the first: the second payment adds
        // nothing.
        EXPECT_EQ(Inventory().SoftCurrency(), coins + FirstArena().Recovery());
        EXPECT_EQ(Prefs::Has("RecoveryAdTime"), isPaid);
        Wait(0.5);
        EXPECT_EQ(Sees("Something went wrong. Please try again."), !isPaid);
    }
    EXPECT_THAT(TakeErrors(), testing::ElementsAre("[WatchAdRecoverCoins] Response ERROR"));
}
}  // namespace
