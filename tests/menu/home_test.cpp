// The main page, the HUD and the popups that they open, played by taps.
#include "config/init_data.h"
#include "config/sprites_manager.h"
#include "core/sound/sound_manager.h"
#include "core/store/prefs_keys.h"
#include "engine/app/prefs.h"
#include "engine/scenes/resources.h"
#include "engine/scenes/scene.h"
#include "engine/ui/input_field.h"
#include "match/gameplay_controller.h"
#include "profile/quest/daily_quest_observable.h"
#include "profile/tutorial_controller.h"
#include "profile/user_profile.h"
#include "profile/user_profile_data.h"
#include "profile/user_profile_inventory.h"
#include "protocol/player/record_keys.h"
#include "screens/lives/life_views.h"
#include "screens/main_page/main_menu.h"
#include "screens/menu/outgame_hud.h"
#include "screens/settings/rate_us_popup.h"
#include "testing/game_test.h"
#include "ui/localization/gui_text.h"
#include "ui/localization/localization_service.h"

namespace {
// Shared steps for the tests below. The helpers that change the account need a player who is
// logged in, so StartInMenu comes before them.
class Home : public GameTest {
protected:
    // Looked up anew at each call, so a test can go on using it after a Reload or Relaunch without
    // holding an old reference.
    static UserProfile& Player() { return *UserProfile::Current(); }
    static const GameConfig& Config() { return Resources::FindAsset<InitData>("InitData")->GameConfigs; }
    static void WaitForNoPopup() {
        WaitUntil([] { return !UIPopupGroup::IsPopupOpen(); }, "the popup's end");
    }

    // The change is made on the server's side alone, and the reload then brings it to the client.
    // Whatever a test had open in the menu has to be opened again afterwards.
    void ChangeAccount(const std::function<void(Account&)>& change) {
        server->WithAccount(Player().PlayFabId, change);
        Reload();
    }
    // The bar is shown as over the mission map.
    void SetLives(int lives, double periodsAgo, int bucks) {
        ChangeAccount([&](Account& account) {
            // Balances are reached by spending the surplus: with 5 lives and 3 wanted, 2 are
            // spent. The bucks are spent to nothing first, so that the amount added is the exact
            // balance.
            ASSERT_TRUE(account.Spend("LC", account.Balance("LC") - lives));
            ASSERT_TRUE(account.Spend("HC", account.Balance("HC")));
            account.AddBalance("HC", bucks);
            // Periods become milliseconds: if a life took 600 seconds, 1.4 periods would put the
            // record 840000 ms before the server's present time.
            auto ago = int64_t(periodsAgo * Config().LifeCurrencyReffillRateSeconds * 1000);
            account.SetRecord(PlayerDataType::LifeCurrencyData, LifeCurrencyData{server->Now() - ago});
        });
        // Done after the reload within ChangeAccount, so that it acts on the HUD which the test
        // goes on to use. The two frames let the bar take up its figures before they are read.
        Scenes::FindFirst<UIOutgameHUD>()->FindAllInChildren<UILifeBarPanel>(true).at(0)->object->SetActive(
            true);
        Frames(2);
    }
    // The field has to be empty at each call. A test that types twice thereby also checks that the
    // first text, refused or given up, was cleared away.
    static void TypeName(const std::string& name) {
        Tap("Content/InputField");
        auto* field = Find("Content/InputField")->Get<InputField>();
        EXPECT_EQ(field->GetText(), "");
        field->SetText(name);
    }
};

TEST_F(Home, TheBackKeyClosesPopupsThenGoesHomeThenAsksToQuit) {
    StartInMenu();
    Tap("PageBar/Shop");
    Tap("Bar/Settings");
    WaitFor("Settings Popup/Window");
    PressKey("Escape");
    WaitForNoPopup();
    Wait(0.5);
    // The first press closed the popup alone: the avatar is still out of sight, so the shop is
    // still the page.
    EXPECT_FALSE(Sees("Stage/Avatar"));
    PressKey("Escape");
    WaitFor("Stage/Avatar");
    Wait(0.5);
    PressKey("Escape");
    WaitFor("Leaving?");
    // The question does not yield to the back key: the button "Stay" must still be there to be
    // tapped afterwards.
    PressKey("Escape");
    Tap("Stay");
    WaitForNoPopup();
}

TEST_F(Home, ABadgeTellsOfNewContentForOneVisit) {
    StartInMenu();
    EXPECT_FALSE(Sees("PageBar/Main/Badge")) << "on the very first visit";
    std::string seen = Prefs::GetString(PrefsKeys::LastSeenInitData);
    // Makes the stored record one that never knew "arena_2", so the real data look new at the next
    // load. Both names have seven characters. If the name were missing from the record, find would
    // give npos and replace would throw.
    Prefs::SetString(PrefsKeys::LastSeenInitData, seen.replace(seen.find("arena_2"), 7, "arena_9"));
    Reload();
    WaitFor("PageBar/Main/Badge");
    EXPECT_FALSE(Sees("PageBar/Shop/Badge"));
    // The load before has shown the badge once, and that must be enough to count the content as
    // seen.
    Reload();
    Frames(2);
    EXPECT_FALSE(Sees("PageBar/Main/Badge"));
}

TEST_F(Home, TheReturnButtonStaysOverAMenuThatOpenedDuringASnap) {
    StartInMenu();
    Tap("PageBar/Shop");
    Wait(0.5);
    Tap("PageBar/Main");
    // Called directly and without a wait after the tap, so that the menu opens while the pages are
    // still moving from the shop to the main page.
    Scenes::FindFirst<UIMainMenu>()->OnMultiplayerButtonClick();
    Wait(1);
    EXPECT_FALSE(Sees("Bar/Settings") || Sees("Bar/Profile"));
    Tap("Bar/Return");
    Wait(0.6);
    // Going back has to undo all of it: the two buttons of the bar return, the page takes taps
    // again and the return button is gone.
    EXPECT_TRUE(CanTap("Content/Duel") && CanTap("Bar/Settings") && CanTap("Bar/Profile"));
    EXPECT_FALSE(Sees("Bar/Return"));
}

TEST_F(Home, SwitchesAndNameOutlastARestart) {
    StartInMenu();
    Tap("Bar/Settings");
    for (const char* toggle : {"Sound/Switch", "Music/Switch", "Notifications/Switch"}) Tap(toggle);
    Tap("Window/Close");
    Tap("Bar/Profile");
    Tap("Header/Rename");
    TypeName(" Żó ");  // six bytes and four characters, but two letters
    Tap("Content/Yes");
    // The spaces at the ends do not help a name to its minimum length, nor do the bytes of its
    // letters. The dialog stays open for another try.
    WaitFor("Something went wrong. Please try again.");
    TypeName("Żółw Иван");
    Tap("Content/Yes");
    WaitFor("Header/Name");
    EXPECT_EQ(TextOf("Header/Name"), "Żółw Иван");

    // The name and the switches must come from what was stored, not from objects that were alive
    // before.
    Relaunch();
    WaitForMenu();
    EXPECT_EQ(Player().DisplayName(), "Żółw Иван");
    EXPECT_FALSE(SoundManager::Instance()->Sound());
    EXPECT_FALSE(SoundManager::Instance()->Music());
    // The default is 1, so a setting that was never written would fail here as well.
    EXPECT_EQ(Prefs::GetInt(PrefsKeys::Notifications, 1), 0);
}

TEST_F(Home, TheBackKeyEndsTypingAloneAndLeavesNoThrobberBehind) {
    StartInMenu();
    Tap("Bar/Profile");
    Tap("Header/Rename");
    TypeName("Ada");
    // Ends the typing but not the dialog: the next TypeName still finds the field, and finds it
    // empty.
    PressKey("Escape");
    Wait(0.5);
    TypeName("Ada");
    Tap("Content/Yes");
    // Pressed right after the confirmation, when the answer may still be on its way. The dialog
    // closes all the same.
    PressKey("Escape");
    WaitForNoPopup();
    Tap("Bar/Settings");
    // Long enough for a late throbber to show up. CanTap would then fail, as Sees alone might not.
    Wait(1.5);
    EXPECT_TRUE(CanTap("Sound/Switch"));
}

TEST_F(Home, ADialogWithOneLineIsWrittenAndSentByKeysAlone) {
    StartInMenu();
    Tap("Bar/Profile");
    DoubleTap("Header/Rename", 0.7);
    Wait(0.5);
    // Feeds the keyboard without tapping the field first, unlike TypeName, so the dialog itself
    // has to have put the field in focus.
    auto write = [](const char* text) {
        Input::FeedText(text);
        Wait(0.1);
    };
    write("Al");  // in place of the old name
    PressKey("Return");
    WaitFor("Something went wrong. Please try again.");
    write("an");
    // Another popup now lies above the dialog with "an" written in it. The Return that follows
    // must not send what lies beneath.
    UIPopupGroup::Open(std::make_shared<UIRateUsPopupDM>());
    Wait(1);
    PressKey("Return");
    UIPopupGroup::Close(TypeOf<UIRateUsPopupDM>());
    WaitFor("Content/InputField");
    // Neither the name that was too short nor the Return pressed under the other popup may have
    // reached the server.
    EXPECT_EQ(server->Count("UpdateDisplayName"), 0);

    Wait(0.5);
    // The name is "Alan" in the end and not "anAlan", so the new text has to take the place of
    // what was left in the field.
    write("Alan");
    PressKey("Return");
    // The second Return comes while the first is being dealt with, and the count below allows one
    // call for both.
    PressKey("Return");
    WaitUntil([] { return !Sees("Content/InputField"); }, "the dialog's end");
    EXPECT_EQ(server->Count("UpdateDisplayName"), 1);
    EXPECT_EQ(TextOf("Header/Name"), "Alan");

    Tap("Header/Rename");
    Wait(0.5);
    // Here one press closes the dialog, since nothing has been typed. In the test before, the
    // first press went to the typing.
    PressKey("Escape");
    WaitForNoPopup();
}

TEST_F(Home, WhoEndsTheTutorialByOptionNeverMeetsIt) {
    TutorialController::endsAtLogin = true;
    StartInMenu();
    // Both flags are static and would outlive the relaunch. Cleared here, they cannot be what
    // keeps the tutorial away at the second start, and they do not leak into other tests.
    TutorialController::endsAtLogin = TutorialController::isSkipped = false;
    Relaunch();
    WaitForMenu();
    EXPECT_FALSE(GameplayController::Tutorial());
}

TEST_F(Home, AQuestsPrizeIsClaimedOnceAndATaskExchangedOnce) {
    StartInMenu();
    // The quest arrives some time after the menu, and the copy below would fail without it.
    WaitUntil([] { return Player().Data->DailyQuest.has_value(); }, "a quest");
    DailyQuest quest = *Player().Data->DailyQuest;
    EXPECT_FALSE(Sees("Quest/Badge"));
    // Equal targets make the figures below easy to follow: the first task stands at 4 of 5, the
    // second at 5 of 5, which is done and earns the first prize.
    for (DailySubquest& task : quest.Subquests) task.Target = 5;
    quest.Subquests[0].Progress = 4;
    quest.Subquests[1].Progress = 5;
    ChangeAccount([&](Account& account) { account.SetRecord(PlayerDataType::DailyQuest, quest); });
    WaitFor("Quest/Badge");
    int coins = Player().Inventory->SoftCurrency();

    // Keeps the claim under way for a second, so that the next tap falls on a button whose call
    // has not been answered.
    server->Delay("ClaimDailyQuestReward", 1);
    Tap("Content/Quest");
    Tap("Running/Claim");
    WaitFor("Claim/Spinner");
    // Taps the spot itself, whatever the button's state. One claim on the server and one prize in
    // coins must be the result of both taps.
    TapAt(PlaceOf(Find("Running/Claim")));
    WaitFor("Prize(Clone)/Claimed");
    WaitFor("Coins/Coin(Clone)");
    EXPECT_EQ(server->Count("ClaimDailyQuestReward"), 1);
    EXPECT_EQ(Player().Inventory->SoftCurrency(), coins + quest.Prizes[0].Amount);
    EXPECT_FALSE(Sees("Quest/Badge"));

    std::vector<bool> canExchange;
    for (Object* task : Find("Running/Tasks")->Children())
        canExchange.push_back(task->FindChild("Exchange")->IsActive());
    EXPECT_THAT(canExchange, testing::ElementsAre(true, false, true)) << "the second one is done";
    // Changes the server's record alone, so the client goes on showing its old figure.
    // countForFirst also has the client fetch the quest.
    auto countForFirstOnServer = [&](int progress) {  // as a duel does whose end came late
        quest = *Player().Data->DailyQuest;
        quest.Subquests[0].Progress = progress;
        server->WithAccount(Player().PlayFabId,
                            [&](Account& account) { account.SetRecord(PlayerDataType::DailyQuest, quest); });
    };
    auto countForFirst = [&](int progress) {
        countForFirstOnServer(progress);
        DailyQuestObservable::GetNewDailyQuest();
    };
    Tap("Task(Clone)/Exchange");  // 4 of 5 would be lost
    Tap("Keep it");
    Tap("Task(Clone)/Exchange");
    WaitFor("Swap this task?");
    // The task is finished while the question is still open. The question must give way to the
    // list, with nothing sent to the server.
    countForFirst(5);
    WaitFor("Running/Tasks");
    EXPECT_EQ(server->Count("RerollDailySubquest"), 0);

    // Back to 0 of 5 on both sides, so that the next exchange has nothing to lose in the client's
    // eyes and asks no question.
    countForFirst(0);
    WaitUntil([] { return Player().Data->DailyQuest->Subquests[0].Progress == 0; }, "the quest");
    Frames(2);
    // The button called "No" is the one that carries out the exchange.
    const char *swap = "ExchangeTask/Window/Content/No", *refusal = "Something went wrong. Please try again.";
    // The client believes 0 and the server knows 3. The exchange goes out unasked, is refused, and
    // the list then shows 3/5: the first of the three calls counted below.
    countForFirstOnServer(3);
    Tap("Task(Clone)/Exchange");
    WaitFor("3/5");
    WaitFor(refusal);
    WaitUntil([&] { return !Sees(refusal); });
    Tap("Task(Clone)/Exchange");
    WaitFor(swap);
    // The question was put at 3 of 5, but the progress is 4 by the time it is answered. The server
    // refuses this second call too, though the client has already learnt of the 4.
    countForFirst(4);
    WaitUntil([] { return Player().Data->DailyQuest->Subquests[0].Progress == 4; }, "the quest");
    Tap(swap);
    WaitFor(refusal);
    Tap("Task(Clone)/Exchange");
    // Now the player has seen the true cost. The double tap adds one call, which makes three in
    // all.
    DoubleTap(swap);
    WaitUntil([] { return Player().Data->DailyQuest->RerollUsed; }, "the exchange");
    WaitFor("Running/Tasks");
    EXPECT_EQ(server->Count("RerollDailySubquest"), 3) << "he had not seen yet what the first two would cost";
    EXPECT_FALSE(Sees("Task(Clone)/Exchange") || Sees("4/5"));
}

TEST_F(Home, AHastyFingerClaimsAQuestsPrizeAndHearsNoRefusal) {
    StartInMenu();
    WaitUntil([] { return Player().Data->DailyQuest.has_value(); }, "a quest");
    DailyQuest quest = *Player().Data->DailyQuest;
    quest.Subquests[0].Progress = quest.Subquests[0].Target;
    const std::string refusal = "Not available right now";
    // The pauses place the second tap at different moments of the claim and of what it shows, so
    // that no single timing is favoured.
    for (double pause : {0.25, 0.6, 0.9}) {
        SCOPED_TRACE(pause);
        // Writes the claimable quest back in each round, since the round before has claimed it.
        ChangeAccount([&](Account& account) { account.SetRecord(PlayerDataType::DailyQuest, quest); });
        Tap("Content/Quest");
        DoubleTap("Running/Claim", pause);
        WaitFor("Prize(Clone)/Claimed");
        Wait(0.2);
        EXPECT_FALSE(Sees(refusal));
    }
    Wait(1);
    // The counterpart of the loop: a tap after a pause does bring the refusal, so its absence
    // above is not due to a notice that never comes.
    Tap("Running/Claim");  // calmly
    WaitFor(refusal);
}

TEST_F(Home, TheQuestsButtonAsksToClaimOnceDuelsCountForNothing) {
    StartInMenu();
    WaitUntil([] { return Player().Data->DailyQuest.has_value(); }, "a quest");
    DailyQuest quest = *Player().Data->DailyQuest;
    quest.Subquests[1].Progress = quest.Subquests[1].Target;
    ChangeAccount([&](Account& account) { account.SetRecord(PlayerDataType::DailyQuest, quest); });
    WaitFor("Quest/Badge");
    EXPECT_EQ(TextOf("Content/Quest/Label"), "Quest");
    // Moves the clock on by the quest's whole length, so its time is up while the prize is still
    // unclaimed. Until then the label has to stay "Quest", even with the badge on.
    DateTime::SetClock(DateTime::UtcNow() + TimeSpan::Hours(quest.Length), {});
    Wait(1);
    EXPECT_EQ(TextOf("Content/Quest/Label"), "Claim");
}

TEST_F(Home, LivesComeBackWithTimeUpToTheLimit) {
    StartInMenu();
    int limit = Config().LifeCurrencyLimit;
    // Each case starts two lives short. Half a period gives none, 1.4 periods give one, as only
    // whole periods count, and nine periods stop at the limit instead of going past it.
    struct Case {
        double periodsAgo;
        int lives;
    } cases[] = {{0.5, limit - 2}, {1.4, limit - 1}, {9, limit}};
    for (auto [periodsAgo, lives] : cases) {
        SetLives(limit - 2, periodsAgo, 0);
        EXPECT_EQ(TextOf("Lives/Icon/Amount"), std::to_string(lives)) << periodsAgo;
        EXPECT_EQ(Sees("Lives/Full"), lives == limit) << periodsAgo;
        EXPECT_EQ(Sees("Lives/Plus"), lives < limit) << periodsAgo;
    }
    // With all lives there, as the last case left them, the bar has nothing to sell.
    Tap("Hud/Lives");
    EXPECT_FALSE(UIPopupGroup::IsPopupOpen());
}

TEST_F(Home, LivesAreBoughtOnceAndSilenceClosesNothing) {
    StartInMenu();
    int limit = Config().LifeCurrencyLimit, price = Config().LifeCurrencyHCCost;
    // Nought periods ago, so no refill mixes with the purchase. The money would pay for three
    // lives, of which one is bought: 3 prices become 2, and the lives go from limit - 2 to limit -
    // 1.
    SetLives(limit - 2, 0, 3 * price);
    server->Delay("BuyExtraLife", 1);
    Tap("Hud/Lives");
    WaitFor("+2");
    Tap("Offer(Clone)/Buy");
    // Falls within the second that the server takes to answer, and must not buy another life.
    TapAt(PlaceOf(Find("Offer(Clone)/Buy")));
    WaitForNoPopup();
    EXPECT_EQ(server->Count("BuyExtraLife"), 1);
    EXPECT_EQ(Player().Inventory->HardCurrency(), 2 * price);
    EXPECT_EQ(TextOf("Lives/Icon/Amount"), std::to_string(limit - 1));

    server->Mend();
    server->Fail("BuyExtraLife", Fault::ErrorBefore, TestServer::always);
    Tap("Hud/Lives");
    WaitFor("+1");
    // One life is missing now, so the offer of two has to be gone.
    EXPECT_FALSE(Sees("+2"));
    Tap("Offer(Clone)/Buy");
    WaitFor("No connection", 60);
    // The failure must leave the popup in place with its way to try again, and the money
    // untouched.
    Wait(1);
    EXPECT_TRUE(CanTap("Try again"));
    EXPECT_EQ(Player().Inventory->HardCurrency(), 2 * price);
    TakeErrors();  // of the failed call
}

TEST_F(Home, AnOfferThatARefillHasOvertakenBuysWhatIsStillMissing) {
    StartInMenu();
    int limit = Config().LifeCurrencyLimit, price = Config().LifeCurrencyHCCost;
    // Three lives are missing and the next is due in 0.005 of a period, so it arrives while the
    // offer of three is on view.
    SetLives(limit - 3, 0.995, 3 * price);
    Tap("Hud/Lives");
    WaitFor("+3");
    // Waits out that rest and a second more. The missing lives fall from three to two.
    Wait(0.005 * Config().LifeCurrencyReffillRateSeconds + 1);
    ASSERT_EQ(Player().Inventory->LifeCurrency(), limit - 2);
    // Climbs two levels from the label to its offer and takes the button from there, since several
    // offers have a button of that name.
    TapAt(PlaceOf(Find("+3")->Parent()->Parent()->FindChild("Buy")));
    WaitForNoPopup();
    EXPECT_EQ(Player().Inventory->LifeCurrency(), limit);
    // Two lives were bought and not the three on the label: 3 prices less 2 leave 1.
    EXPECT_EQ(Player().Inventory->HardCurrency(), price);
    TakeErrors();  // the call reports its figures as one
}

TEST_F(Home, TheProfileListsTheLastSevenDuelsButNoTutorial) {
    StartInMenu();
    // Written straight into the client's data, without the server. Duel 9 is the tutorial and
    // drops out, so the rows begin with 8 and go back to 2, past duel 7, whose arena is unknown.
    auto& duels = Player().Data->GameQueue;
    for (int i = 0; i < 10; ++i)
        duels.push_back({.MatchResult = i == 8 ? MatchResult::Win : MatchResult::Lose,
                         .ArenaId = i == 9   ? "arena_tutorial"
                                    : i == 7 ? "arena_gone"
                                             : "arena_1",
                         .RankChange = -12,
                         .OpponentInfo = {.DisplayName = "<size=300>Rival " + std::to_string(i)},
                         .OpponentRankChange = i == 8 ? std::optional(0) : std::nullopt});
    Tap("Bar/Profile");
    WaitFor(Player().PlayFabId);
    Tap("Tabs/Duels");
    // The opening bracket is escaped, so that a name cannot set its own text size.
    WaitFor("<lt>size=300>Rival 8");
    EXPECT_FALSE(Sees(Player().PlayFabId));
    EXPECT_EQ(Find("View/Duels")->Children().size(), 7u + 1);  // and the line for none
    EXPECT_EQ(TextOf("Duel Row(Clone)/Opponent"), "<lt>size=300>Rival 8");
    // The record of this win says -12 as the others do, so the gain on view is not simply that
    // field. The -12 sought below belongs to the lost duels.
    EXPECT_EQ(TextOf("Duel Row(Clone)/Player Change"), "+20");
    EXPECT_EQ(TextOf("Duel Row(Clone)/Opponent Change"), "0") << "he had none to lose";
    EXPECT_TRUE(Sees("-12"));
    EXPECT_EQ(TextOf("Duel Row(Clone)/Arena"), "Backyard");
}

TEST_F(Home, TheAnswerToRateUsSetsItsPause) {
    StartInMenu();
    for (auto [button, hours] : {std::pair{"Content/Later", 71}, {"Content/No", 167}}) {
        UIPopupGroup::Open(std::make_shared<UIRateUsPopupDM>());
        Tap(button);
        WaitForNoPopup();
        // The time is stored as text in milliseconds, and 3.6e6 of them make an hour. The
        // tolerance is six minutes.
        EXPECT_NEAR(double(std::stoll(Prefs::GetString(PrefsKeys::RateUsShowTime)) - server->Now()) / 3.6e6,
                    hours, 0.1);
    }
}

TEST_F(Home, HelpAndPrivacyHaveAPageInBothLanguages) {
    StartInMenu();
    Tap("Bar/Settings");
    // English comes last, so that it is the language in force when the test ends.
    for (const char* language : {"pl", "en"}) {
        LocalizationService::Instance()->SetLanguage(language);
        for (const char* button : {"Content/Support", "Content/Privacy"}) {
            Tap(button);
            Wait(0.3);
            EXPECT_TRUE(Sees(NoticeText("FT_IN_BROWSER")));
        }
    }
}

TEST_F(Home, EveryTaskHasAPictureAndANameInBothLanguages) {
    StartInMenu();
    for (const char* language : {"pl", "en"}) {
        LocalizationService::Instance()->SetLanguage(language);
        // One id serves twice, as in "Quest.PlayXTimes.Name" and as the sprite's name. A new kind
        // of task belongs in this list.
        for (std::string id :
             {"WinXTimes", "WinXTimesRow", "WinXTimesStarterBall", "WinXTimesDifferentArenas", "PlayXTimes",
              "CollectCoinsXTimes", "DestroyXBlocks", "CollectXPluses"}) {
            EXPECT_NE(LocalizationService::Instance()->Get("Quest." + id + ".Name"), "") << id;
            EXPECT_TRUE(SpritesManager::GetSprite(id)) << id;
        }
    }
}
}  // namespace
