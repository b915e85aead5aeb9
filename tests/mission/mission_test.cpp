/*
 * Plays missions from the start popup to the way back to the map and checks what client and server
 * hold afterwards. A test hands in a small level, goes through the booster popup, then shoots,
 * uses power-ups or leaves. Lives, bucks, items and stars exist on both sides, so the helpers that
 * set them write to both, and many checks are repeated after a reload. Faults set on the server
 * stand for refusals, late answers and broken connections. The last test runs the match scenes by
 * themselves, in test mode.
 */
#include <gmock/gmock.h>
#include "backend/offline_manager.h"
#include "backend/untold.h"
#include "engine/draw/camera.h"
#include "engine/motion/tween.h"
#include "engine/scenes/resources.h"
#include "engine/scenes/scene.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/rect_transform.h"
#include "match/aiming/drag_handler.h"
#include "match/aiming/pointer.h"
#include "match/aiming/shoot_handler.h"
#include "match/balls/balls_container.h"
#include "match/board/grid_controller.h"
#include "match/level_data.h"
#include "match/match_mode.h"
#include "match/objects/brick.h"
#include "match/player_controller.h"
#include "match/show/available_balls_text.h"
#include "profile/items/base_item_set.h"
#include "profile/items/item_kinds.h"
#include "profile/user_profile.h"
#include "profile/user_profile_data.h"
#include "profile/user_profile_inventory.h"
#include "profile/user_profile_statistics.h"
#include "protocol/player/record_keys.h"
#include "pve/gameplay_controller_pve.h"
#include "pve/pve_data.h"
#include "pve/shoot_pve.h"
#include "screens/lives/life_data_models.h"
#include "screens/mission/end_popups.h"
#include "screens/mission/power_up_panel.h"
#include "screens/mission/score_panel.h"
#include "screens/mission/start_mission_popup.h"
#include "testing/game_test.h"
#include "testing/mission_driver.h"
#include "ui/framework/loading_throbber.h"

namespace {
using testing::ElementsAre;
using testing::HasSubstr;
using Waves = std::vector<LevelWaveData>;

// The launcher stands under column 4, and a wave's y of 11 is the row before the player's.
LevelObjectData BrickAt(int x, int y, int life = 1) { return {ObjectType::Brick, x, y, life}; }

// Bricks start one row further down than their wave says: y = 3 is row 4 of the grid in the first
// turn. They move down one row a turn, and row 13 loses the mission.
class Missions : public GameTest, public MissionDriver {
protected:
    void SetUp() override {
        GameTest::SetUp();
        StartInMenu();
    }
    void TearDown() override {
        // Takes these messages off the list before GameTest::TearDown() gets to see it. Other
        // errors stay on it, so a test that provokes some has to call TakeErrors().
        std::erase_if(errors, [](const std::string& error) { return error.starts_with("How many player"); });
        GameTest::TearDown();
    }

    UserProfileInventory& Wallet() { return *UserProfile::Current()->Inventory; }
    PVEData& Progress() { return *Resources::FindAsset<PVEData>("PVEData"); }
    BaseItem& Item(const std::string& id) { return *UserProfile::Current()->BaseItemSet->Find(id); }
    void Books(const std::function<void(Account&)>& work) {
        server->WithAccount(UserProfile::Current()->PlayFabId, work);
    }
    // Books the item on the server first, then reads that entry back and puts it into the client's
    // inventory, so both sides speak of the same instance and count.
    void Give(const std::string& id, int count = 1) {
        Books([&](Account& account) { account.AddItem(id, count); });
        ItemInstance instance;
        Books([&](Account& account) { instance = *account.Item(id); });
        Wallet().AddItemToInventory(Item(id), instance, false, true);
    }
    void SetBucks(int bucks) {
        // The books know additions only, so the difference is added: with 30 there and 100 wanted,
        // 70.
        Books([&](Account& account) { account.AddBalance("HC", bucks - account.Balance("HC")); });
        Wallet().SetHardCurrency(bucks);
    }

    // Enters level 1 with the given waves and stops at the booster popup. With the default
    // thresholds a win over a few bricks stays far below 5000 and earns one star.
    void Prepare(Waves waves, int balls = 5, std::vector<int> ranks = {0, 5000, 9000}) {
        Enter(1, std::make_shared<LevelData>(LevelData{waves, balls, ranks}));
    }
    void Begin() {
        Tap("Boosters/Window/Content/Play");
        WaitUntil(CanShoot, "the shot");
    }
    void Play(Waves waves, int balls = 5, std::vector<int> ranks = {0, 5000, 9000}) {
        Prepare(waves, balls, ranks);
        Begin();
    }
    // Shoots without the pointer, so it works under a popup too. Tests about aiming use
    // PullAndLetGo(), which goes through the input.
    void Shoot(float angle = 0) { Player()->shootHandler->MakeLocalShoot(angle); }
    void PullAndLetGo() {  // below any popup's window
        Wait(0.5);
        // Shares of the screen keep the pull in place at other sizes. It goes straight down, which
        // shoots straight up into column 4.
        const float width = float(Input::ScreenWidth()), height = float(Input::ScreenHeight());
        Drag({width / 2, height * 0.27f}, {width / 2, height * 0.15f});
    }
    Text& Counter() { return *Player()->availableBallsText->Get<Text>(); }
    void PlayTurn() {
        Shoot();
        // A turn that wins or loses brings a popup instead of another shot, so either one ends the
        // wait.
        WaitUntil([] { return CanShoot() || UIPopupGroup::IsPopupOpen(); }, "the turn's end");
    }
    void Use(const std::string& powerUp) { Tap("Buttons/PowerUp_" + powerUp); }
    void WaitForMap() {
        // Both conditions are needed: the match has to be gone and the menu's state reached.
        WaitUntil([] { return !Mission() && GameStateManager::CurrentType() == GameStateType::MainMenu; },
                  "the menu");
        Wait(0.5);
    }
    // "column,row:life" of every brick.
    std::string Bricks() {
        std::string text;
        // The grid is read column by column, so the text is sorted by column first, then by row.
        // Destroyed bricks and other objects don't appear in it.
        for (const auto& cell : Mission()->Grid()->Cells())
            if (auto* brick = dynamic_cast<Brick*>(cell->ArenaObject()))
                text += Concat(text.empty() ? "" : " ", cell->X(), ",", cell->Y(), ":", brick->Life());
        return text;
    }
};

TEST_F(Missions, AWinScoresAChainAndIsBookedOnBothSides) {
    const int lives = Wallet().LifeCurrency(), coins = Wallet().SoftCurrency();
    // The bricks stand one behind the other with one life each, so a single volley takes them in a
    // chain worth 100 + 200 + 300 + 400 = 1,000 points. That is above 600 and below 2000: two
    // stars, and a bar filled to 1000 / 2000.
    Play({{{BrickAt(4, 1), BrickAt(4, 2), BrickAt(4, 3), BrickAt(4, 4)}}}, 9, {0, 600, 2000, 1});
    EXPECT_EQ(Wallet().LifeCurrency(), lives - 1);
    // The bar is 524 wide and begins at -262. The first star's mark at 400 / 2000 = 0.2 of it lies
    // at -157.2.
    EXPECT_NEAR(Find("Progress/First")->Rect()->AnchoredPosition().x, -262 + 524 * 0.2, 0.1) << "400 of 2000";
    PullAndLetGo();
    WaitFor("Mission complete!");
    EXPECT_EQ(TextOf("Points"), "1,000");
    EXPECT_EQ(Find("Progress/Fill")->Get<Image>()->fillAmount, 0.5f);
    EXPECT_EQ(Mission()->Rank(), 2);

    Tap("Claim");
    WaitForMap();
    for (int load = 0; load < 2; ++load, Reload()) {
        EXPECT_EQ(Progress().StarsEarned(1), 2);
        EXPECT_EQ(UserProfile::Current()->Statistics->MissionStars(), 2);
        // 40 coins are for the first star and 60 for the second.
        EXPECT_EQ(Wallet().SoftCurrency(), coins + 40 + 60);
        // The life taken at the start has come back, because the win brought new stars.
        EXPECT_EQ(Wallet().LifeCurrency(), lives);
    }

    // One brick gives 100 points and one star, fewer than the two already earned. The life is
    // therefore gone for good, and the report count stays at that of the first win.
    Play({{{BrickAt(4, 1)}}});
    PlayTurn();
    Tap("Claim");
    WaitForMap();
    EXPECT_EQ(server->Count("UpdatePVEProgress"), 1) << "no new star, no report";
    EXPECT_EQ(Wallet().LifeCurrency(), lives - 1);
}

TEST_F(Missions, AWinOutlastsTheLineAndTheProgram) {
    // A claim that gets no answer ends in the popup about the lost connection, whose button leads
    // to a reload.
    auto claimInVain = [&] {
        Tap("Claim");
        Tap("LostConnectionPopup/Window/Content/Button");
    };
    const std::pair<const char*, std::function<void()>> interruptions[] = {
        {"the server is down at the claim", [&] { server->Kill(), claimInVain(); }},
        {"its answers are lost",
         [&] { server->Fail("UpdatePVEProgress", Fault::ErrorAfter, 3), claimInVain(); }},
        {"the game is reloaded while the report is under way",
         [&] { Tap("Claim"), GameStateManager::ReloadGame(); }},
        {"the program ends before the claim", [&] { Relaunch(); }},
    };
    // Each interruption gets a level of its own, so totals grow by one star and 40 coins per case.
    // A win booked twice or not at all would show in them at once.
    const int lives = Wallet().LifeCurrency(), coins = Wallet().SoftCurrency();
    int level = 0;
    for (const auto& [name, interrupt] : interruptions) {
        SCOPED_TRACE(name);
        WinEasily(++level);
        interrupt();
        // The second pass follows another reload, which would reveal a win that was booked again
        // on the next start.
        for (int load = 0; load < 2; ++load, Reload()) {
            WaitForMenu();
            EXPECT_EQ(Progress().StarsEarned(level), 1);
            EXPECT_EQ(UserProfile::Current()->Statistics->MissionStars(), level);
            EXPECT_EQ(Wallet().SoftCurrency(), coins + 40 * level);
            EXPECT_EQ(Wallet().LifeCurrency(), lives);
        }
        // Clears the errors this interruption caused, so that they don't count against the next
        // one.
        TakeErrors();
    }
}

TEST_F(Missions, NoneStartsWhileAnOldWinMayBeUnbooked) {
    WinEasily(1);
    // The report fails before the server books anything. The win is then known to the client
    // alone.
    server->Fail("UpdatePVEProgress", Fault::ErrorBefore, 2);
    GameStateManager::GoToState(GameStateType::MainMenu);  // as a friend's challenge does, and then its end
    WaitForMap();
    Offer(2);
    Tap("StartMission/Window/Content/Buttons/Play");
    Tap("LostConnectionPopup/Window/Content/Button");
    WaitUntil(GameStateManager::IsReloading);
    WaitForMenu();
    EXPECT_EQ(Progress().StarsEarned(1), 1);
    // The one start is that of the won mission. Level 2 sent none, since the old win had to be
    // told first, and that happened with the reload.
    EXPECT_EQ(server->Count("StartPVEGame"), 1);
}

TEST_F(Missions, ShotsAreCountedApartUntilTheThirdStar) {
    // The brick in column 4 dies in the first volley and its 100 points reach the third star. The
    // one in column 0 is out of the balls' way and keeps the mission going for a second shot.
    Play({{{BrickAt(4, 1), BrickAt(0, 1, 50)}}}, 5, {0, 50, 100});
    PlayTurn();
    ASSERT_EQ(Mission()->Rank(), 3);
    PlayTurn();
    EXPECT_EQ(Player()->TotalShots, 2);
    // Stays at 1, the shot that reached the third star, while the total goes on counting.
    EXPECT_EQ(Player()->ShotsToMax, 1);
}

TEST_F(Missions, ARefusedWinTakesOnlyTheLives) {
    Play({{{BrickAt(4, 1)}}});
    PlayTurn();
    // The answer refuses the win but names a number of lives. The client takes over that number
    // and books neither stars nor progress.
    server->Replace("UpdatePVEProgress", R"({"Status": 1, "LivesAmount": 2})");
    Tap("Claim");
    WaitFor("Something went wrong. Please try again.");
    EXPECT_EQ(Wallet().LifeCurrency(), 2);
    WaitForMap();
    TakeErrors();
    EXPECT_EQ(Progress().StarsEarned(1), 0);
    EXPECT_EQ(UserProfile::Current()->Statistics->MissionStars(), 0);
}

TEST_F(Missions, ABrokenLevelOrARefusedStartBeginsNothing) {
    // A level that can't be found is noticed before a start is requested, so no life is at stake.
    Progress().listOfLevels[0].Id = "Nowhere";
    Offer(1);
    WaitFor("This mission can't be loaded. It cost you no life.");
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("\"Nowhere\" can't be played")));
    WaitUntil([] { return !UIPopupGroup::IsPopupOpen(TypeOf<UIStartMissionPopupDM>()); });
    EXPECT_EQ(server->Count("StartPVEGame"), 0);

    // This time the server refuses, with status 1 and no lives left. The popup has to stay usable,
    // and the client takes over the 0.
    server->Replace("StartPVEGame",
                    ToJson(cloud::StartPVEGame::Response{1, 0, LifeCurrencyData{server->Now()}}));
    Offer(2);
    Tap("StartMission/Window/Content/Buttons/Play");
    Wait(1);
    TakeErrors();
    EXPECT_TRUE(CanTap("StartMission/Window/Content/Buttons/Play"));
    EXPECT_EQ(Wallet().LifeCurrency(), 0);
}

// A second window comes up, and he may click in the same place once more.
TEST_F(Missions, PlayStandsWherePlayWasAndNothingIsBoughtThere) {
    SetBucks(100);
    Offer(1);
    Wait(1);
    const Vector2 play = PlaceOf(Find("StartMission/Window/Content/Buttons/Play"));
    TapAt(play);
    WaitFor("Boosters/Window/Content/Play");
    Wait(2);
    TapAt(play);
    WaitUntil(CanShoot, "the shot");
    EXPECT_EQ(Wallet().HardCurrency(), 100);
}

// Who plays on and on taps a level, and then where "Play" always is.
TEST_F(Missions, WithoutALifeNothingIsBoughtWherePlayStands) {
    // Remembers six places: the middle of "Play" and a point to either side of it, for two levels
    // whose popups differ in height.
    std::vector<Vector2> plays;
    for (int level : {1, 7}) {  // with a line of explanation, and without
        Offer(level);
        Wait(1);
        const Object* play = Find("StartMission/Window/Content/Buttons/Play");
        for (float part : {-0.4f, 0.f, 0.4f})
            plays.push_back(PlaceOf(play) + Vector2{0, part * play->Rect()->Height() / 2});
        UIPopupGroup::CloseAll();
        Wait(1);
    }
    Tap("Missions");
    Books([&](Account& account) {
        // Takes the lives on the server first and then in the client, so that the level's tap
        // already leads to the offer of a life.
        ASSERT_TRUE(account.Spend(CurrencyCode::Lives, account.Balance(CurrencyCode::Lives)));
        account.SetRecord(PlayerDataType::LifeCurrencyData, LifeCurrencyData{server->Now()});
    });
    UserProfile::Current()->Data->lifeCurrencyData = LifeCurrencyData{server->Now()};
    Wallet().SetLifeCurrency(0);
    Tap("Level 1/Button");
    // A second passes before every tap, so none of them is ignored merely for coming too soon.
    // They must miss the button that buys.
    for (Vector2 play : plays) Wait(1), TapAt(play);
    Wait(1);
    EXPECT_TRUE(UIPopupGroup::IsPopupOpen(TypeOf<UIBuyLifePopupDM>()));
    EXPECT_EQ(server->Count("BuyExtraLife"), 0);
}

TEST_F(Missions, WhoeverHasSeenHisLastBallComeBackShootsAsSoonAsHeMay) {
    Give("PowerUp_DoubleBalls", 2);
    // Four waves for four cases. The bricks stand beside the launcher's column with plenty of
    // life, so straight volleys don't clear the board.
    Play({{{BrickAt(0, 0, 50)}}, {{BrickAt(1, 0, 50)}}, {{BrickAt(2, 0, 50)}}, {{BrickAt(3, 0, 50)}}});
    auto fly = [this] {
        Shoot();
        WaitUntil([] { return Player()->ballsContainer->childCount() > 0; });
    };
    auto comeBack = [&] {
        // Waits until the container is empty and a little longer. The press then comes after the
        // last ball's return but before the next turn has begun.
        fly();
        WaitUntil([] { return Player()->ballsContainer->childCount() == 0; }, "his balls", 20);
        Wait(0.45);
    };
    auto useAPowerUp = [this](double pause) {
        return [=, this] {
            Use("DoubleBalls");
            Wait(pause);
            EXPECT_FALSE(CanShoot());
        };
    };
    // The flag says whether a press made now is kept for the coming turn. It isn't while balls
    // fly, but it is once they are back or a power-up is at work.
    const std::tuple<const char*, std::function<void()>, bool> cases[] = {
        {"his balls are back", comeBack, true},
        {"they still fly", fly, false},
        {"his power-up still works", useAPowerUp(1), true},
        {"he has just tapped it", useAPowerUp(0.3), true}};
    for (const auto& [when, wait, hasSeen] : cases) {
        SCOPED_TRACE(when);
        wait();
        const Vector2 press{270, 400};
        Input::FeedPointer(press);
        Input::FeedButton(PointerButton::Left, true);
        Wait(0.1);
        Input::FeedPointer(press - Vector2(0, 130));
        WaitUntil(CanShoot, "his turn", 20);
        Wait(0.15);
        const Vector2 mark(Player()->object->FindChild("TouchPoint")->Position());
        // If the press counts, the pull starts within a pixel of it, though it was made before the
        // turn began.
        EXPECT_EQ((Camera::Main()->WorldToScreen(mark) - press).Length() < 1, hasSeen)
            << "where he pulls from";
        Input::FeedButton(PointerButton::Left, false);
        Wait(0.1);
        // Letting go shoots if the press was kept. Otherwise the turn is untouched and CanShoot()
        // stays true.
        EXPECT_EQ(CanShoot(), !hasSeen);
        WaitUntil(CanShoot, "the next turn", 20);
    }
}

TEST_F(Missions, TheLastObjectEndsTheVolleyAndTheNextTurnIsWhole) {
    Give("PowerUp_DoubleBalls");
    // The brick is close to the launcher and has one life, so it dies while most of the 40 doubled
    // balls are still to come. The second wave keeps the mission from being won.
    Play({{{BrickAt(4, 9)}}, {{BrickAt(0, 0, 50)}}}, 20);
    Use("DoubleBalls");
    WaitUntil(CanShoot);
    EXPECT_EQ(Player()->RemainingBalls(), 40);
    PlayTurn();
    // Leftover balls or a second end of the turn would show within these seconds, as a turn above
    // 2 or as children of the container.
    Wait(5);
    EXPECT_EQ(Mission()->CurrentTurn(), 2);
    EXPECT_TRUE(CanShoot());
    EXPECT_EQ(Player()->ballsContainer->childCount(), 0);
    // The doubling was for one turn: back from 40 to 20.
    EXPECT_EQ(Player()->RemainingBalls(), 20);
    EXPECT_EQ(Counter().GetText(), "20");
}

TEST_F(Missions, APowerUpThatKillsTheLastBrickEndsTheTurnWhenItsEffectIsOver) {
    Give("PowerUp_DestroyClosestLine");
    Play({{{BrickAt(2, 3, 70)}}, {{BrickAt(0, 0, 50)}}, {{BrickAt(1, 0, 50)}}});
    Use("DestroyClosestLine");
    // The score rises when the brick dies, which is earlier than the end of the effect. The turn
    // may change only after the latter, so it is looked at twice.
    WaitUntil([] { return Mission()->Score() > 0; });
    Wait(0.5);
    EXPECT_EQ(Mission()->CurrentTurn(), 1);
    Wait(5);
    EXPECT_EQ(Mission()->CurrentTurn(), 2);
    EXPECT_TRUE(CanShoot());
}

TEST_F(Missions, TheDamageOfAPowerUpFadesAndThatOfAVolleyStaysUntilItsEnd) {
    Give("PowerUp_DestroyClosestLine");
    Play({{{BrickAt(2, 3, 70), BrickAt(4, 1, 500)}}});
    const Text& counter = *Scenes::FindObject("DamageSpree/Counter")->Get<Text>();
    Use("DestroyClosestLine");
    WaitUntil(CanShoot, "the effect's end");
    EXPECT_EQ(counter.GetText(), "70 brick damage");
    EXPECT_GT(counter.Alpha(), 0.5f);
    Wait(3);
    EXPECT_EQ(counter.Alpha(), 0);

    Shoot();
    // The counter adds up over the turn: 70 from the power-up and one for each of the five balls
    // make 75.
    WaitUntil([&] { return counter.GetText() == "75 brick damage"; }, "five hits");
    Wait(0.2);
    EXPECT_EQ(counter.Alpha(), 1);
}

TEST_F(Missions, WhoTapsAPowerUpUntilItWorksWaitsNoLonger) {
    Give("PowerUp_DoubleBalls", 2);
    Play({{{BrickAt(0, 0, 50)}}, {{BrickAt(1, 0, 50)}}});
    const Vector2 place = PlaceOf(Find("Buttons/PowerUp_DoubleBalls"));
    Shoot();
    WaitUntil([] { return Player()->ballsContainer->childCount() > 0; });
    auto& doubling = dynamic_cast<PowerUpItem&>(Item("PowerUp_DoubleBalls"));
    // Taps every 0.05 s until one is taken. `ready` moves along while the power-up isn't accepted,
    // so it ends up as the last moment of waiting, and from there a tap has 0.3 s to work.
    for (double ready = 0; doubling.Count() == 2;) {
        TapAt(place);
        Wait(0.05);
        if (!Mission()->Shooting()->Accepts(*doubling.Data())) ready = Time::SinceStart();
        ASSERT_LT(Time::SinceStart() - ready, 0.3);
    }
}

TEST_F(Missions, WhoTapsTwiceOnHisLastPowerUpBuysNoOther) {
    SetBucks(100);
    Give("PowerUp_StepBack");
    Play({{{BrickAt(0, 4, 90), BrickAt(0, 3, 90)}}}, 3);
    Wait(1);
    const Vector2 place = PlaceOf(Find("Buttons/PowerUp_StepBack"));
    // The pauses follow one another. The first tap uses the last power-up, the next two come too
    // soon after it to buy, and the fourth, a second later, buys one.
    for (auto [pause, bought] : {std::pair{0.0, 0}, {0.5, 0}, {0.1, 0}, {1, 1}}) {
        Wait(pause);
        TapAt(place);
        Wait(0.1);
        EXPECT_EQ(Item("PowerUp_StepBack").Count(), bought) << pause;
    }
}

TEST_F(Missions, ARevertBoughtInTheVolleyTakesBackTheShotButNotThePowerUps) {
    SetBucks(100);
    for (const char* id : {"PowerUp_DestroyClosestLine", "PowerUp_DealDamage"}) Give(id);
    Give("PowerUp_DoubleBalls", 2);
    // They start in rows 5, 2 and 9. The line nearest to the player is row 9, so the power-up
    // destroys the brick in column 0 and leaves column 4 to the volley.
    Play({{{BrickAt(4, 4, 2), BrickAt(4, 1, 90), BrickAt(0, 8, 7)}}}, 30);
    Use("DestroyClosestLine");
    WaitUntil(CanShoot);
    Use("DoubleBalls");
    WaitUntil(CanShoot);
    Shoot();
    // The rank rises through what the volley destroys, so from here on there is something to take
    // back.
    WaitUntil([] { return Mission()->Rank() == 1; });
    // He has none, so this tap buys one. It takes another tap to use it.
    Use("RevertMove");
    WaitUntil([&] { return Item("PowerUp_RevertMove").Count() == 1; }, "the purchase");
    Use("DealDamage");
    EXPECT_EQ(Item("PowerUp_DealDamage").Count(), 1) << "not into a volley";
    Wait(1);  // since he has bought it
    Use("RevertMove");
    Wait(2);
    EXPECT_TRUE(CanShoot());
    // The volley's damage is undone and the brick in column 4 has its 2 life again. The one in
    // column 0 fell to a power-up and stays gone, which also explains the 100 points below.
    EXPECT_EQ(Bricks(), "4,2:90 4,5:2");
    EXPECT_EQ(std::tuple(Mission()->Score(), Mission()->Rank(), Mission()->CurrentTurn()),
              std::tuple(100, 0, 1));
    // 30 is the level's own number of balls, 60 the doubled one, which the revert leaves alone.
    EXPECT_EQ(std::pair(Player()->shootHandler->Ammos(), Player()->RemainingBalls()), std::pair(30, 60));
    EXPECT_EQ(BoardFault(), "");
    // One doubling per turn: the revert returns to the same turn, so the second item isn't used.
    Use("DoubleBalls");
    EXPECT_EQ(Item("PowerUp_DoubleBalls").Count(), 1) << "the doubling stands";
    Books([](Account& account) { EXPECT_EQ(account.ItemCount("PowerUp_RevertMove"), 0); });
}

TEST_F(Missions, AStepBackIsOncePerTurnAndLosesTheNextWave) {
    Give("PowerUp_StepBack", 2);
    // The brick in column 0 starts in row 11 and is in row 12 after one turn, the last row before
    // the player's. That sets off the warning.
    Play({{{BrickAt(0, 10, 9)}}, {{BrickAt(1, 0, 9)}}, {{BrickAt(2, 0, 9)}}, {{BrickAt(3, 0, 9)}}});
    PlayTurn();
    EXPECT_TRUE(Sees("Mission/Warning"));
    EXPECT_TRUE(Player()->IsAlerted());
    Use("StepBack");
    WaitUntil(CanShoot);
    Use("StepBack");
    // One row back: 12 becomes 11 and 1 becomes 0. The second tap in the same turn has moved
    // nothing.
    EXPECT_EQ(Bricks(), "0,11:9 1,0:9");
    EXPECT_FALSE(Sees("Mission/Warning") || Player()->IsAlerted());
    PlayTurn();
    // The third wave's brick in column 2 would have come now. The step back has cost the level
    // that wave, so just the old ones move down.
    EXPECT_EQ(Bricks(), "0,12:9 1,1:9");
    Use("StepBack");
    WaitUntil(CanShoot);
    // A new turn allows the second step back.
    EXPECT_EQ(Item("PowerUp_StepBack").Count(), 0);
}

TEST_F(Missions, AHoldTellsWhatAPowerUpDoesAndUsesNothing) {
    Give("PowerUp_DealDamage");
    Play({{{BrickAt(0, 0, 9)}}});
    Wait(0.5);
    Vector2 button = PlaceOf(Find("PowerUp_DealDamage"));
    bool hasTold = false;
    Referable listener;
    // Drag() returns after the finger is up, so the look at the tooltip is scheduled to fall into
    // the hold, at 0.9 of 1.2 s.
    CallAfter(&listener, 0.9f, [&] { hasTold = Sees("Halves the life of every brick."); });
    Drag(button, button, 1.2);
    EXPECT_TRUE(hasTold);
    EXPECT_EQ(Item("PowerUp_DealDamage").Count(), 1);
    auto* view = Find("PowerUp_DealDamage")->Get<UIPVESkillButtonPanel>();
    EXPECT_TRUE(view->GetCanvasController());
}

TEST_F(Missions, AHoldThatSlidesOffLeavesTheNextTapAlone) {
    for (const char* id : {"Booster_CreateBeams", "PowerUp_DealDamage"}) Give(id);
    auto holdAndSlideOff = [](const char* button) {
        Wait(0.5);
        const RectTransform* rect = Find(button)->Rect();
        // The height in canvas units times the scale factor gives screen pixels. 0.8 of it from
        // the middle is outside the button, whose edge is at 0.5.
        Vector2 middle = PlaceOf(rect->object), way{0, rect->Size().y * rect->RootCanvas()->ScaleFactor()};
        Drag(middle, middle + way * 0.8f, 1.2);
    };
    Prepare({{{BrickAt(0, 0, 9)}}});
    holdAndSlideOff("Slots/3/Booster");
    // If the hold were still remembered, this tap would be swallowed and no checkmark would show.
    // The second tap takes the choice back, so the booster isn't used in the match.
    Tap("Slots/3/Booster");
    EXPECT_TRUE(Sees("Slots/3/Toggle/Checkmark"));
    Tap("Slots/3/Booster");
    Begin();
    holdAndSlideOff("Buttons/PowerUp_DealDamage");
    EXPECT_EQ(Item("PowerUp_DealDamage").Count(), 1);
    Use("DealDamage");
    EXPECT_EQ(Item("PowerUp_DealDamage").Count(), 0);
}

TEST_F(Missions, ADoubleClickBuysAPowerUpOrABoosterAndNoMore) {
    SetBucks(100);
    Prepare({{{BrickAt(0, 1, 50)}}});
    // Two speeds of double click, each on a booster of its own. The first click buys and selects,
    // and the second must not undo the selection.
    for (double pause : {0.25, 0.4}) {
        const std::string slot = pause < 0.3 ? "Slots/1" : "Slots/2";
        DoubleTap(slot + "/Booster", pause);
        Wait(1);
        EXPECT_TRUE(Sees(slot + "/Toggle/Checkmark")) << pause;
    }
    Begin();
    for (const char* id : {"PowerUp_DoubleBalls", "PowerUp_DealDamage"}) {
        DoubleTap(Concat("Buttons/", id), 0.35);
        Wait(1);
        // A count of 1 means that the second click has neither used the purchase nor made another.
        EXPECT_EQ(Item(id).Count(), 1) << id;
    }
}

TEST_F(Missions, WhoeverRestartsMayPlayAtOnce) {
    Play({{{BrickAt(0, 0, 9)}}});
    PressKey("Escape");
    WaitFor("Ways/Restart");
    Wait(1.2);
    const Vector2 thumb = PlaceOf(Find("Ways/Restart"));
    // "Play" of the booster popup appears where "Restart" was. Even 0.7 s after the first tap it
    // has to accept the next.
    TapAt(thumb);
    Wait(0.7);
    TapAt(thumb);  // on "Play", which has come there
    Wait(0.5);
    EXPECT_FALSE(UIPopupGroup::IsPopupOpen());
}

TEST_F(Missions, AHoldOnABoosterThatIsCoveredLeavesNoTooltip) {
    Prepare({{{BrickAt(0, 0)}}});
    Wait(0.6);
    Vector2 booster = PlaceOf(Find("Slots/3/Booster"));
    Referable listener;
    // The quit popup opens while the finger still holds the booster. The release then no longer
    // reaches it, so the tooltip has to go by other means.
    CallAfter(&listener, 0.9f, [] {
        EXPECT_TRUE(Sees("SkillToolTip/Bubble"));
        UIPopupGroup::Open(std::make_shared<UIPVEQuitConfirmationPopupDM>());
    });
    Drag(booster, booster, 1.6);
    Wait(0.5);
    EXPECT_FALSE(Sees("SkillToolTip/Bubble"));
}

TEST_F(Missions, BoostersHoldTheShotAndAnUnusableOneHoldsNothing) {
    SetBucks(5);
    Give("Booster_CreateBeams");
    // Five bricks give the booster something to turn into bombs.
    Prepare({{{BrickAt(0, 1, 9), BrickAt(1, 1, 9), BrickAt(2, 1, 9), BrickAt(3, 1, 9), BrickAt(4, 1, 9)}}});
    Tap("Slots/2/Buy");
    WaitFor("Slots/2/Toggle/Checkmark");
    Tap("Slots/3/Booster");
    // Takes the selected booster away behind the popup's back. It can't be used when the match
    // begins, and must not delay the shot as if it were working.
    Item("Booster_CreateBeams").SetCount(0);
    Tap("Boosters/Window/Content/Play");
    // The booster bought for 5 bucks changes the board first. No frame in between may allow a
    // shot, so every one is checked.
    for (int frame = 0; frame < 120; ++frame, Frames(1)) ASSERT_FALSE(CanShoot()) << frame;
    WaitUntil(CanShoot, "the shot", 1);
    EXPECT_EQ(std::ranges::count(Mission()->Grid()->GetObjects(PlayerType::Top), ObjectType::BombBrick,
                                 &ArenaObject::objectType),
              2);
    // One request for the booster that worked, none for the one that was gone.
    EXPECT_EQ(server->Count("UsePowerUp"), 1);
    EXPECT_EQ(Wallet().HardCurrency(), 0);
}

TEST_F(Missions, WhoeverWantsToLeaveReadsWhichBoostersHeLoses) {
    const std::string question = "QuitMission/Window/Content/Text";
    for (const char* id : {"Booster_CreateLasers", "Booster_CreateBombs", "Booster_CreateBeams"}) Give(id);
    Prepare({{{BrickAt(0, 1, 9), BrickAt(1, 1, 9), BrickAt(2, 1, 9), BrickAt(3, 1, 9), BrickAt(4, 1, 9)}}});
    // Three chosen boosters are listed in the order of their slots. After the restart none is
    // chosen, so the question ends after the score.
    for (const char* slot : {"1", "2", "3"}) Tap(Concat("Slots/", slot, "/Booster"));
    Begin();
    Tap("Pause");
    WaitFor(question);
    EXPECT_EQ(TextOf(question),
              "Give up this try? Its score will be lost, and so will your lasers, bombs and beams.");
    Tap("Restart");
    Begin();
    Tap("Pause");
    WaitFor(question);
    EXPECT_EQ(TextOf(question), "Give up this try? Its score will be lost.");
}

TEST_F(Missions, RevivesPushBackAndGrowDearerUntilHeLeaves) {
    SetBucks(14);
    // After one turn they stand in rows 13, 10 and 2, and row 13 is the failure.
    Play({{{BrickAt(0, 11, 9), BrickAt(0, 8, 9), BrickAt(8, 0, 9)}}});
    PlayTurn();
    // The refusal must leave the popup open and the bucks untouched, since the next tap tries
    // again.
    server->Replace("ReviveRequest", R"({"Status": -1})", 1);
    Tap("Failed/Window/Content/Continue");
    Wait(1);
    TakeErrors();
    Tap("Failed/Window/Content/Continue");
    WaitUntil(CanShoot);
    Wait(0.5);
    // The revive pushes back by three rows, 13 to 10 and 10 to 7. The brick in row 2 has no room
    // for that and stays. The turn is still the first.
    EXPECT_EQ(Bricks(), "0,7:9 0,10:9 8,2:9");
    EXPECT_EQ(std::pair(Wallet().HardCurrency(), Mission()->CurrentTurn()), std::pair(9, 1));
    EXPECT_EQ(Counter().object->LocalScale().x, 1);
    EXPECT_TRUE(DragHandler::InputEnabled);

    // Three turns bring the brick from row 10 to row 13 again. The second revive costs 10, and 14
    // - 5 = 9 bucks are left, so no third request goes out.
    for (int turn = 0; turn < 3; ++turn) PlayTurn();
    WaitFor("Failed/Window/Content/Continue");
    EXPECT_EQ(TextOf("Continue/Cost"), "<sprite=1>10");
    Tap("Failed/Window/Content/Continue");
    WaitUntil([] { return !UIPopupGroup::IsPopupOpen(TypeOf<UIMissionFailPopupDM>()); },
              "the offer of bucks");
    EXPECT_EQ(server->Count("ReviveRequest"), 2);
    // Closes whatever popup offers the bucks, by its actual type. The failure popup then comes
    // back, with its way out.
    UIPopupGroup::Close(*TypeOfObject(*UIPopupGroup::CurrentPopupDM()));
    Tap("Failed/Window/Content/Leave");
    WaitForMap();
}

TEST_F(Missions, AReviveThatFailsInsideItsCallLeavesNoThrobber) {
    Play({{{BrickAt(0, 11, 9)}}});
    PlayTurn();
    // Offline, the request fails before its call returns. A throbber shown after that would have
    // nothing left to take it down and would cover the popup for the second try.
    OfflineManager::OfflineMode = true;
    Tap("Failed/Window/Content/Continue");
    OfflineManager::OfflineMode = false;
    Wait(1);
    TakeErrors();
    EXPECT_FALSE(GlobalLoadingThrobber::IsShown());
    Tap("Failed/Window/Content/Continue");
    WaitUntil(CanShoot);
}

TEST_F(Missions, APowerUpWithoutAnItemHasNoButtonAndAThirdThresholdOfZeroNoBar) {
    // The item is taken from the set before the match begins, because the buttons are made from
    // it.
    std::erase(UserProfile::Current()->BaseItemSet->PowerUps, &Item("PowerUp_StepBack"));
    Play({{{BrickAt(4, 1), BrickAt(0, 1, 50)}}}, 1, {0, 500, 0});
    EXPECT_FALSE(Sees("Buttons/PowerUp_StepBack"));
    EXPECT_TRUE(Sees("Buttons/PowerUp_DealDamage"));
    PlayTurn();
    EXPECT_EQ(TextOf("Points"), "100");
    // A share of a zero threshold can't be computed. Fill and mark stay at 0 while the points
    // still count.
    EXPECT_EQ(Find("Progress/Fill")->Get<Image>()->fillAmount, 0);
    EXPECT_EQ(Find("Progress/Second")->Rect()->AnchoredPosition().x, 0);
}

TEST_F(Missions, APowerUpThatCannotActIsNotPaidFor) {
    TemporaryFolder host;
    // Works on a copy of the content, so the changes stay within this test.
    std::filesystem::copy(BesideProgram("content/data/"), host.path + "/data");
    const std::string file = host.path + "/data/SkillsPVE.json";
    std::string skills = ReadFile(file);
    // Each pair changes the first place where its text is found. If a text were not in the file,
    // replace() would throw, so a change in the content can't silently empty this test.
    for (auto [ours, theirs] : {std::pair("\"SkillDealDamage", "\"SkillOfTomorrow"),
                                {"\"SkillStepBack", "\"SkillOfTomorrow"},
                                {"\"OncePerTurn\": true", "\"OncePerTurn\": false"}})  // of DoubleBalls
        skills.replace(skills.find(ours), std::strlen(ours), theirs);
    WriteFile(file, skills);
    server->options.contentFolder = host.path;
    // The changed content reaches the game in two steps: the server starts with it, and the reload
    // fetches it from there.
    server->Restart();
    Reload();
    SetBucks(100);
    Give("PowerUp_DealDamage");
    Give("PowerUp_DoubleBalls", 2);
    Play({{{BrickAt(0, 0, 9)}}});
    // Two skills the game has no class for, one owned and one that would have to be bought, then
    // two doublings in a turn. Neither item nor bucks may be lost for an effect that doesn't come.
    for (const char* powerUp : {"DealDamage", "StepBack", "DoubleBalls", "DoubleBalls"}) {
        Use(powerUp);
        Wait(3);
    }
    EXPECT_THAT(TakeErrors(), testing::Contains(HasSubstr("SkillOfTomorrow class not found")));
    EXPECT_EQ(Item("PowerUp_DealDamage").Count(), 1) << "the game doesn't know it";
    EXPECT_EQ(Wallet().HardCurrency(), 100) << "nor this one, which he lacks";
    EXPECT_EQ(Item("PowerUp_DoubleBalls").Count(), 1) << "there is no second doubling";
    EXPECT_TRUE(CanShoot());
}

TEST_F(Missions, ARestartLeavesNothingOfTheOldAttempt) {
    Give("PowerUp_StepBack");
    Give("PowerUp_DealDamage");
    const int lives = Wallet().LifeCurrency();
    Play({{{BrickAt(0, 3, 1), BrickAt(1, 3, 8)}}, {{BrickAt(2, 0, 9)}}});
    Use("StepBack");
    WaitUntil(CanShoot);
    // The effect is still running when the mission is restarted. It must not reach the bricks of
    // the new attempt.
    Use("DealDamage");
    Tap("Pause");
    Tap("Restart");
    Wait(4);
    // Until the booster popup is left the board is empty, even after the time the old effect would
    // have needed.
    EXPECT_EQ(Bricks(), "");
    EXPECT_FALSE(CanShoot());
    EXPECT_EQ(Wallet().LifeCurrency(), lives - 2);
    Begin();
    // Back in the starting row 4 with full life: neither the step back nor the damage has lasted.
    EXPECT_EQ(Bricks(), "0,4:1 1,4:8");
    EXPECT_EQ(TextOf("Points"), "0");
    PullAndLetGo();
    WaitUntil([] { return Mission()->CurrentTurn() == 2 && CanShoot(); }, "the second turn");
    // The second wave arrives in row 1 as planned. The wave that the step back lost belonged to
    // the old attempt.
    EXPECT_EQ(Bricks(), "0,5:1 1,5:8 2,1:9");
}

TEST_F(Missions, ALifeThatARestartTakesLateIsMissingOnTheMap) {
    Play({{{BrickAt(0, 3, 9)}}});
    // Read after the first start has taken its life, so the restart's life is the one still to go.
    const int lives = Wallet().LifeCurrency();
    // The answer comes after he has played on and gone back to the map. That the map first shows
    // the old number proves that it was really late.
    server->Delay("StartPVEGame", 6);
    Tap("Pause");
    Tap("Restart");
    Begin();
    Tap("Pause");
    Tap("Ways/Leave");
    WaitForMap();
    ASSERT_EQ(TextOf("Lives/Icon/Amount"), std::to_string(lives));
    WaitUntil([&] { return Wallet().LifeCurrency() == lives - 1; }, "the late answer");
    // Gives the label a frame to follow the wallet.
    Frames(1);
    EXPECT_EQ(TextOf("Lives/Icon/Amount"), std::to_string(lives - 1));
    EXPECT_FALSE(Untold::Oldest()) << "he has left it himself";
}

TEST_F(Missions, NobodyAimsThroughTheQuitPopupAndEverybodyAfterIt) {
    SetBucks(5);
    // The brick starts in row 12, so a single turn leads to the failure and its revive.
    Play({{{BrickAt(0, 11, 9)}}});
    Wait(0.5);
    PressKey("Escape");
    WaitFor("Restart");
    PullAndLetGo();
    // The pull under the popup has not shot. After the revive the same pull has to work, which
    // proves that aiming was switched on again.
    EXPECT_TRUE(CanShoot());
    Shoot();  // the failure covers it
    Tap("Failed/Window/Content/Continue");
    WaitUntil(CanShoot);
    PullAndLetGo();
    EXPECT_FALSE(CanShoot());

    bool hasEnded = false;
    Referable listener;
    GameplayController::onGameEnded.Add(&listener, [&](GameplayController*) { hasEnded = true; });
    // Without a life there can be no other attempt, so the popup offers no restart.
    Wallet().SetLifeCurrency(0);
    Tap("Pause");
    WaitFor("Ways/Leave");
    EXPECT_FALSE(Sees("Restart"));
    Tap("Ways/Leave");
    WaitForMap();
    // Leaving by choice is no end of the game in the sense of this event.
    EXPECT_FALSE(hasEnded);
}

TEST_F(Missions, EveryFifthStartAsksForAnAdvertHoweverOftenItsPopupIsCovered) {
    Prepare({{{BrickAt(0, 0)}}});
    std::vector<int> asked;
    for (int start = 0; start < 10; ++start) {
        // The flag is reset before each start, so it tells about this one alone. Covering and
        // uncovering the popup must not count as another start.
        UIMissionCompletePopup::DisplayAdUponCompletion = false;
        UIPopupGroup::CloseAll();
        Mission()->Restart();
        Wait(0.4);
        UIPopupGroup::Open(std::make_shared<UIPVEQuitConfirmationPopupDM>());
        Wait(0.4);
        UIPopupGroup::Close(TypeOf<UIPVEQuitConfirmationPopupDM>());
        Wait(0.4);
        if (UIMissionCompletePopup::DisplayAdUponCompletion) asked.push_back(start);
    }
    ASSERT_EQ(asked.size(), 2u);
    // The distance is checked and not the positions, because starts before the loop have already
    // moved the count.
    EXPECT_EQ(asked[1] - asked[0], 5);
}

using TestRun = EngineTest;

TEST_F(TestRun, ByHandOpensNoPopupAndShowsNoPowerUps) {
    // Level and mode are static and have to be in place before the scenes load. The brick is one
    // row from the player's, so a single shot that misses it ends the game.
    LevelData::current = std::make_shared<LevelData>(LevelData{{{{BrickAt(0, 11, 9)}}}, 3, {5}});
    MatchMode::inTestMode = true;
    std::vector<bool> ends;
    Referable listener;
    GameplayControllerPVE::onTestGameEnded.Add(&listener, [&](bool wantsMore) { ends.push_back(wantsMore); });
    Scenes::Load("UIGameplayPVE");
    Scenes::Load("GameplayPVE");
    GameDriver::WaitUntil(MissionDriver::CanShoot);
    EXPECT_FALSE(GameDriver::Sees("PowerUps/Buttons"));
    // With one threshold there is no total to measure by, so the mark stays at the bar's left end.
    EXPECT_EQ(GameDriver::Find("Progress/First")->Rect()->AnchoredPosition().x, -262)
        << "it has no third star";
    MissionDriver::Player()->shootHandler->MakeLocalShoot(0);
    GameDriver::WaitUntil([&] { return !ends.empty(); });
    // The game reports its end once, and asks for no further one.
    EXPECT_THAT(ends, ElementsAre(false));
    EXPECT_FALSE(UIPopupGroup::IsPopupOpen());
}
}  // namespace
