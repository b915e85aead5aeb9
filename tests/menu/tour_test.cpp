// The menus as a whole: all that a player does between two duels, and what a restless one does.
#include "base/random.h"
#include "core/sound/sound_manager.h"
#include "engine/ui/event_system.h"
#include "engine/ui/image.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text.h"
#include "profile/items/base_item_set.h"
#include "profile/user_profile_data.h"
#include "protocol/player/record_keys.h"
#include "testing/menu_driver.h"
#include "tests/results/around_duels_test.h"
#include "ui/elements/interactable_element.h"
#include "ui/framework/loading_throbber.h"
#include "ui/framework/ui_popup.h"

namespace {
// The names carry "(Clone)" because the panels are instantiated from prefabs while the game runs.
constexpr const char* slot = "Slot Chest Panel(Clone)";
constexpr const char* sandrel = "Avatar Panel(Clone) (sandrel)/Card";
constexpr const char* bubble = "Ball Panel(Clone) (Ball_Bubble)/Card";

// Joins the duel and menu helpers and adds a well-off player, a full reading of the pages and a
// comparison of both sides' money.
class Tour : public AroundDuels, public MenuDriver {
protected:
    static UserProfile& Player() { return *UserProfile::Current(); }

    // With money, a full brick chest and a task done: these would take many duels.
    void StartWellOff(const std::function<void(Account&)>& more = [](Account&) {}) {
        // The quest must have arrived before it can be copied, changed and written back. The
        // caller's own changes run last and so can override those made here, and the reload then
        // shows all of it to the client.
        StartInMenu();
        WaitUntil([] { return Player().Data->DailyQuest.has_value(); }, "a quest");
        DailyQuest quest = *Player().Data->DailyQuest;
        quest.Subquests[0].Progress = quest.Subquests[0].Target;
        server->WithAccount(Player().PlayFabId, [&](Account& account) {
            SetBalance(account, "HC", 500);
            account.SetRecord(PlayerDataType::BrickChestData, BrickChestData{500, 0});
            account.SetRecord(PlayerDataType::FreeChestData, FreeChestData{1, server->Now()});
            account.SetRecord(PlayerDataType::DailyQuest, quest);
            more(account);
        });
        Reload();
    }

    // All that the pages tell of the player's belongings.
    static std::vector<std::string> LookAround() {
        // Gathers the texts in a fixed order, so that two readings can be compared as lists. It
        // starts from the main page by itself but needs at least one duel in the profile, as it
        // waits for a duel's row.
        std::vector<std::string> seen;
        auto read = [&](std::string_view place) {
            WaitFor(place);
            for (Text* text : Find(place)->FindAllInChildren<Text>()) seen.push_back(text->GetText());
        };
        GoTo("Main");
        for (const char* place : {"Bar/Coins", "Bar/Bucks", "Stage/Avatar", "Content/Quest"}) read(place);
        // A state that is not seen leaves an empty entry instead of none, which keeps the later
        // entries in step and the difference easy to find.
        for (const char* state : {"Filled", "Free Chest/None", "Brick Chest/Waiting"})
            seen.push_back(Sees(state) ? state : "");
        Tap("Bar/Profile");
        read("Header");
        read("View/Figures");
        Tap("Tabs/Duels");
        read("Duel Row(Clone)");
        Tap("Window/Close");
        GoTo("Shop");
        seen.push_back(Sees("Special offer") ? "an offer" : "");
        GoTo("Inventory");
        // Goes through the tabs whether they are open or not. Texts right under "New" are left
        // out, since such marks may vanish by being looked at.
        for (Object* tab : Find("Inventory/Content/List/View")->Children())
            for (Text* text : tab->FindAllInChildren<Text>())
                if (text->object->Parent()->name != "New") seen.push_back(text->GetText());
        return seen;
    }

    // The client keeps figures of its own, and this compares them with the server's account. Call
    // it when no purchase is under way, or the two may rightly differ.
    void ExpectBooksToAgree() {
        server->WithAccount(Player().PlayFabId, [](Account& account) {
            EXPECT_EQ(account.Balance("SC"), Inventory().SoftCurrency());
            EXPECT_EQ(account.Balance("HC"), Inventory().HardCurrency());
        });
    }
};

TEST_F(Tour, AllThatIsWonBoughtAndChosenOutlastsARestart) {
    StartWellOff();
    BeginDuel();
    EndDuel(MatchResult::Win);
    SkipTo("Results/Rematch");
    Tap("QuitResults");
    WaitForMenu();

    Tap("SpecialOffer/Window/Content/Buy");
    EmptyChest();

    Tap(slot);
    Tap("Start Opening Button");
    // The second tap on the slot needs the timer to be running, because the popup offers "Open Now
    // Button" for a chest that is already opening.
    WaitFor("Filled/Timer");
    Tap(slot);
    Tap("Open Now Button");
    EmptyChest();
    Tap("Free Chest");
    EmptyChest();
    Tap("Brick Chest");
    WaitFor("Brick Chest/Waiting");
    Tap("Content/Quest");
    Tap("Running/Claim");
    WaitFor("Prize(Clone)/Claimed");
    Tap("Window/Close");

    GoTo("Inventory");
    ScrollTo(sandrel);
    Tap(sandrel);
    Tap("Upgrade Button");
    Tap("Continue");
    Tap("Select Button");
    Tap("Avatar Info Popup/Window/Close");
    Tap("Tabs/Balls");
    ScrollTo(bubble);
    Tap(bubble);
    // Counted before the purchase, so that the label to wait for can be worked out: the small pack
    // adds ten.
    const int bubbles = Player().BaseItemSet->Find("Ball_Bubble")->Count();
    Tap("Small/Buy");
    WaitFor(Concat("Balls: ", bubbles + 10));
    Tap("Ball Info Popup/Window/Close");

    Tap("Bar/Coins");
    Tap("SCPack_2/Card");
    Tap("Goods/Buy");
    WaitFor("It's yours!");

    Tap("Bar/Profile");
    Rename("<b>Ζωή</b> Иван");
    Tap("Profile Popup/Window/Close");
    Tap("Bar/Settings");
    Tap("Sound/Switch");
    Tap("Music/Switch");
    Tap("Window/Close");

    // One tap each, one call each: nothing may have been sent twice on the way.
    for (const char* call : {"StartOpeningSlotChest", "OpenSlotChestWithHC", "ClaimFreeChest",
                             "ClaimBrickChest", "ClaimDailyQuestReward", "UpgradeAvatar", "BuyBalls"})
        EXPECT_EQ(server->Count(call), 1) << call;
    ExpectBooksToAgree();
    // Read before the relaunch, and compared as a whole with the same walk afterwards.
    std::vector<std::string> asLeft = LookAround();
    // The tags in the name must appear as plain letters, here and in the reading after the
    // restart.
    EXPECT_THAT(asLeft, testing::Contains(Text::Escape("<b>Ζωή</b> Иван")));

    Relaunch();
    WaitForMenu();
    EXPECT_EQ(LookAround(), asLeft);
    EXPECT_EQ(Inventory().GetCurrentlySelectedAvatar()->ItemId(), "sandrel");
    EXPECT_EQ(Inventory().GetCurrentlySelectedAvatar()->Level, 1);
    EXPECT_FALSE(SoundManager::Instance()->Sound() || SoundManager::Instance()->Music());
}

TEST_F(Tour, TheMainPageIsUpToDateWhileAFingerPullsItIn) {
    StartWellOff([](Account& account) { account.AddItem("wolvane", 2); });
    GoTo("Inventory");
    Tap("Avatar Panel(Clone) (wolvane)/Card");
    Tap("Select Button");
    Tap("Upgrade Button");
    Tap("Continue");
    Tap("Avatar Info Popup/Window/Close");
    GoTo("Shop");

    // The finger goes down near the left edge and is never lifted, so the main page is checked
    // while it is still being pulled in from the shop.
    Input::FeedTouch(1, TouchPhase::Began, {40, 500});
    // Runs a frame before each move: 23 steps of 20, from x = 40 to 480, as a real pull would
    // come.
    for (float x = 40; x < 500; x += 20) Frames(1), Input::FeedTouch(1, TouchPhase::Moved, {x, 500});
    EXPECT_EQ(TextOf("Stage/Avatar/Float/Level"), "2");
    EXPECT_EQ(Find("Stage/Avatar/Float/Face/Picture")->Get<Image>()->sprite,
              Player().BaseItemSet->Find("wolvane")->Icon());
}

TEST_F(Tour, ANameThatIsConfirmedLateStillReachesTheProfile) {
    StartInMenu();
    // The answer takes 2.5 seconds. The wait of 3 below outlasts it, so the header must have
    // changed by itself.
    server->Delay("UpdateDisplayName", 2.5);
    Tap("Bar/Profile");
    Rename("Latecomer");
    Wait(3);
    EXPECT_EQ(TextOf("Header/Name"), "Latecomer");
}

// Taps at random, with the parameter as the seed. The list of reachable buttons is made from what
// is really on top, so that the taps act like a player's and not like direct calls.
class RestlessTour : public Tour, public testing::WithParamInterface<int> {
protected:
    // Not those that lead out of the menu.
    static std::vector<Vector2> ButtonsInReach() {
        std::vector<Vector2> places;
        for (InteractableElement* button : Scenes::FindAll<InteractableElement>()) {
            std::string path = button->object->Path();
            auto isIn = [&](const char* part) { return path.find(part) != path.npos; };
            // These parts of a path mark buttons that would start a duel or a mission or leave the
            // menu, where the steps of this test make no sense.
            if (std::ranges::any_of(
                    std::array{"Arena Panel", "Leave", "Connect", "StartMission/Window/Content"}, isIn))
                continue;
            if (!button->object->Rect() || !button->object->Rect()->RootCanvas()) continue;
            Vector2 place = PlaceOf(button->object);
            auto under = EventSystem::ElementsUnder(place);
            // Kept only if a press at that place would go to this very button, so one that is
            // covered or off the screen drops out.
            if (!under.empty() && EventSystem::FindHandler<IPointerDownHandler>(under[0]) == button->object)
                places.push_back(place);
        }
        return places;
    }
};

TEST_P(RestlessTour, NoTapsAndNoFailuresLeaveTheMenuStuck) {
    StartWellOff([&](Account& account) {
        SetBalance(account, "SC", 20000);
        account.AddItem("wolvane", 100);
        account.SetRecord(PlayerDataType::ChestSlotsData,
                          std::vector<ChestSlotData>{{0, "Chest_Silver", 1, 1},
                                                     {1, "Chest_Gold", 1, 0},
                                                     {2, "Chest_Bronze", 1, 0},
                                                     {3, "Chest_Bronze", 1, 1}});
    });
    // A seed repeats the same draws, which helps to replay a failure. An added or removed draw
    // shifts all that come after it.
    Random random(GetParam());
    server->Delay("", 0.4);
    // About one call in four fails. With the delay above, taps also fall while calls are open.
    server->chooseFault = [&](const std::string&) {
        return random.Next(4) == 0 ? std::optional(Fault::ScriptError) : std::nullopt;
    };
    auto anywhere = [&] { return Vector2{float(random.Next(540)), float(random.Next(960))}; };
    for (int step = 0; step < 400; ++step) {
        // Gathered anew at each step, since the step before may have opened, closed or moved
        // anything.
        std::vector<Vector2> buttons = ButtonsInReach();
        // Of 16 draws one is the back key, two are drags to the right or left, and the other 13
        // tap a button. If none is in reach, the step merely passes time.
        int deed = random.Next(16);
        if (deed == 0)
            PressKey("Escape");
        else if (deed == 1)
            Drag({60, anywhere().y}, {480, 480}, 0.1);
        else if (deed == 2)
            Drag({480, anywhere().y}, {60, 480}, 0.1);
        else if (!buttons.empty())
            TapAt(buttons[size_t(random.Next(int(buttons.size())))]);
        Frames(random.Next(4), 0.1);
    }

    // Ends the faults before the recovery is judged. The function also refers to the local random
    // and must not outlive it.
    server->chooseFault = {};
    server->Mend();
    Skip(5);
    EXPECT_FALSE(GlobalLoadingThrobber::IsShown());
    // Up to ten rounds to get back to a free main page. An opened chest is tapped through to its
    // summary, up to 60 taps, and then one way out is taken.
    for (int tries = 0; tries < 10 && !(CanTap("Content/Duel") && CanTap("Bar/Settings")); ++tries) {
        if (Sees("Open Chest Popup"))
            for (int taps = 0; taps < 60 && !Sees("Summary"); ++taps) TapAt({270, 480});
        Skip(1.5);
        // The first of these that can be tapped wins, in this order. "Stay" answers the question
        // whether to quit, which the Escape below may itself have brought up.
        std::array ways{"Claim/Button", "Stay", "Root/Close", "Try again"};
        auto way = std::ranges::find_if(ways, CanTap);
        way == ways.end() ? PressKey("Escape") : Tap(*way);
        Skip(1);
    }
    // Shows that the bar really answers, after which the money must agree despite all the failed
    // calls.
    Tap("Bar/Settings");
    ExpectBooksToAgree();
    // Errors are expected here, but just those that the failing calls cause. Any other text fails
    // the test.
    for (const std::string& error : TakeErrors())
        EXPECT_THAT(error, testing::ContainsRegex("ServerFailed|As the test wants it|Response (ERROR|NULL)"));
}
INSTANTIATE_TEST_SUITE_P(Seeds, RestlessTour, testing::Values(5, 9));
}  // namespace
