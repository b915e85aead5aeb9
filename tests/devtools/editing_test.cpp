/*
 * Works the level editor as a user would, by taps, clicks and typing, and judges it by the status
 * text, the objects on the map and the saved files. A test opens a level first; then come edits,
 * and at the end Save or a look at the map. Several tests are about what must not happen: work
 * replaced unasked, a bad file taken in, or a value changed that nobody touched.
 */
#include <algorithm>
#include "base/json.h"
#include "devtools/level_editor/level_editor_parser.h"
#include "tests/devtools/editor_test.h"

namespace {
TEST_F(LevelEditor, SavesWhatWasPaintedAsWaves) {
    Open("Fresh");
    Paint(0, 0);
    EXPECT_THAT(Objects(), IsEmpty()) << "no kind is picked";
    Tap("Brick");
    // The health applies to what is painted afterwards, so it is written before the first brick.
    Write("GlobalHealth/Input", "7");
    Paint(0, 0);
    // Rows 0 to 12 form the first wave and are stored upside down: row 0 becomes y = 12 and row 12
    // becomes y = 0. From row 13 on a row is a wave of its own with y = 0, so row 14, left blank,
    // is saved as an empty wave.
    Paint(8, 12);
    Tap("Plus");
    Paint(3, 13);
    Tap("Half");
    Paint(4, 15);
    // One step left of 0 wraps to 270.
    Tap("Rotation/Left");
    Tap("Health/Right");
    Write("Balls/Input", "25");
    Write("Rank3/Input", "12000");
    Tap("Save");

    EXPECT_THAT(TextOf("Status"), HasSubstr("Saved"));
    // Health/Right raised 7 to 8 for the last piece alone. The first two ranks weren't touched and
    // keep the values of a fresh level.
    LevelData painted{.Waves = {{{{ObjectType::Brick, 0, 12, 7}, {ObjectType::Brick, 8, 0, 7}}},
                                {{{ObjectType::PlusBonus, 3, 0, 7}}},
                                {},
                                {{{ObjectType::HalfBrick, 4, 0, 8, 270}}}},
                      .Balls = 25,
                      .ScorePerRank = {300, 4600, 12000}};
    EXPECT_EQ(ToJson(*LevelData::Load("Fresh")), ToJson(painted));
    EXPECT_EQ(Shown("Rank1"), "300");
}

TEST_F(LevelEditor, OpensAndSavesEveryLevelUnchanged) {
    namespace fs = std::filesystem;
    // Its values lie beyond what the pickers take, such as 5000 balls or a turn of 45, and must
    // survive unclamped. It passes through Deserialize and Serialize first, since the comparison
    // is by bytes and hand-written JSON has another layout.
    WriteFile(PathOf("Odd"), LevelData::Serialize(*LevelData::Deserialize(R"({
        "Balls": 5000, "ScorePerRank": [100, 2], "BonusBalls": 3, "Waves": [
        {"objects": [{"type": 7, "x": 2, "y": 5}, {"type": 7, "x": 8, "y": 7}, {"type": 7}], "instantSkip": true},
        {"objects": [{"type": 2, "x": 8, "health": 4000, "rotation": 45}], "instantSkip": true}]})")));
    Open("Level1");
    // The names are gathered first because the loop below removes and creates files in that very
    // folder.
    std::vector<std::string> names;
    for (const auto& file : fs::directory_iterator(folder / "content/texts/Levels"))
        if (file.path().extension() == ".json") names.push_back(file.path().stem());
    // With no levels found the loop would pass without testing a thing.
    ASSERT_GT(names.size(), 3u);
    for (const std::string& name : names) {
        const std::string before = ReadFile(PathOf(name));
        Editor().LoadLevel(name);
        // With the old file gone, the comparison can't succeed unless Save has really written.
        fs::remove(PathOf(name));
        Editor().Save();
        EXPECT_EQ(ReadFile(PathOf(name)), before) << name;
    }
    EXPECT_EQ(fs::status(PathOf("Level1")).permissions(), fs::perms(0644)) << "as git has it";
}

TEST_F(LevelEditor, AsksBeforeItReplacesNewerWork) {
    Open("Level1");
    const std::string newer = ReadFile(PathOf("Level2"));
    WriteFile(PathOf("Level1"), newer);
    // A double tap counts as one question, not as question and consent, so the file stays as it
    // is.
    DoubleTap("Save");
    EXPECT_THAT(TextOf("Status"), HasSubstr("was changed"));
    EXPECT_EQ(ReadFile(PathOf("Level1")), newer);
    for (int time : {1, 2}) {  // its own work is no news
        Tap("Save");
        EXPECT_THAT(TextOf("Status"), HasSubstr("Saved")) << time;
    }
    EXPECT_NE(ReadFile(PathOf("Level1")), newer);
}

TEST_F(LevelEditor, RefusesAFileThatTheGridCannotHold) {
    // The grid takes x from 0 to 8 and y from 0 to 12. Left-out coordinates are 0, which is why
    // the two objects of the fourth case collide. In a second wave y has to be 0.
    struct Case {
        const char *waves, *told;
    } cases[] = {{R"({"objects": [{"type": 1, "x": 9}]})", "outside the grid"},
                 {R"({"objects": [{"type": 1, "y": 13}]})", "outside the grid"},
                 {R"({"objects": [{"type": 1, "y": -1}]})", "outside the grid"},
                 {R"({"objects": [{"type": 1}, {"type": 7}]})", "shares its cell"},
                 {R"({"objects": [{"type": 77}]})", "can't be opened"},
                 {R"({"objects": [{"type": 19}]})", "the palette lacks"},
                 {R"({}, {"objects": [{"type": 1, "y": 1}]})", "off row 0"},
                 {"oops", "can't be opened"}};
    // This level stays open throughout; its health of 2 tells it from anything the bad files
    // contain.
    OpenText(R"({"Waves": [{"objects": [{"type": 1, "health": 2}]}]})");
    for (auto [waves, told] : cases) {
        const std::string text = Concat(R"({"Waves": [)", waves, "]}");
        WriteFile(PathOf("Bad"), text);
        Editor().LoadLevel("Bad");
        EXPECT_THAT(TextOf("Status"), HasSubstr(told));
        // A refused file leaves the map as it was; y = 0 in the file is row 12 here.
        EXPECT_THAT(Objects(), ElementsAre("Brick, 0, 12, 2, 0"));
        // Saving now must not put the old map into the file that was refused.
        Editor().Save();
        EXPECT_EQ(ReadFile(PathOf("Bad")), text);
        EXPECT_EQ(TakeErrors().size(), 3u);
    }
}

TEST_F(LevelEditor, SaysWhySavingFailed) {
    Open("Fresh");
    const std::string other = ReadFile(PathOf("Level1"));
    // A directory takes the name Blocked.json.new, so no file can be written there.
    std::filesystem::create_directory(PathOf("Blocked") + ".new");
    for (auto [name, told] :
         {std::pair{"Level1", "another level"}, {"../Up", "only letters"}, {"Blocked", "write"}}) {
        // The name decides where Save writes: onto a level that isn't the open one, out of the
        // folder, or to the blocked place.
        Write("File/Name", name);
        Tap("Save");
        EXPECT_THAT(TextOf("Status"), HasSubstr(told));
        EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Saving level failed"), HasSubstr(told)));
    }
    EXPECT_EQ(ReadFile(PathOf("Level1")), other);
}

TEST_F(LevelEditor, WarnsOnceBeforeOpeningDropsChanges) {
    Open("Fresh");
    Tap("Brick");
    Paint(1, 1);
    Write("File/Name", "Level1");
    // Both taps of the pair together give one warning, so the brick is still there; the separate
    // tap after it opens the level.
    DoubleTap("Open");
    EXPECT_EQ(Objects().size(), 1u);
    Tap("Open");
    EXPECT_THAT(TextOf("Status"), HasSubstr("Opened Level1"));
}

TEST_F(LevelEditor, PickersShowTheLevelAndTakeOnlyTheirOwnValues) {
    OpenText(R"({"Balls": 30, "ScorePerRank": [5, 600, 7000], "Waves": [{"objects": [
        {"type": 6, "x": 0, "y": 12, "rotation": 270}, {"type": 1, "x": 1, "y": 12, "health": 9}]}]})");
    Tap("Rank2/Right");
    EXPECT_EQ(Shown("Rank2"), "601");
    // 1000 is above the limit and "many" is no number, so the picker goes back to 30; 999 is just
    // allowed.
    for (auto [typed, shown] : {std::pair{"1000", "30"}, {"many", "30"}, {"999", "999"}}) {
        Write("Balls/Input", typed);
        EXPECT_EQ(Shown("Balls"), shown);
    }
    // A click on a filled cell takes up its object instead of painting, and the pickers then show
    // what that kind has: a turn but no health.
    Paint(0, 0);
    EXPECT_FALSE(Sees("Brush/Health"));
    Write("Rotation/Input", "45");
    EXPECT_EQ(Shown("Rotation"), "270");
    // 270 and a quarter more make 0, and the object in the cell turns along, as the last check
    // shows.
    Tap("Rotation/Right");
    Paint(1, 0);
    EXPECT_FALSE(Sees("Brush/Rotation"));
    EXPECT_EQ(Shown("Health"), "9");
    EXPECT_THAT(Objects(), ElementsAre("BounceBonus, 0, 0, 0, 0", "Brick, 1, 0, 9, 0"));
}

TEST_F(LevelEditor, ATypedNumberReplacesTheOneThatStandsThere) {
    OpenText(R"({"ScorePerRank": [1, 460, 100000]})");
    // One tap marks the whole number, so the first digit replaces it, and leaving without typing
    // keeps it. A second tap drops the mark, and 0 is added to 460 to make 4600.
    struct Case {
        const char* setting;
        int taps;
        const char *typed, *shown;
    } cases[] = {{"GlobalHealth", 1, "20", "20"},
                 {"Rank3", 1, "750", "750"},  // its field is full
                 {"Rank2", 1, "", "460"},
                 {"Rank2", 2, "0", "4600"}};
    for (auto [setting, taps, typed, shown] : cases) {
        for (int tap = 0; tap < taps; ++tap) Tap(Concat(setting, "/Input"));
        for (char digit : std::string_view(typed)) {
            // Digits come one per frame, as from a keyboard; fed together they wouldn't show
            // whether the second one replaces the first.
            Input::FeedText(std::string(1, digit));
            Frames(1);
        }
        Paint(0, 0);  // it takes no Return
        EXPECT_EQ(Shown(setting), shown);
    }
}

TEST_F(LevelEditor, PaintsAndErasesOnlyWhatIsSeen) {
    Open("Fresh");
    Tap("Brick");
    Paint(2, 20);  // behind the bar with the level's name
    EXPECT_THAT(Objects(), IsEmpty());
    // The button stays down while the pointer moves, with a frame at each cell so that none is
    // passed over.
    Input::FeedButton(PointerButton::Right, true);
    for (int x : {1, 2, 3}) {
        Input::FeedPointer(CellPlace(x, 5));
        Frames(1);
    }
    Input::FeedButton(PointerButton::Right, false);
    Frames(1);

    Tap("File/Name");
    PressKey("D");
    // This click also takes the focus from the name field, so the next D reaches the editor and
    // switches to erasing.
    Paint(2, 5);
    EXPECT_EQ(Objects().size(), 3u) << "that was a letter of the name";
    PressKey("D");
    Paint(2, 5);
    // Erasing an empty cell does nothing; were the brush still painting, a brick would appear
    // here.
    Paint(7, 7);
    EXPECT_THAT(Objects(), ElementsAre("Brick, 1, 5, 1, 0", "Brick, 3, 5, 1, 0"));
}

TEST_F(LevelEditor, PaletteHasEveryKindAndGoesRound) {
    Open("Fresh");
    for (int kind = 0; kind <= int(ObjectType::TankBrick); ++kind)
        EXPECT_EQ(!Editor().TypeToSprite(ObjectType(kind)),
                  kind == 0 || kind == int(ObjectType::DefenseBrick));
    // The place is kept because the items move while the place of the click doesn't.
    const Vector2 first = PlaceOf(Find("Brick"));
    Tap("Brick");
    // A second tap on the picked item lets go of it.
    Tap("Brick");
    EXPECT_FALSE(LevelEditorCarousel::HighlightedItem);

    Tap("Palette/Left");
    Tap("Palette/Left");
    // The items glide, so a click before they rest could hit a neighbour.
    Wait(0.6);
    Click(first);
    EXPECT_EQ(LevelEditorCarousel::HighlightedItem->Data.type, ObjectType::Bomb)
        << "four back from the first";

    auto moved = [](float distance, float direction) {
        const float before = PlaceOf(Find("Bomb")).x;
        auto* palette = Scenes::FindFirst<LevelEditorCarousel>();
        // A direction of 0 picks the overload without one, where the sign of the distance decides.
        // With a direction the two signs multiply, so -20 and -1 go to the right.
        direction == 0 ? palette->MoveItems(distance, 0.1f) : palette->MoveItems(distance, direction, 0.1f);
        Wait(0.2);
        return std::round(PlaceOf(Find("Bomb")).x - before);  // a pixel is two canvas units
    };
    // A braced list is evaluated from left to right, which keeps the four moves in order.
    EXPECT_THAT((std::vector{moved(20, 0), moved(-20, 0), moved(20, -1), moved(-20, -1)}),
                ElementsAre(10, -10, -10, 10));

    const float before = PlaceOf(Find("Bomb")).x;
    // A drag that is mostly vertical must not move the palette.
    Drag(first, first + Vector2{5, -80});
    EXPECT_EQ(PlaceOf(Find("Bomb")).x, before);
    Drag(first, first + Vector2{100, 0});
    EXPECT_GT(PlaceOf(Find("Bomb")).x, before + 50);
    EXPECT_EQ(LevelEditorCarousel::HighlightedItem->Data.type, ObjectType::Bomb) << "a drag picks nothing";
}

TEST_F(LevelEditor, ImportsNineOfElevenColumns) {
    // From column 10 down to column 0.
    Open("Level1", "1,1,0,0,25,1,99,7,1,1,1\r\n5, 9,0,0,7,5000,4,3,1,6,5\r\n");
    const size_t before = Objects().size();
    // The two zeros belong to blank cells and don't count as the lowest health.
    EXPECT_EQ(TextOf("Range"), "Original health:\n1-5000");
    // Columns 0 and 10 are struck out from the start. Column 3 makes three, which leaves eight for
    // nine places, so Apply is refused.
    Click(PlaceOf(Find("Markers/Column3")));
    Tap("Apply");
    PressKey("D");
    for (int cell = 0; cell < 9 * 13; ++cell) Paint(cell % 9, cell / 9);
    EXPECT_EQ(Objects().size(), before) << "three columns are struck out, and the preview covers the grid";

    // Tapping a struck column brings it back, so 3 and 10 are now left out.
    Tap("Markers/Column0");
    Write("Percent", "50");
    Tap("Apply");
    // Half of 5 is 2.5 and becomes 2, half of 7 is 3.5 and becomes 4: halves go to the even
    // number. Half of 1 is raised to 1, and 2500 is cut to 999. Column 4 moves up to x = 3 because
    // column 3 is missing.
    EXPECT_THAT(Objects(), ElementsAre("Brick, 0, 1, 2, 0", "Brick, 1, 1, 3, 0", "Brick, 2, 1, 1, 0",
                                       "Brick, 3, 1, 2, 0", "Brick, 4, 1, 999, 0", "HalfBrick, 5, 1, 4, 180",
                                       "Brick, 8, 1, 4, 0"));
    EXPECT_FALSE(Sees("Preview"));
}

TEST_F(LevelEditor, RefusesAnImportThatIsNoTwoListsOfNumbers) {
    // A proper import comes first, and cancelling it gives the state that the bad ones must leave
    // alone.
    Open("Level1", "1\n1");
    Tap("Cancel");
    const std::vector<std::string> before = Objects();
    for (auto [text, told] :
         {std::pair{"1,x\n1,1", "\"x\" is no number"}, {"1,1\n1", "2 codes, but 1"}, {"", "two lines"}}) {
        WriteFile(EditorRequest::importFile, text);
        Tap("File/Import");
        EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr(told)));
        EXPECT_FALSE(Sees("Preview"));
        // Apply is called directly because its button is out of sight; with nothing imported it
        // must not touch the map.
        Scenes::FindFirst<LevelEditorParser>()->Apply();
        EXPECT_EQ(Objects(), before);
    }
}
}  // namespace
