/*
 * Checks the way between the menu and a duel, and what the back key does on it. The fixture starts
 * in the menu and then writes down each change of state: "2>3" when the way from the menu (2) to
 * the duel (3) begins, and "in 3" on arrival. Tests compare this journal or wait for its last
 * entry.
 */
#include "config/arena_set.h"
#include "engine/scenes/resources.h"
#include "engine/scenes/scene.h"
#include "match/gameplay_controller.h"
#include "pvp/game_pvp_game_state.h"
#include "screens/chests/open_chest_popup.h"
#include "tests/start/start_test.h"

using enum GameStateType;

class AppStates : public StartTest {
protected:
    Referable listener;
    std::vector<std::string> journal;

    // The listeners are added once the menu is reached, so the start itself leaves no entries.
    void SetUp() override {
        StartTest::SetUp();
        StartInMenu();
        auto* machine = GameStateManager::Instance();
        machine->onStateChange.Add(
            &listener, [this](auto from, auto to) { journal.push_back(Concat(int(from), ">", int(to))); });
        machine->onStateChanged.Add(&listener,
                                    [this](auto type) { journal.push_back(Concat("in ", int(type))); });
    }
    void WaitForTransition() {
        // Only arrivals start with an "i". With an older arrival as the last entry this holds at
        // once, so call it after a change has begun.
        WaitUntil([&] { return !journal.empty() && journal.back()[0] == 'i'; });
    }
};

TEST_F(AppStates, ADuelComesAndGoesBehindTheLoadingScreen) {
    auto* duel = GameStateManager::GetState<GamePVPGameState>();
    duel->CoinsAvailableForRecovery = 5;
    int calls = 0;
    GameStateManager::CallOnceAfterEnterState(
        &listener, [&] { ++calls; }, GamePVP);
    GameStateManager::GoToState(GamePVP);
    WaitUntil([] { return !Scenes::Find("UIOutgame"); });
    EXPECT_TRUE(CanTap("Common/LoadingScreen")) << "it covers all";
    EXPECT_EQ(calls, 0);
    WaitForTransition();
    EXPECT_THAT(journal, ElementsAre("2>3", "in 3"));
    EXPECT_EQ(calls, 1);
    EXPECT_FALSE(duel->CoinsAvailableForRecovery);
    EXPECT_FALSE(Scenes::Find("UITivaneMenu"));
    EXPECT_EQ(Resources::FindAsset<ArenaSet>("ArenaSet")->SelectedArena()->Id(), "arena_1");

    // Entering the duel has cleared the 5 from before; this 7 is set inside it and must survive
    // the way out.
    duel->CoinsAvailableForRecovery = 7;
    Scenes::FindFirst<GameplayController>()->QuitToMainMenu();
    WaitForMenu();
    EXPECT_FALSE(Scenes::Find("GameplayPVP") || Scenes::Find("UIGameplayPVP"));
    EXPECT_EQ(GameStateManager::Previous(), duel);
    EXPECT_EQ(duel->CoinsAvailableForRecovery, 7);

    WaitForTransition();
    GameStateManager::GoToState(GamePVP);
    WaitForTransition();
    // The callback was asked for once, so the second duel does not call it again.
    EXPECT_EQ(calls, 1);
}

TEST_F(AppStates, TheCurrentStateIsEnteredAnewOnlyByForce) {
    Ref<Scene> menu = Scenes::Find("UIOutgame");
    GameStateManager::GoToState(MainMenu);
    Wait(0.5);
    // The request is noted, but no arrival follows and the scene stays the same. Only the forced
    // one below replaces it.
    EXPECT_THAT(journal, ElementsAre("2>2"));
    EXPECT_TRUE(menu);

    GameStateManager::GoToState(MainMenu, true);
    WaitForTransition();
    EXPECT_FALSE(menu);
    EXPECT_TRUE(Scenes::Find("UIOutgame"));
}

TEST_F(AppStates, AQuickSecondPressOfTheBackKeyQuits) {
    int presses = 0;
    GameState::OnBackButtonPressed.Add(&listener, [&] { ++presses; });
    for (int i = 0; i < 2; ++i) {
        // The presses lie about 0.55 seconds apart, which is too slow to quit. The third follows
        // after about 0.4 and does.
        Wait(0.55);
        PressKey("Escape");
    }
    EXPECT_EQ(presses, 2) << "only the current state hears it";
    EXPECT_FALSE(App::IsQuitting());
    Wait(0.4);
    PressKey("Escape");
    EXPECT_TRUE(App::IsQuitting());
}

TEST_F(AppStates, TwoPressesOfTheBackKeyThatMeantNoQuittingLeaveTheGameOpen) {
    struct Case {
        const char* name;
        std::function<void()> prepare;
        double pause;  // seconds
    } cases[] = {{"a chest overlooks them", [] { UIOpenChestPopup::CustomOpen("Chest_Gold"); }, 0.2},
                 {"the machine has stalled in between, and less time has passed in the game",
                  [] { Time::SetScale(0.2f); }, 1.5}};
    // At a scale of 0.2, a pause of 1.5 seconds is 0.3 of game time. Measured in game time the two
    // presses would be quick enough to quit, so the real time has to decide.
    for (const Case& each : cases) {
        SCOPED_TRACE(each.name);
        each.prepare();
        Wait(1);
        PressKey("Escape");
        Wait(each.pause);
        PressKey("Escape");
        EXPECT_FALSE(App::IsQuitting());
        // The scale goes back before the wait, so that the next case starts at normal speed.
        Time::SetScale(1);
        Wait(1);
        UIPopupGroup::CloseAll();
    }
}
