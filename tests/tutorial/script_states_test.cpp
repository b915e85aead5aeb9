/*
 * Plays the first duel by a script of its own, to try states that place objects on the board,
 * highlight them and wait for taps. AnotherScript overrides Content, so the game starts from a
 * content folder in which only the script differs. The test compares the board with the script,
 * then taps through both waiting states to the first ordinary shot.
 */
#include <gmock/gmock.h>
#include <fstream>
#include "engine/objects/layers.h"
#include "match/board/grid_controller.h"
#include "match/objects/brick.h"
#include "tests/tutorial/tutorial_test.h"

namespace {
namespace fs = std::filesystem;

// Paths start at the state that holds them: "../../Lesson" climbs over Opening to Script and goes
// down to Lesson. Of the objects, the second wants a cell that is already taken and the third lies
// off the board.
constexpr const char* script = R"({"name": "Script", "children": [
  {"template": "Tutorial/Lesson"},
  {"name": "Opening", "GameplayStatesContainer": {"states": ["Start", "Create", "First", "Second", "End"]}, "children": [
    {"name": "Start", "TutorialStateStart": {"camera": "../../Lesson", "completeStepOnExit": true, "newStep": "match_start"}},
    {"name": "Create", "TutorialStateCreateArenaObjects": {"objectsToCreate": [
      {"ObjectType": "BombBrick", "Owner": "Top", "X": 2, "Y": 3, "Life": 7, "Highlight": true, "Name": "Marked"},
      {"ObjectType": "Brick", "Owner": "Bottom", "X": 2, "Y": 3, "Highlight": true, "Name": "Too late"},
      {"ObjectType": "Brick", "X": 9, "Y": 3},
      {"ObjectType": "PlusBonus", "Owner": "Bottom", "X": 5, "Y": 8}]}},
    {"name": "First", "TutorialStateTapToContinue": {"tapObject": "../../Lesson/Go on"}},
    {"name": "Second", "TutorialStateTapToContinue": {"tapObject": "../../Lesson/Aim"}},
    {"name": "End", "TutorialStateEnd": {"camera": "../../Lesson", "disableHightlightsOnEnter": true}}]},
  {"name": "Round 1", "GameplayStatesContainer": {}}, {"name": "Round 2", "GameplayStatesContainer": {}},
  {"name": "Round 3", "GameplayStatesContainer": {}}, {"name": "Round 4", "GameplayStatesContainer": {}}]})";

// The game with a script of the states that ours has no use for.
class AnotherScript : public NewPlayerTest {
    // Links what is shipped, except for the templates. Those are copied, because writing
    // Script.json through a link would change the shipped file.
    std::string Content() override {
        const fs::path shipped = NewPlayerTest::Content(), content = folder / "content";
        fs::create_directories(content);
        for (const fs::path& part : fs::directory_iterator(shipped))
            if (part.filename() != "templates") fs::create_symlink(part, content / part.filename());
        fs::copy(shipped / "templates", content / "templates", fs::copy_options::recursive);
        std::ofstream(content / "templates/Tutorial/Script.json") << script;
        return content;
    }
};

TEST_F(AnotherScript, PlacesObjectsAndWaitsForOneTapAtATime) {
    BeginFirstDuel();
    WaitFor("Lesson/Go on");
    // Only the object off the board is reported. The one that came too late for its cell is
    // dropped without an error.
    EXPECT_THAT(TakeErrors(), testing::ElementsAre("Out of bounds, 9, 3"));
    auto at = [](int x, int y) { return Duel()->Grid()->GetCell(x, y)->ArenaObject(); };
    auto* brick = dynamic_cast<Brick*>(at(2, 3));
    ASSERT_TRUE(brick && at(5, 8));
    EXPECT_EQ(brick->object->name, "Marked");
    EXPECT_EQ(brick->Life(), 7);
    EXPECT_EQ(brick->MaxLife(), 14);
    EXPECT_EQ(brick->object->layer, LayerByName("Tutorial"));
    EXPECT_EQ(at(5, 8)->objectType(), ObjectType::PlusBonus);
    EXPECT_EQ(at(5, 8)->Owner(), PlayerType::Bottom);

    // Time alone doesn't end the state, and one tap ends one state only, though both taps hit the
    // same place.
    Wait(10);
    ASSERT_TRUE(Sees("Lesson/Go on"));
    TapAt({270, 480});
    Wait(1);
    EXPECT_FALSE(Sees("Lesson/Go on"));
    ASSERT_TRUE(Sees("Lesson/Aim"));
    TapAt({270, 480});
    WaitUntil(CanShoot, "an ordinary shot");
    EXPECT_NE(brick->object->layer, LayerByName("Tutorial"));
}
}  // namespace
