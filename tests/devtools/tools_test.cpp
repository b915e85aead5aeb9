/*
 * Tests the developer tools inside a running game: the terminal, the series of screenshots, the
 * console commands, the frame counter, the visibility callback, the assertions and the mesh
 * export. The DevTools tests drive the tools by keys, buttons or direct calls and read the result
 * from scene objects, files or logged errors. The terminal's content is reached through static
 * calls and shared by the tests, so SetUp empties it. The export needs no game and runs on the
 * plain engine fixture.
 */
#include <gmock/gmock.h>
#include "devtools/console_commands.h"
#include "devtools/screen_shooter.h"
#include "devtools/terminal/terminal_view.h"
#include "engine/draw/camera.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/scenes/scene.h"
#include "engine/ui/input_field.h"
#include "profile/tutorial_controller.h"
#include "profile/user_profile.h"
#include "profile/user_profile_settings.h"
#include "spare/devtools/debug_utilities.h"
#include "spare/devtools/fbx_exporter.h"
#include "testing/game_test.h"
#include "ui/localization/localization_service.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {
class DevTools : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        Terminal::Clear();
    }
    static std::vector<std::string> Rows() {
        std::vector<std::string> rows;
        for (auto* row : Scenes::FindAll<TerminalItemView>()) rows.push_back(row->Model.Text);
        return rows;
    }
};

TEST_F(DevTools, TheTerminalShowsTheLogAndEchoesOverTheWholeGame) {
    // Logged before the terminal's scene is loaded, so the line has to be stored apart from the
    // view and appear once the view opens.
    Terminal::LogSuccess("early");
    Scenes::Load("DevTools");
    StartInMenu();
    Reload();
    EXPECT_FALSE(Sees("Terminal/Panel"));
    LogWarning("<b>careful");
    PressKey("`");
    WaitFor("<b>careful");
    EXPECT_EQ(Rows()[0], "early");
    EXPECT_EQ(Rows()[1], "Console Ready");
    EXPECT_EQ(Scenes::FindFirst<TerminalItemView>()->Model.Color, (Color{0, 1, 0, 1})) << "as it was then";

    std::vector<std::string> heard;
    Terminal::Add(
        std::make_shared<TerminalInterpreter>("", [&](const std::string& text) { heard.push_back(text); }));
    Tap("Clear");
    // The spaces around the first entry are cut off, the empty one is neither passed on nor
    // echoed, and the keypad's key submits as well. Three entries therefore give two rows.
    for (auto [typed, key] : {std::pair("  win 3 ", "Return"), {"", "Return"}, {"again", "Keypad Enter"}}) {
        Input::FeedText(typed);
        PressKey(key);
    }
    EXPECT_THAT(heard, ElementsAre("win 3", "again"));
    EXPECT_THAT(Rows(), ElementsAre("win 3", "again"));
    EXPECT_EQ(Terminal::Instance().Items[0].Formatted, ">> win 3");
    // The interpreter holds a reference to the local vector, so it must be gone before the test
    // returns.
    Terminal::Instance().Interpreters.Clear();
    PressKey("`");
    EXPECT_FALSE(Sees("Terminal/Panel"));
    PressKey("`");
    PressKey("Escape");
    EXPECT_FALSE(Sees("Terminal/Panel")) << "it would stand there while the letters are shortcuts";
}

TEST_F(DevTools, TheTerminalKeepsTheLastLines) {
    Scenes::Load("DevTools");
    PressKey("`");
    Tap("Spam");
    Wait(7);
    EXPECT_EQ(Rows().size(), 51u);
    // With the 51 rows from before there are 651 lines. The newest 500 stay, so the first one left
    // is number 100 of this loop.
    for (int line = 0; line < 600; ++line) LogInfo(line);
    Frames(2);
    ASSERT_EQ(Rows().size(), 500u);
    EXPECT_EQ(Rows().front(), "100");
}

TEST_F(DevTools, ASeriesOfPicturesTakesAFreeNumberAndHidesTheStamp) {
    Scenes::Load("DevTools");
    auto* shooter = Scenes::FindFirst<ScreenShooter>();
    shooter->labels = {"9:16", "3:4"};
    std::filesystem::create_directories(folder / "data/screenshots");
    // The file belongs to the second label, yet it blocks number 1 for the whole series. The first
    // label's path is then made of index 0, number 2 and 9:16 with a dash for the colon.
    WriteFile(folder / "data/screenshots/1_1_3-4.png", "");
    PressKey("S");
    EXPECT_EQ(shooter->PathOf(0), folder / "data/screenshots/0_2_9-16.png");
    PressKey("S");
    EXPECT_FALSE(Sees("DevelopmentVersion"));
    Frames(12);
    EXPECT_TRUE(Sees("DevelopmentVersion"));
    EXPECT_EQ(shooter->number, 4);

    PressKey("`");
    // With the terminal open the key goes into its input, so no new series may start and the
    // number stays at 4.
    PressKey("S");
    Frames(12);
    EXPECT_EQ(shooter->number, 4) << "that was a letter";
}

TEST_F(DevTools, CommandsCheckTheirArguments) {
    StartInMenu();
    // These are a missing argument, one that is no number, and one on either side of the range.
    // Index 1 is accepted below.
    for (DebugConsole::Arguments args :
         {DebugConsole::Arguments{"lng"}, {"lng", "x"}, {"lng", "2"}, {"lng", "-1"}})
        EXPECT_FALSE(std::any_cast<bool>(ConsoleCommands::ChangeLanguage(args)));
    ConsoleCommands::ChangeLanguage({"lng", "1"});
    EXPECT_EQ(LocalizationService::Instance()->Language(), LanguageInfo::Polish);
    EXPECT_FALSE(std::any_cast<bool>(ConsoleCommands::Payback({"payback", "0"})));
    EXPECT_TRUE(std::any_cast<bool>(ConsoleCommands::Payback({"payback", "40"})));
    WaitFor("<sprite=0>40");
}

TEST_F(DevTools, SkippingTheTutorialEndsItsLessons) {
    StartInMenu();
    ConsoleCommands::ResetTutorial({});
    // The reference is taken once and read again after the skip, so the command has to change
    // these settings in place.
    const UserProfileSettings& settings = *UserProfile::Current()->Settings;
    EXPECT_FALSE(settings.IsTutorialStepCompleted(TutorialStep::tutorial_end));
    Ref<TutorialController> lessons = Scenes::FindFirst<TutorialController>();
    ASSERT_TRUE(lessons);
    ConsoleCommands::SkipTutorial({});
    EXPECT_TRUE(settings.IsTutorialStepCompleted(TutorialStep::tutorial_end));
    EXPECT_FALSE(lessons->object->IsActive());
}

TEST_F(DevTools, TheFrameRateIsWeightedWithTheTimeScale) {
    FPSCounter counter;
    Object::Create("Owner")->Add<RenderChecker>()->StartRoutine(counter.Sample());
    Time::SetScale(2);
    // Frames of 1/30 s alone would give 30 per second. At a time scale of 2 the counter must
    // report 30 * 2 = 60.
    Frames(40, 1.0 / 30);
    Time::SetScale(1);
    EXPECT_NEAR(counter.FPS(), 60, 0.1);
}

TEST_F(DevTools, ASpriteIsVisibleAsLongAsACameraSeesItsEdge) {
    Object::Create("Camera")->Add<Camera>();
    Object* brick = Object::Create("Brick");
    brick->Add<SpriteRenderer>()->sprite = Sprite::Find("brick/body");
    std::string told;
    brick->Add<RenderChecker>()->onVisibleChange.Add(brick,
                                                     [&](Object*, bool is) { told += is ? '+' : '-'; });
    // At 20 the brick is out of view and just the dot is added. At 0 it appears, at 10.1 its edge
    // is still seen and nothing is told, and at 10.3 it is gone: ".", "+.", ".", "-.".
    for (float y : {20.f, 0.f, 10.1f, 10.3f}) {
        brick->SetPosition({0, y, 0});
        Frames(1);
        told += '.';
    }
    EXPECT_EQ(told, ".+..-.");
}

// Without the third argument a false condition is ignored, and with it a true one reports nothing,
// so a single error is left.
TEST_F(DevTools, OnlyTheLongAssertionChecks) {
    Assertion::Assert(false, "short");
    Assertion::Assert(true, "holds", true);
    Assertion::Assert(false, "fails", true);
    EXPECT_THAT(TakeErrors(), ElementsAre("Assertion failed!\nfails"));
}

using Exporter = EngineTest;

TEST_F(Exporter, WritesMeshesByteForByte) {
    // Very small, very large and periodic values are among the numbers because the comparison of
    // bytes also covers how they are written.
    ExportedMesh full{.name = "full",
                      .vertices = {{0, 0, 0}, {0.1f, 2, -3}, {1e-7f, 1e20f, 0.5f}},
                      .triangles = {0, 1, 2},
                      .normals = {{0, 0, 1}, {1, 0, 0}, {-1, 0, 0}},
                      .colors = {{1, 0.1f, 0, 1}, {0, 1, 0, 0.5f}, {0, 0, 1 / 3.f, 1}},
                      .uv = {{0, 0}, {0.25f, 1}, {1, 0.1f}},
                      .uv2 = {{0, 1}, {1, 0}, {0.5f, 0.5f}}};
    // The strip has no name or colors and one uv2 entry for its ten vertices, and the bare mesh
    // ends up with five vertices and nothing else. The exporter has to cope with such uneven
    // lists.
    ExportedMesh strip{.triangles = {0, 1, 2, 1, 2, 3, 2, 3, 4, 3, 4, 5}, .uv2 = {{1, 1}}}, bare;
    for (float x = 0; x < 10; ++x) {
        strip.vertices.push_back({x, 1, 0});
        strip.normals.push_back({0, 1, 0});
        strip.uv.push_back({x, 0});
        if (x < 5) bare.vertices.push_back({x, 2, 0});
    }
    FBXExporter::ExportMesh({full, strip, bare}, folder / "meshes.fbx");
    // The path is resolved first, so that going up two folders starts from the real place of the
    // content even if it is reached through a link.
    const auto checkout = std::filesystem::canonical(BesideProgram("content/scenes")) / "../..";
    EXPECT_EQ(ReadFile(folder / "meshes.fbx"), ReadFile(checkout / "tests/devtools/meshes.fbx"));

    FBXExporter::ExportMesh({full}, folder / "a_rather_long_name.fbx");
    EXPECT_THAT(ReadFile(folder / "a_rather_long_name.fbx"), HasSubstr("\"Model::full\""));
    EXPECT_THROW(FBXExporter::ExportMesh({}, folder / "none.fbx"), std::invalid_argument);
    EXPECT_THROW(FBXExporter::ExportMesh({full}, folder / "no/folder.fbx"), std::system_error);
}
}  // namespace
