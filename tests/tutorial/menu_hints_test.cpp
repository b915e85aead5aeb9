/*
 * Drives the hints that lead a new player on from the first duel, through a chest lesson and then
 * either a tour of the menu or a walk to an upgrade and an arena. The tests play the game by taps
 * and drags and judge it by the steps done, the page shown and the controls within reach.
 * LeaveResults after WinFirstDuel brings the tour, while ComeBackToMenu in its place brings the
 * walk. The helpers follow the order of the lessons: StartChest, OpenChest, then TakeTour or taps
 * on the walk's frames.
 */
#include <set>
#include "engine/ui/canvas.h"
#include "engine/ui/event_system.h"
#include "engine/ui/rect_transform.h"
#include "platform/stand_ins/person_network.h"
#include "profile/user_profile_inventory.h"
#include "protocol/player/record_keys.h"
#include "screens/tutorial/outgame_tutorial.h"
#include "tests/tutorial/tutorial_test.h"
#include "ui/framework/ui_popup.h"
#include "ui/framework/ui_tivane_menu.h"
#include "ui/kit/lists.h"
#include "ui/localization/localization_service.h"

namespace {
constexpr const char* slot = "Slot Chest Panel(Clone)";
// For taps whose place shouldn't matter, such as those that open a chest or move the tour on.
constexpr Vector2 corner{500, 600};

class MenuHints : public NewPlayerTest {
protected:
    // Goes up when a tutorial starts and down when one ends, so 0 means that whatever began has
    // ended. It counts only in a test that adds both listeners, and they must be there before the
    // launch.
    int running = 0;  // tutorials

    static bool IsDimmed() { return Scenes::FindFirst<OutgameTutorial>(); }
    // Dereferences the menu group and its current type unchecked, so a menu must be there already.
    static std::string Page() {
        return std::string(NameOf(*UITivaneMenuGroup::Instance()->CurrentMenuType()));
    }
    // Goes from right to left, then waits so that Page is asked once the pages are at rest.
    static void Swipe() {
        Drag({450, 500}, {60, 500});
        Wait(0.6);
    }
    void ComeBackToMenu() {
        QuitAndComeBack();
        WaitForMenu();
    }

    static void StartChest() {
        WaitFor("Your first chest!");
        Tap(slot);
        WaitFor("Chests take time");
        Tap("Start Opening Button");
        WaitFor("Just a moment…");
    }
    static void OpenChest() {
        WaitFor("It's ready!");
        Tap(slot);
        WaitUntil([] { return IsDone(chest_opening_screen); }, "the chest's popup");
        OpenShownChest();
    }
    // Gives up after 40 taps without a word, and then it is the tap on Claim that meets the
    // missing button.
    static void OpenShownChest() {
        for (int taps = 0; !Sees("Claim") && taps < 40; ++taps) {
            TapAt(corner);
            Wait(0.5);
        }
        Tap("Claim");
    }
    // Takes the five stops in their fixed order. The place is read once for both taps, so the
    // second lands there even if the first has already moved the tour on.
    static void TakeTour() {
        for (const char* stop : {"Champion", "Chests", "Duels", "Map", "Bar"}) {
            WaitFor(Concat("Tour/", stop, "/Frame"));
            Wait(0.6);
            const Vector2 place = PlaceOf(Find(Concat("Tour/", stop, "/Frame")));
            TapAt(place);
            Wait(0.2);
            TapAt(place);  // a double click leads no further than a click
            EXPECT_EQ(Page(), "UIMainMenuDM") << "what the tour lifts takes no taps";
        }
        EXPECT_TRUE(IsDone(MainMenuFTUEEnd));
    }
    // Tells a real duel from the lesson by two signs: its arena is arena_1 and there is no
    // gameplay tutorial.
    static void ExpectRealDuel() {
        WaitUntil([] { return Duel() && Duel()->IsRunning(); }, "a duel", 30);
        EXPECT_EQ(Duel()->PvpGameInfo()->Arena->Id(), "arena_1");
        EXPECT_FALSE(GameplayController::Tutorial());
    }
    // Quitting on the results is what brings the walk. Ends with the chest claimed and the walk's
    // opening line on the screen.
    void ReachUpgradeWalk() {
        WinFirstDuel();
        ComeBackToMenu();
        StartChest();
        OpenChest();
        WaitFor("New cards!");
    }
};

TEST_F(MenuHints, LeadThroughChestAndTourToARealDuel) {
    SocialNetwork::instance = std::make_shared<PersonNetwork>();
    WinFirstDuel();
    LeaveResults();
    EXPECT_FALSE(UIPopupGroup::IsPopupOpen()) << "nobody is asked to connect before his lessons are over";
    WaitFor("Your first chest!");
    for (const char* dimmed : {"Content/Duel", "PageBar/Shop", "Bar/Settings"})
        EXPECT_FALSE(CanTap(dimmed)) << dimmed;
    // The lesson must hold the page, though the same swipe reaches the shop once no hints are
    // running.
    Swipe();
    EXPECT_EQ(Page(), "UIMainMenuDM");

    StartChest();
    EXPECT_FALSE(CanTap(slot)) << "nobody is led to pay for five seconds";
    OpenChest();
    TakeTour();
    Wait(0.1);
    EXPECT_FALSE(IsDimmed());
    // A Canvas still on the button would mean that the tour hasn't put back what it lifted.
    EXPECT_FALSE(Find("Content/Duel")->Get<Canvas>());
    Tap("Content/Duel");
    Tap("Arena Panel(Clone) (0)");
    ExpectRealDuel();
}

TEST_F(MenuHints, ABubbleHasItsHeightFromTheStart) {
    WinFirstDuel();
    LeaveResults();
    WaitFor("Your first chest!");
    Tap(slot);
    std::set<float> heights;
    // Records the plate's height at each look, besides telling when the bubble is full size. A
    // missing or hidden bubble counts as scale 0 and records nothing. The set keeps equal heights
    // once, so one entry at the end means that the height never changed while the bubble grew.
    auto hasGrown = [&] {
        Object* bubble = Scenes::FindObject("Start chest/Hint/Bubble");
        const float scale = bubble && bubble->IsActive() ? bubble->LocalScale().x : 0;
        if (scale > 0) heights.insert(bubble->FindChild("Plate")->Rect()->Height());
        return scale == 1;
    };
    WaitUntil(hasGrown, "the next bubble");
    EXPECT_EQ(heights.size(), 1u);
}

TEST_F(MenuHints, TheButtonThatTheLastOneNamesTakesTheTap) {
    WinFirstDuel();
    LeaveResults();
    StartChest();
    OpenChest();
    for (const char* stop : {"Your champion", "Free chests", "Tour/Duels/Frame", "Tour/Map/Frame"}) {
        WaitFor(stop);
        Wait(0.6);
        TapAt(corner);
    }
    WaitFor("All the rest is here");
    Wait(0.6);
    // One tap has to do two things here, end the tour and open the arenas. At the earlier stops a
    // tap only moves the tour on.
    Tap("Content/Duel");
    WaitFor("Arena Panel(Clone) (0)");
    EXPECT_TRUE(IsDone(MainMenuFTUEEnd));
    EXPECT_FALSE(IsDimmed());
}

// Restarts with the chest untouched, while it opens, at the tour's second stop and after the tour.
// The third restart takes the tour back to its beginning, as TakeTour waits for the champion
// first.
TEST_F(MenuHints, GoOnWhereTheyWereAfterEveryRestart) {
    WinFirstDuel();
    LeaveResults();
    WaitFor("Your first chest!");
    ComeBackToMenu();
    StartChest();
    ComeBackToMenu();
    OpenChest();
    WaitFor("Your champion");
    Wait(0.6);
    TapAt(corner);
    WaitFor("Free chests");
    ComeBackToMenu();
    TakeTour();
    ComeBackToMenu();
    Wait(0.5);
    EXPECT_FALSE(IsDimmed());
}

TEST_F(MenuHints, GiveWayToAPopupAndEndWithTheirScene) {
    OutgameTutorial::onTutorialStarted.Add(&listener, [&](OutgameTutorial*) { ++running; });
    OutgameTutorial::onTutorialEnded.Add(&listener, [&](OutgameTutorial*) { --running; });
    WinFirstDuel();
    LeaveResults();
    WaitFor("Your first chest!");
    PressKey("Escape");
    Tap("Stay");
    WaitFor("Your first chest!");
    // Holds whether the lesson merely waited under the popup or ended and began again, since the
    // count is starts less ends.
    EXPECT_EQ(running, 1);

    // Set before the reload so that no new tutorial starts. The count of 0 then shows that the old
    // one ended with its scene.
    TutorialController::isSkipped = true;
    Reload();
    EXPECT_EQ(running, 0);
    Swipe();
    EXPECT_EQ(Page(), "UIShopMenuDM");
}

TEST_F(MenuHints, AChestLessonWithoutItsControlEnds) {
    WinFirstDuel();
    LeaveResults();
    WaitFor("Your first chest!");
    // The popup holds the lesson off while its control is taken away. FindObject gives one object
    // at a time, so the renaming goes on until none has the name.
    PressKey("Escape");
    while (Object* panel = Scenes::FindObject(slot)) panel->name = "Other";
    Tap("Stay");
    Tap("Content/Duel");
}

TEST_F(MenuHints, WhoQuitOnTheResultsIsWalkedToAnUpgradeAndADuel) {
    ReachUpgradeWalk();
    Tap("To inventory/Frame");
    WaitFor("To avatar/Frame");
    server->WithAccount(UserProfile::Current()->PlayFabId, [](Account& account) {
        account.SetStatistic(PlayerStatisticName::Trophies, 1000);  // by duels while the chest took its time
    });
    ComeBackToMenu();
    // Begins at the first hint again, although the walk had come as far as the avatar before the
    // restart.
    for (const char* hint : {"To inventory", "To avatar", "To upgrade", "To arenas", "To duel"}) {
        Tap(Concat(hint, "/Frame"));
        TapAt(Input::PointerPosition());  // once too often
    }
    // The second tap on the upgrade's frame must not buy again.
    EXPECT_EQ(server->Count("UpgradeAvatar"), 1);
    ExpectRealDuel();
}

TEST_F(MenuHints, TheWalkWaitsForATapThatLeadsToItsPage) {
    WinFirstDuel();
    ComeBackToMenu();
    StartChest();
    OpenChest();
    while (Page() == "UIMainMenuDM") Drag({450, 500}, {60, 500}, 0.05);  // before the walk begins
    WaitUntil([] { return Sees("To inventory/Frame"); }, "the walk");
    // Must neither turn the page nor use up the hint, which is tapped again below.
    TapAt(PlaceOf(Find("To inventory/Frame")));  // the pages are still moving
    Wait(0.5);
    EXPECT_EQ(Page(), "UIShopMenuDM");
    Tap("To inventory/Frame");
    Tap("To avatar/Frame");
    EXPECT_EQ(Page(), "UIInventoryMenuDM");
}

TEST_F(MenuHints, TheWalkGivesWayToAChestThatWasTappedJustBeforeItAndBeginsAgain) {
    WinFirstDuel();
    ComeBackToMenu();
    StartChest();
    OpenChest();
    // Holds the answer back until the walk has shown its first hint, so that the chest opens in
    // the midst of it.
    server->Delay("ClaimFreeChest", 1);
    Wait(0.2);
    TapAt(PlaceOf(Find("Content/Free Chest")));
    WaitFor("To inventory/Frame");
    WaitFor("Tap to open!");
    OpenShownChest();
    for (const char* hint : {"To inventory", "To avatar", "To upgrade", "To arenas", "To duel"})
        Tap(Concat(hint, "/Frame"));
    ExpectRealDuel();
}

TEST_F(MenuHints, TheWalkEndsWhenTheUpgradeCannotBePaid) {
    ReachUpgradeWalk();
    // What the game believes he has is spent on the server to the last coin, so after the restart
    // nothing is left for the upgrade.
    int coins = UserProfile::Current()->Inventory->SoftCurrency();
    server->WithAccount(UserProfile::Current()->PlayFabId,
                        [&](Account& account) { EXPECT_TRUE(account.Spend("SC", coins)); });
    ComeBackToMenu();
    WaitUntil([] { return IsDone(tutorial_end); }, "the walk's end");
    EXPECT_TRUE(CanTap("PageBar/Shop"));
}

TEST_F(MenuHints, TheWalkEndsAtAnArenaThatDoesNotLetHimIn) {
    ReachUpgradeWalk();
    for (const char* hint : {"To inventory", "To avatar", "To upgrade", "To arenas"})
        Tap(Concat(hint, "/Frame"));
    WaitFor("To duel/Frame");
    // Emptied only once the last hint is up, so that he is turned away at the tap itself.
    UserProfile::Current()->Inventory->SetSoftCurrency(0);  // or the host has raised its fee, or closed it
    Tap("To duel/Frame");
    WaitUntil([] { return IsDone(tutorial_end) && !IsDimmed(); }, "the walk's end");
    EXPECT_FALSE(Duel());
    auto* arenas = Find("Arenas/Content/Strip")->Get<SnapList>();
    Wait(0.3);
    // The arenas must follow the finger again after the walk.
    Drag({450, 500}, {150, 500});
    Wait(1);
    EXPECT_EQ(arenas->Page(), 1);
}

TEST_F(MenuHints, TheWalkLeavesALostConnectionWithinReach) {
    ReachUpgradeWalk();
    Tap("To inventory/Frame");
    Tap("To avatar/Frame");
    // No upgrade request gets through from here on, which brings up the popup with the reload
    // button. The walk's dimming must not cover that button.
    server->Fail("UpgradeAvatar", Fault::LostBefore, TestServer::always);
    Tap("To upgrade/Frame");
    std::string reload = LocalizationService::Instance()->GetFromFile("GUI", "POPUP_LOSTCONNECTION_BUTTON");
    WaitFor(reload, 120);
    Wait(1);
    EXPECT_TRUE(CanTap(reload)) << "under "
                                << EventSystem::ElementsUnder(PlaceOf(Find(reload))).at(0)->Path();
    TakeErrors();
}

// The parameter seeds the random taps, so a run can be repeated with the same ones.
class StrayTaps : public MenuHints, public testing::WithParamInterface<int> {};

// Odd seeds have quit on the results.
TEST_P(StrayTaps, AlwaysFindAWayOn) {
    WinFirstDuel();
    bool walks = GetParam() % 2;
    walks ? ComeBackToMenu() : LeaveResults();
    Random random(GetParam());
    for (int taps = 0; !IsDone(walks ? tutorial_end : MainMenuFTUEEnd); ++taps) {
        // Turns a dead end into a failure that names the last step. There is one to name, as
        // WinFirstDuel has waited for win_screen.
        ASSERT_LT(taps, 1500) << "stuck after " << TutorialController::NameOf(steps.back());
        Vector2 from{float(random.Next(0, 540)), float(random.Next(0, 960))};
        // Taps 0, 7, 14 and so on are sideways drags of up to 300 either way. The others have no
        // length and no duration, which makes them plain taps.
        Drag(from, from + Vector2{taps % 7 ? 0 : float(random.Next(-300, 300)), 0}, taps % 7 ? 0 : 0.1);
        Wait(0.05);
        // A tap while a popup fades may lead away. The hints wait on the main page.
        if (!IsDimmed() && Page() != "UIMainMenuDM" && CanTap("PageBar/Main"))
            TapAt(PlaceOf(Find("PageBar/Main")));
    }
    EXPECT_TRUE(IsDone(chest_opening_screen));
    EXPECT_EQ(IsDone(avatar_upgrade_click), walks);
}
INSTANTIATE_TEST_SUITE_P(, StrayTaps, testing::Values(1, 2));
}  // namespace
