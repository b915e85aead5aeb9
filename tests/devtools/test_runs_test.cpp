/*
 * Runs levels out of the editor as test games, played either by a drag of the test or by the bot,
 * and checks how each run leaves the editor. A level gets in as text, by its file name or through
 * the map. A button or a direct call then starts the run, and ExpectEditorBack waits for the
 * status line and reads the global state that a run changes: test mode, bot data, time scale and
 * scenes. The tests compare what must outlast a run, such as the server's messages or the painted
 * objects, from before and after.
 */
#include "config/arena_set.h"
#include "engine/draw/camera.h"
#include "engine/scenes/resources.h"
#include "match/aiming/ai.h"
#include "match/aiming/auto_test_data.h"
#include "match/match_mode.h"
#include "pve/gameplay_controller_pve.h"
#include "testing/mission_driver.h"
#include "tests/devtools/editor_test.h"

namespace {
constexpr const char* easyLevel =
    R"({"Balls": 3, "Waves": [{"objects": [{"type": 1, "x": 4, "y": 5, "health": 1}]}]})";
constexpr const char* hopelessLevel = R"({"Waves": [{"objects": [{"type": 1, "y": 11, "health": 999}]}]})";
// Even the bot, at its speed, neither wins nor loses this one within a second.
constexpr const char* longLevel =
    R"({"Balls": 1, "Waves": [{"objects": [{"type": 1, "x": 4, "y": 0, "health": 999}]}]})";

class TestRuns : public LevelEditor {
protected:
    void Shoot() {
        WaitUntil(MissionDriver::CanShoot, "the player's turn");
        Drag({270, 500}, {270, 350}, 0.7);  // at a turn's beginning nothing fires
    }
    // The wait has to come first, since the checks after it look once and don't wait.
    void ExpectEditorBack() {
        WaitFor("Status", 200);
        EXPECT_FALSE(MatchMode::inTestMode);
        EXPECT_FALSE(AutoTestData::Active());
        EXPECT_EQ(Time::Scale(), 1);
        EXPECT_FALSE(Scenes::Find("GameplayPVE") || Scenes::Find("UIGameplayPVE"));
        EXPECT_TRUE(Scenes::FindObject("EditorCamera"));
    }
};

TEST_F(TestRuns, EndInTheEditorAndLeaveTheAccountAlone) {
    StartInMenu();
    Wait(2);
    Scenes::UnloadAll();
    OpenText(easyLevel);
    // Forgets what starting in the menu has sent, so the loop at the end judges just the messages
    // of the two runs.
    server->received.clear();
    Tap("Play it");
    Shoot();
    ExpectEditorBack();
    EXPECT_THAT(TextOf("Status"), HasSubstr("Won in turn 1"));
    EXPECT_EQ(Shown("Rank1"), "100");

    WriteFile(PathOf("Hopeless"), hopelessLevel);
    Editor().LoadLevel("Hopeless");
    Tap("Play it");
    Shoot();
    ExpectEditorBack();
    EXPECT_THAT(TextOf("Status"), HasSubstr("Lost in turn 1"));
    Wait(2);
    for (const auto& message : server->received)
        EXPECT_EQ(message.call, "GetTime") << "only the root's own ping may go on";
}

TEST_F(TestRuns, CanBeLeftAtAnyMomentAndPaintNothing) {
    OpenText(longLevel);
    Tap("Brick");
    const std::vector<std::string> before = Objects();
    for (auto start : {&LevelEditorController::TestLevel, &LevelEditorController::TestLevelWithAI})
        for (int frames : {0, 1, 30}) {
            (Editor().*start)();
            // The second start follows without a frame between, so it meets a run that has barely
            // begun. After 30 frames there must still be one controller and one camera.
            Editor().TestLevel();
            Frames(frames);
            if (frames > 1) {
                EXPECT_EQ(Scenes::FindAll<GameplayControllerPVE>().size(), 1u);
                EXPECT_EQ(Camera::All().size(), 1u);
                // Painting during the run must not reach the level, which the comparison with the
                // earlier objects shows at the end.
                Paint(0, 0);
            }
            PressKey("Escape");
            ExpectEditorBack();
            EXPECT_FALSE(Sees("Report"));
        }
    EXPECT_EQ(Objects(), before);
}

TEST_F(TestRuns, TheBotPlaysAsManyGamesAsWantedAndReports) {
    Resources::FindAsset<ArenaSet>("ArenaSet")->SelectArena("arena_1");  // which has a weaker bot
    OpenText(easyLevel);
    for (int games : {1, 3}) {
        Tap("Let the bot play");
        // The first round keeps the default, which has to be one game. The limit is set after the
        // tap because the tap creates the instance, and before the next frame lets the bot play.
        if (games > 1) AutoTestData::instance->MaxGames = games;
        Frames(1);
        EXPECT_FALSE(Scenes::Find("UIGameplayPVE"));
        ExpectEditorBack();
        EXPECT_EQ(AI::dificullty, 30);
        EXPECT_THAT(TextOf("Report/Window/Content/Text"), HasSubstr(Concat("games:  ", games, " ")));
        PressKey("Escape");
        EXPECT_FALSE(Sees("Report"));
    }
}

TEST_F(TestRuns, EndForWhateverCanBePainted) {
    Open("Odd");
    // Fetched once and used between the runs, so the editor's map has to outlive them.
    auto* map = Scenes::FindFirst<LevelEditorMap>();
    auto letTheBotPlay = [&] {
        Tap("Let the bot play");
        ExpectEditorBack();
        Tap("Report/Window/Close");
    };
    letTheBotPlay();  // nothing at all
    for (const CarouselItemData& kind : Scenes::FindFirst<LevelEditorCarousel>()->CarouselItemsData()) {
        SCOPED_TRACE(kind.name);
        map->Clear();
        // Columns 0, 1 and 2 get rows 0, 2 and 4, then the pattern repeats. With row 14 added,
        // that makes 18 objects.
        for (int x = 0; x < 9; ++x)
            for (int y : {x % 3 * 2, 14}) map->CreateEditableObject(kind.type, x, y, 2, 0);
        letTheBotPlay();
        map->Clear();
        for (int x = 0; x < 9; ++x) map->CreateEditableObject(kind.type, x, 5, 1, 0);
        map->CreateEditableObject(ObjectType::Brick, 4, 8, 3, 0);
        letTheBotPlay();
    }
}
}  // namespace
