/*
 * Drives the mission map through its real menus against a test server: where levels and marker
 * stand, the walk to the next level after a win, star chests, lives and the power-up shelf. A test
 * usually writes progress into the server's books, reloads so that the client reads it, and opens
 * the map. From then on it works with taps and looks at labels, popups and the number of requests
 * the server got. Timing matters in many of them, because the walk, the chest and a newly opened
 * popup each decide which taps count.
 */
#include <gmock/gmock.h>
#include "config/init_data.h"
#include "core/sound/sound_manager.h"
#include "engine/audio/audio_source.h"
#include "engine/scenes/resources.h"
#include "engine/scenes/scene.h"
#include "engine/ui/image.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/scroll_rect.h"
#include "match/aiming/shoot_handler.h"
#include "match/level_data.h"
#include "match/player_controller.h"
#include "profile/user_profile.h"
#include "profile/user_profile_inventory.h"
#include "protocol/player/record_keys.h"
#include "pve/pve_data.h"
#include "screens/arena_select/arena_select_menu.h"
#include "screens/mission/start_mission_popup.h"
#include "screens/mission_map/mission_select_menu.h"
#include "testing/game_test.h"
#include "testing/menu_driver.h"
#include "testing/mission_driver.h"

namespace {
using testing::Contains;
using testing::HasSubstr;
using testing::StartsWith;

class Map : public GameTest, public MissionDriver {
protected:
    void SetUp() override {
        GameTest::SetUp();
        StartInMenu();
    }

    static UserProfileInventory& Wallet() { return *UserProfile::Current()->Inventory; }
    static PVEData& Progress() { return *Resources::FindAsset<PVEData>("PVEData"); }
    void Books(const std::function<void(Account&)>& work) {
        server->WithAccount(UserProfile::Current()->PlayFabId, work);
    }
    // Gives levels 1 to `levels` the same number of stars, in the server's books alone. The record
    // is replaced as a whole, so a later call with fewer levels takes the others back. The star
    // statistic has to agree with it, and the reload brings both to the client.
    void Win(int levels, int stars = 1) {
        Campaign::Progress progress;
        for (int level = 1; level <= levels; ++level)
            progress[Progress().GetLevelIdByLevel(level)].StarAmount = stars;
        Books([&](Account& account) {
            account.SetRecord(PlayerDataType::PVEProgressStatus, progress);
            account.SetStatistic(PlayerStatisticName::MissionStars, levels * stars);
        });
        Reload();
    }
    static void Open() {
        Tap("Content/Missions");
        WaitFor("StarChest");
    }
    // As after the first star on that level.
    void ComeFrom(int level) {
        Win(level);
        // Tells the map which level the player comes back from. Set after the reload and before
        // the map opens, it makes the marker start there and walk on.
        UIMissionSelectMenu::levelCached = level;
        Open();
    }
    static void ScrollTo(float share) {
        Find("Map/Content/View")->Get<ScrollRect>()->SetVerticalNormalizedPosition(share);
        Wait(0.1);
    }
    static std::string Level(int level) { return Concat("Level ", level, "/Button"); }
    static Vector2 PlaceOn(int level) {
        return Find(Concat("Levels/Level ", level))->Rect()->AnchoredPosition();
    }
    static bool MarkerIsOn(int level) {
        // The pin's parent is what moves over the map, so its position is compared with the
        // level's. Within 25 units counts as standing there, and a missing pin as standing
        // nowhere.
        Object* pin = Find("Marker/Pin");
        return pin && (pin->Parent()->Rect()->AnchoredPosition() - PlaceOn(level)).Length() < 25;
    }
    static int Offered() {
        // Gives 0 when there is no popup or the topmost is of another kind, so a start popup that
        // is covered doesn't count as an offer.
        auto offer = std::dynamic_pointer_cast<UIStartMissionPopupDM>(UIPopupGroup::CurrentPopupDM());
        return offer ? offer->LevelId : 0;
    }
};

TEST_F(Map, WindsUpwardAndEndsInLevelsThatAreNotBuilt) {
    // The top row ends here. With 50 levels, for example, 50 / 4 = 12 and (12 + 2) * 4 = 56, the
    // end of the row above the one that holds level 50.
    const int last = Progress().LevelsCount(), highest = (last / 4 + 2) * 4;  // a row has four
    Open();
    EXPECT_EQ(TextOf("Content/Stars"), Concat("0 / ", 3 * last));
    EXPECT_TRUE(MarkerIsOn(1));
    // The road runs like a snake: levels 1 to 4 to the right, 5 above 4, then back to the left,
    // and 9 above 8 in the column of level 1.
    EXPECT_LT(PlaceOn(1).x, PlaceOn(4).x);
    EXPECT_EQ(PlaceOn(5).x, PlaceOn(4).x);
    EXPECT_EQ(PlaceOn(9).x, PlaceOn(1).x);
    auto arrows = [](int level) {
        std::string shown;
        for (const char* way : {"Left", "Right", "Up"})
            if (Find(Level(level))->Parent()->FindChild(way)->IsActive()) shown += way;
        return shown;
    };
    EXPECT_EQ(arrows(3) + arrows(4) + arrows(5), "RightUpLeft");
    Tap(Level(2));
    WaitFor("Win a star in the mission before this one.");
    EXPECT_EQ(Offered(), 0);

    ScrollTo(1);
    // Neither the last mission nor the unbuilt level after it points any further.
    EXPECT_EQ(arrows(last) + arrows(last + 1), "");
    EXPECT_TRUE(Sees(Level(highest) + "/Unbuilt"));
    EXPECT_EQ(Sees(Level(last) + "/Hard"), Progress().GetDifficultyForLevel(last) == LevelDifficutly::Hard);
    Tap(Level(last + 1));
    WaitFor("The road ends here: that was the last mission.");
    // 28 buttons are seven rows of four. Scrolling from one end to the other must not add more.
    EXPECT_LE(Find(Level(highest))->Parent()->Parent()->Children().size(), 28u) << "buttons are used again";
    ScrollTo(0);
    EXPECT_TRUE(MarkerIsOn(1));
    Tap(Level(1));
    EXPECT_EQ(Offered(), 1);
}

TEST_F(Map, AWinLeadsBackAndTheMarkerWalksOnAndOffersTheNextLevel) {
    Open();
    for (int level : {1, 2}) {
        UIPopupGroup::CloseAll();  // the first win brings the starter pack
        // The brick stands in the launcher's column and has one life, so a straight shot wins. Its
        // score stays below 900, which leaves each win at one star.
        Enter(level,
              std::make_shared<LevelData>(LevelData{{{{{ObjectType::Brick, 4, 1, 1}}}}, 3, {0, 900, 999}}));
        Tap("Boosters/Window/Content/Play");
        WaitUntil(CanShoot);
        Player()->shootHandler->MakeLocalShoot(0);
        Tap("Claim");
        WaitFor("Marker/Pin");
        EXPECT_TRUE(MarkerIsOn(level));
        WaitUntil([=] { return MarkerIsOn(level + 1); }, "the walk");
        WaitUntil([] { return UIPopupGroup::IsPopupOpen(); }, "the offer");
    }
    EXPECT_EQ(Offered(), 3);
    EXPECT_EQ(Progress().SelectedLevel, 3);
    EXPECT_THAT(TextOf("Content/Stars"), StartsWith("2 / "));
    Wait(0.6);  // he has awaited it
    TapAt(PlaceOf(Find("StartMission/Window/Content/Buttons/Play")));
    Wait(0.5);
    // Two starts came from the rounds above, the third from this tap on the offer.
    EXPECT_EQ(server->Count("StartPVEGame"), 3);
}

TEST_F(Map, FollowsTheMarkerUpARowAndTakesNoTapMeanwhile) {
    ComeFrom(12);
    // Level 12 ends a row and 13 lies in the one above. The map scrolls along during the walk, so
    // 13 comes to rest at the height where 12 was.
    const float before = PlaceOf(Find(Level(12))).y;
    TapAt(PlaceOf(Find(Level(12))));
    TapAt(PlaceOf(Find("StarChest")));
    EXPECT_TRUE(Sees(Level(13) + "/Locked"));
    WaitUntil([] { return MarkerIsOn(13); }, "the walk");
    Wait(1);
    EXPECT_EQ(server->Count("ClaimPVEChest"), 0);
    EXPECT_NEAR(PlaceOf(Find(Level(13))).y, before, 2);
    // The first chest takes 6 stars and was full long before the twelfth win, so it doesn't hold
    // back the offer. A win that has just filled it does, as the test with six levels shows.
    EXPECT_EQ(Offered(), 13) << "though a star chest waits";
}

TEST_F(Map, AFingerThatStillTapsOnTheNextLevelBeginsNoMission) {
    ComeFrom(5);
    const Vector2 place = PlaceOf(Find(Level(6))) - Vector2{0, 20};  // below the offer's "Play"
    // Taps go on every 0.4 s until two of them have found the offer open. The limit of 20 ends the
    // loop if no offer comes, and the check below then fails.
    for (int taps = 0, since = 0; taps < 20 && since < 2; ++taps, Wait(0.4)) {
        TapAt(place);
        since += Offered() == 6;
    }
    EXPECT_EQ(Offered(), 6);
    EXPECT_EQ(server->Count("StartPVEGame"), 0);
}

TEST_F(Map, ALevelThatWasHeldWhileTheMapClosedIsAsLargeAsBefore) {
    Tap("Content/Missions");
    Wait(1);
    Object* level = Find("Level 1/Button");
    // The finger goes down on the button and up again in a corner, after the map has closed. The
    // scale is read from the same object later, so a button left in its pressed size would show.
    Input::FeedTouch(1, TouchPhase::Began, PlaceOf(level));
    Wait(0.1);
    PressKey("Escape");
    Wait(0.5);
    Input::FeedTouch(1, TouchPhase::Ended, {20, 20});
    Wait(1);
    Tap("Content/Missions");
    Wait(1);
    EXPECT_EQ(level->LocalScale().x, 1);
}

TEST_F(Map, AStarChestThatTheWinHasFilledComesBeforeTheNextLevel) {
    // Six levels with one star each reach the first chest's 6 stars with the very last win.
    ComeFrom(6);
    WaitUntil([] { return MarkerIsOn(7); }, "the walk");
    Wait(1);
    EXPECT_EQ(Offered(), 0) << "over the full star chest";
    Tap("PowerUps/PowerUp_StepBack");
    Tap("Window/Close");
    Wait(1);
    // Closing a popup brings the player back to the map, which is another occasion for the offer.
    // The chest still goes first.
    EXPECT_EQ(Offered(), 0) << "it is still full";
    Tap("StarChest");
    MenuDriver::EmptyChest();
    WaitUntil([] { return Offered() == 7; }, "the next level");
    Wait(0.6);
    TapAt(PlaceOf(Find("StartMission/Window/Content/Buttons/Play")));
    Wait(0.5);
    EXPECT_EQ(server->Count("StartPVEGame"), 1);
}

TEST_F(Map, TakesTapsAgainHoweverTheWalkEnds) {
    // Ways to break off the walk: scrolling the levels out of view and back, covering the map with
    // another menu, and leaving it to come in again.
    const std::function<void()> interruptions[] = {
        [] { ScrollTo(1), ScrollTo(0); },
        [] {
            UIMenuGroup::Open(std::make_shared<UIArenaSelectMenuDM>());
            Wait(0.1);
            Scenes::FindFirst<UIArenaSelectMenu>()->Close();
        },
        [] { Tap("Bar/Return"), Open(); },
    };
    for (const auto& interrupt : interruptions) {
        for (double seconds : {0.9, 1.8}) {  // while the lock opens, and in the hop
            SCOPED_TRACE(Concat(&interrupt - interruptions, " after ", seconds));
            // Sets progress back to two stars and reloads, so all six combinations start with the
            // same walk from 2 to 3.
            ComeFrom(2);
            Wait(seconds);
            interrupt();
            Wait(3);
            // A walk that was broken off ends at its goal with the lock open, but makes no offer.
            // The taps below prove that the map is no longer blocked.
            EXPECT_EQ(Offered(), 0);
            EXPECT_TRUE(MarkerIsOn(3));
            EXPECT_FALSE(Sees(Level(3) + "/Locked"));
            EXPECT_TRUE(Sees(Level(4) + "/Locked"));
            Tap("StarChest");
            WaitFor("Collect more stars to open this chest.");
            Tap(Level(3));
            EXPECT_EQ(Offered(), 3);
        }
    }
}

TEST_F(Map, ChestsAreClaimedOneByOneAndARefusalChangesNothing) {
    const auto chests = Resources::FindAsset<InitData>("InitData")->PvEChestRewards.PvEChestRewards;
    ASSERT_EQ(std::pair(chests[0].StarAmount, chests[1].StarAmount), std::pair(6, 18));
    // 4 levels with 3 stars make 12: enough for the first chest at 6, not for the second at 18.
    Win(4, 3);
    Open();
    const int coins = Wallet().SoftCurrency();
    // Refuses one claim. The chest must stay claimable, because the next tap has to succeed.
    server->Replace("ClaimPVEChest", R"({"Status": -1})", 1);
    Tap("StarChest");
    Wait(1);
    EXPECT_THAT(TakeErrors(), Contains(HasSubstr("Something went wrong")));
    EXPECT_EQ(TextOf("StarChest/Bar"), "Claim");

    // With the answer a second late, the second tap falls into the running claim and must send
    // nothing. The count of 2 below is the refused claim and this one.
    server->Delay("ClaimPVEChest", 1);
    Tap("StarChest");
    TapAt(PlaceOf(Find("StarChest")));
    WaitFor("Tap to open!");
    EXPECT_EQ(SoundManager::Instance()->LoopAudioSource()->clip->name, "menu_chest_hop");
    EXPECT_EQ(server->Count("ClaimPVEChest"), 2);
    EXPECT_GT(Wallet().SoftCurrency(), coins);
    Books([](Account& account) { EXPECT_EQ(account.Balance("SC"), Wallet().SoftCurrency()); });
    // The first pass looks at what the client made of the claim, the second at what the server
    // tells it after a reload.
    for (int load = 0; load < 2; ++load, Reload(), Open()) {
        // The bar runs from one chest to the next: 18 - 12 = 6 stars to go, and (12 - 6) / (18 -
        // 6) = 0.5 filled.
        EXPECT_EQ(TextOf("StarChest/Bar"), "<sprite=2>Stars to go: 6");
        EXPECT_EQ(Find("StarChest/Bar/Fill")->Get<Image>()->fillAmount, 0.5f);
    }
}

TEST_F(Map, WithEverythingWonItOpensAtTheLevelPlayedLastWithoutAMarker) {
    const int last = Progress().LevelsCount();
    Win(last, 3);
    for (PVEChestClaimStatusData& chest : Progress().PVEChestClaimStatus) chest.isClaimed = true;
    for (int played : {0, last / 2}) {  // none since the game started
        Progress().SelectedLevel = played;
        Open();
        // Without a level played in this session the map opens at the last one.
        EXPECT_TRUE(CanTap(Level(played ? played : last)));
        EXPECT_FALSE(Sees("Marker/Pin"));
        if (!played) Tap("Bar/Return");
    }
    EXPECT_EQ(TextOf("StarChest/Bar"), "Claimed");
    Tap("StarChest");
    EXPECT_EQ(server->Count("ClaimPVEChest"), 0);
}

TEST_F(Map, WithoutALifeALevelOffersToBuyOne) {
    Open();
    // They were spent elsewhere: only the refusal tells.
    Books([&](Account& account) {
        // Changes the server's side alone. The client still believes it has lives and therefore
        // shows the start popup with "Play".
        account.AddBalance("LC", -account.Balance("LC"));
        account.SetRecord(PlayerDataType::LifeCurrencyData, LifeCurrencyData{server->Now()});
    });
    Tap(Level(1));
    Tap("StartMission/Window/Content/Buttons/Play");
    Tap("StartMission/Window/Close");

    // The refusal has corrected the client's count, so the same tap now brings the offer of a
    // life.
    Tap(Level(1));
    Tap("<sprite=1>  5");
    WaitUntil([] { return Wallet().LifeCurrency() == 1; }, "the life");
    TakeErrors();
    Tap(Level(1));
    EXPECT_EQ(Offered(), 1);
}

TEST_F(Map, ALevelThatHasAStarSaysBeforehandWhatATryCosts) {
    // A win gives the life back if it brings a new star. That is certain to be possible with 0
    // stars, doubtful with 2 and ruled out with 3, hence three different texts.
    for (auto [stars, said] : {std::pair(0, ""),
                               {2, "Without a new star you lose a life."},
                               {3, "You have all its stars. A try costs a life."}}) {
        Progress().UpdateLevel(Progress().GetLevelIdByLevel(1), stars);
        Offer(1);
        WaitFor("StartMission/Window/Content/Buttons/Play");
        // A line that is hidden counts as an empty text.
        EXPECT_EQ(Sees("Lines/Life") ? TextOf("Lines/Life") : "", said) << stars;
        UIPopupGroup::CloseAll();
        Wait(0.5);
    }
}

TEST_F(Map, APowerUpBoughtInThePopupShowsOnTheShelf) {
    Open();
    Tap("PowerUps/PowerUp_StepBack");
    WaitFor("Moves all bricks back by one row.");
    Tap("List/PowerUp_StepBack/Buy");
    // The shelf lies under the popup and has to follow the purchase without being opened anew. The
    // other power-up's count shows that just the bought one changed.
    WaitUntil([] { return TextOf("PowerUps/PowerUp_StepBack") == "x1"; }, "the new count");
    EXPECT_EQ(TextOf("PowerUps/PowerUp_DealDamage"), "x0");
}
}  // namespace
