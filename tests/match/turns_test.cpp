/*
 * Runs the states of a turn one at a time, on a match whose turn, wave, arena and mode the test
 * sets by hand. Begin adds the state under test with a Stop behind it; Enter goes to that state,
 * lets time pass and expects that it has led on, so a state that hangs fails its test. Results are
 * read from the board as text with KindsAt and LivesByCell, or from the story that Stop and the
 * events write. Errors that a test provokes are collected with TakeErrors.
 */
#include <gmock/gmock.h>
#include "base/guid.h"
#include "config/init_data.h"
#include "match/level_data.h"
#include "match/states/attack_enemy_bricks.h"
#include "match/states/create_bonuses.h"
#include "match/states/create_bricks.h"
#include "match/states/create_formation.h"
#include "match/states/create_wave.h"
#include "match/states/generate_objects.h"
#include "match/states/move_objects.h"
#include "match/states/sudden_death.h"
#include "tests/match/match_test.h"

using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::SizeIs;
using Mode = GameplayController::GameMode;

namespace {
// Tells when it is entered and left, and stays until the test moves on.
struct Stop : GameplayState {
    // Null for a stop that nobody listens to.
    std::vector<std::string>* story = nullptr;
    void OnEnter() override {
        if (story) story->push_back("enter");
    }
    void OnExit() override {
        if (story) story->push_back("exit");
    }
};

// An arena without special bricks.
ArenaData PlainArena(const char* bricksWeights, const char* bonusesWeights = "") {
    ArenaData arena;
    arena.BricksWeightsData = bricksWeights;
    arena.BonusesWeightsData = bonusesWeights;
    // Far more rows than the tests let pass, so that no special brick falls due unless a test
    // raises the counters itself.
    arena.MustToHappen = arena.KnightMustToHappen = arena.TankMustToHappen = 1000;
    return arena;
}
// Ordinary play ends with turn 10, so turn 11 is the first of sudden death. Without a list, sudden
// death costs no health.
ArenaData ArenaWithSuddenDeath(std::vector<int> healthDrop = {}) {
    ArenaData arena;
    arena.BaseGameplayMaxTurns = 10;
    arena.SuddenDeathHealthDrop = std::move(healthDrop);
    return arena;
}

class Turns : public MatchTest {
protected:
    std::vector<std::string> story;

    // Starts the match anew with this state and one that ends its work.
    template <class T>
    T* Begin(const ArenaData& arena = {}) {
        // The arena has to be set before the start, because a state takes it over when it is
        // initialized.
        match->SetArena(arena);
        T* state = match->AddState<T>();
        match->AddState<Stop>()->story = &story;
        match->StartGame(false);
        return state;
    }
    // With 0 seconds no frame runs, so the state has to lead on within the call.
    template <class T>
    void Enter(T* state, float seconds = 0) {
        match->GoToState<T>();
        Frames(int(seconds * 60));
        EXPECT_NE(match->CurrentState(), state) << "it leads on";
    }
    // One entry for each column, the number of the object's type or a dot: "22 20 . " is a tank, a
    // knight and an empty cell.
    std::string KindsAt(int row) {
        std::string kinds;
        for (GridCell* cell : grid->GetHorizontalLine(row))
            kinds += cell->Taken() ? ToText(int(cell->ArenaObject()->objectType())) + " " : ". ";
        return kinds;
    }
    // Entries read "x,y life" and come column by column, from the top down: "0,2 3" stands before
    // "8,1 7".
    std::vector<std::string> LivesByCell() {
        std::vector<std::string> lives;
        for (const auto& cell : grid->Cells())
            if (cell->Taken())
                lives.push_back(Concat(cell->X(), ",", cell->Y(), " ", cell->ArenaObject()->Model()->Value));
        return lives;
    }
};
}  // namespace

TEST_F(Turns, WrapAdvancesTheWaveOnlyForTheStartingPlayer) {
    struct Case {
        PlayerType current;
        int wave;
        std::vector<std::string> story;
    } cases[] = {
        {PlayerType::Bottom, 2, {"turn changed", "next wave", "exit", "enter", "turn begun"}},
        {PlayerType::Top, 1, {"turn changed", "exit", "enter", "turn begun"}},
    };
    // This is the only state, so each NextState goes past the end of the list and begins a new
    // turn.
    match->AddState<Stop>()->story = &story;
    match->onTurnChanged.Add(match, [this](GameplayController*) { story.push_back("turn changed"); });
    match->onNextWaveStarted.Add(match, [this] { story.push_back("next wave"); });
    // This event comes in ordinary turns as well, and only after the first state has been entered.
    match->onSuddenDeathStateEntered.Add(match,
                                         [this](GameplayController*) { story.push_back("turn begun"); });
    for (const Case& c : cases) {
        match->SetTurn(1);
        match->StartGame(true);
        match->SetCurrentPlayer(c.current == PlayerType::Top ? match->top : match->bottom);
        // Forgets what StartGame has written, so that the story holds the wrap alone.
        story.clear();
        match->NextState();
        EXPECT_EQ(match->CurrentTurn(), 2);
        EXPECT_EQ(match->CurrentWave(), c.wave);
        EXPECT_EQ(story, c.story) << "current player " << int(c.current);
    }
}

// Ending a match before any state was entered must do no harm, and a start afterwards works as
// usual. After the second end, the first stop is left but the second is never entered.
TEST_F(Turns, NoStateIsEnteredAfterTheEnd) {
    match->EndGame();  // before any state was entered
    match->AddState<Stop>()->story = &story;
    match->AddState<Stop>()->story = &story;
    match->StartGame(true);
    match->EndGame();
    match->NextState();
    EXPECT_THAT(story, ElementsAre("enter", "exit"));

    // There are two states, so 2 is the first index past them.
    match->GoToState(2);
    match->GoToState(-1);
    match->GoToState<GameplayStateCreateWave>();
    // The index has moved on to the second state although that was not entered, and the three
    // failed calls leave it there.
    EXPECT_EQ(match->CurrentStateIndex(), 1);
    EXPECT_THAT(TakeErrors(), ElementsAre("Invalid state index: 2", "Invalid state index: -1",
                                          "State not found: GameplayStateCreateWave"));
}

TEST_F(Turns, ADelayMayWaitForNothing) {
    struct Waiting : Stop {
        // The callback is empty. 12 frames are 0.2 s, twice the delay, so the moment to call it
        // does come.
        void OnEnter() override { Delay(0.1f, {}); }
    };
    match->AddState<Waiting>();
    match->StartGame(true);
    Frames(12);
    EXPECT_THAT(TakeErrors(), ElementsAre());
}

TEST_F(Turns, AMissionEntersItsFirstStateItselfAfterARestart) {
    match->AddState<Stop>()->story = &story;
    match->mission = true;
    match->StartGame(true);
    // The restart leaves the state but doesn't enter it again. Outside a mission, StartGame(true)
    // alone brings the "enter".
    match->Restart();
    EXPECT_THAT(story, ElementsAre("enter", "exit"));
}

TEST_F(Turns, RowsAreFilledFromTheArenasWeights) {
    // Each entry is a type and its chance in percent. 100 always gives a brick and 0 never, so the
    // rows are certain in spite of the drawing.
    ArenaData plain = PlainArena("1:100,1:100,2:100,1:0,3:100");
    ArenaData full = plain;
    // Eleven certain bricks for nine columns: the row has to be cut.
    full.BricksWeightsData = "1:100,1:100,1:100,1:100,1:100,1:100,1:100,1:100,1:100,1:100,1:100";
    ArenaData special = plain;
    special.SpecialBrickChance = 100;
    // Every place becomes special here. The knight needs a pause before it may come again, so the
    // places after it get shields.
    special.KnightBrickWeight = 1;
    special.KnightMinimumRoundsCooldown = 1;
    struct Case {
        const char* name;
        ArenaData arena;
        Mode mode;
        int rowsWithoutSpecials;
        std::vector<ObjectType> row;
    } cases[] = {
        {"as drawn",
         plain,
         Mode::Basic,
         0,
         {ObjectType::Brick, ObjectType::Brick, ObjectType::HalfBrick, ObjectType::DiamondBrick}},
        {"no more than fit", full, Mode::Basic, 0, std::vector<ObjectType>(9, ObjectType::Brick)},
        {"knights after their pause, then shields",
         special,
         Mode::Basic,
         2,
         {ObjectType::KnightBrick, ObjectType::ShieldedBrick, ObjectType::ShieldedBrick,
          ObjectType::ShieldedBrick}},
        {"one that is due, before all others",
         plain,
         Mode::Basic,
         2000,
         {ObjectType::TankBrick, ObjectType::KnightBrick, ObjectType::ShootingBrick,
          ObjectType::DiamondBrick}},
        {"tanks in sudden death", special, Mode::SuddenDeath, 0,
         std::vector<ObjectType>(4, ObjectType::TankBrick)},
    };
    auto* state = match->AddState<GameplayStateGenerateObjects>();
    for (const Case& c : cases) {
        match->SetArena(c.arena);
        match->mode = c.mode;
        match->StartGame(false);
        state->OnInitialize();  // a duel does it once: it keeps its arena
        // One state serves all the cases, so its counters have to be set anew for each. 2 is past
        // the knight's pause of 1; 2000 is past the limit of 1000, which makes a tank, a knight
        // and a shooting brick due together.
        state->TurnsWithoutShootingBricks = state->TurnsWithoutKnightBricks = state->TurnsWithoutTankBricks =
            c.rowsWithoutSpecials;
        state->Regenerate();
        EXPECT_EQ(state->GetRow(0), c.row) << c.name;
    }
}

TEST_F(Turns, ASpecialBrickComesOnceMoreInTheNextTurn) {
    ArenaData arena = PlainArena("1:100");
    arena.MustToHappen = 3;
    auto* state = Begin<GameplayStateGenerateObjects>(arena);
    // 6 rows without one is past the limit of 3, so the first row already has a shooting brick in
    // place of its only brick.
    state->TurnsWithoutShootingBricks = 6;
    std::vector<size_t> lengths;
    for (int turn = 0; turn < 3; ++turn) {
        state->Regenerate();
        lengths.push_back(state->GetRow(0).size());
    }
    // The second row has the drawn brick and the special one that comes again; the third is back
    // to one.
    EXPECT_THAT(lengths, ElementsAre(1, 2, 1));
}

TEST_F(Turns, RowsFromAPeerAreChecked) {
    auto* state = Begin<GameplayStateGenerateObjects>();
    // Two rows are required, though either may be empty. 22 is the number of the tank.
    ASSERT_TRUE(state->SetObjectTypesCurrent({{1, 22}, {}}));
    EXPECT_THAT(state->GetRow(0), ElementsAre(ObjectType::Brick, ObjectType::TankBrick));
    // In turn: one row instead of two, an unknown type, a negative type, and ten bricks for nine
    // columns.
    for (const std::vector<std::vector<int>>& bad :
         {std::vector<std::vector<int>>{{1}}, {{1}, {99}}, {{-1}, {}}, {{1}, std::vector<int>(10, 1)}})
        EXPECT_FALSE(state->SetObjectTypesCurrent(bad));
    // A rejected message leaves the rows as they were.
    EXPECT_THAT(state->GetRow(0), SizeIs(2));
    EXPECT_THAT(TakeErrors(), SizeIs(4));
}

TEST_F(Turns, BonusesFromAPeerMustBeOfTheArena) {
    auto* state = Begin<GameplayStateCreateBonuses>(PlainArena("", "7:100,4:50,7:10"));
    // The arena lists 7 twice and 4 once, and a peer may send no more of each than that. Fewer are
    // fine, since the drawing may have left some out.
    for (const std::vector<int>& good : {std::vector<int>{}, {7, 7}, {7, 4, 7}})
        EXPECT_TRUE(state->SetObjectTypes(good));
    // In turn: far too many, a third 7, a type that the arena doesn't have, a negative one, and a
    // second 4.
    for (const std::vector<int>& bad : {std::vector<int>(5000, 10), {7, 7, 7}, {1}, {-1}, {4, 4}})
        EXPECT_FALSE(state->SetObjectTypes(bad));
    // Still the last list that was accepted.
    EXPECT_THAT(state->GetObjectTypes(), ElementsAre(7, 4, 7));
    EXPECT_THAT(TakeErrors(), SizeIs(5));
}

TEST_F(Turns, BricksComeInFrontOfTheirEdgeWithTheLifeOfTheWave) {
    ArenaData arena = PlainArena("1:100,1:100,1:100");
    arena.InitialBrickHealth = 2;
    arena.BrickHealthIncrement = 3;
    // Added before Begin, so that it has index 0 and leads on to the state that creates the bricks
    // from its rows.
    match->AddState<GameplayStateGenerateObjects>();
    Begin<GameplayStateCreateBricks>(arena);
    match->SetTurn(7, 4);
    std::string columns[2];
    for (int run = 0; run < 2; ++run) {
        grid->Clear();
        for (PlayerController* side : {match->bottom, match->top}) {
            // Each side starts from the same seed, so its bricks must get the same columns. The
            // second run repeats this on a cleared board.
            Guid::SeedForTests(1);
            match->SetCurrentPlayer(side);
            match->GoToState(0);
            Frames(30);
        }
        columns[run] = KindsAt(9);
        EXPECT_EQ(KindsAt(1), columns[run]) << "equal seeds give equal columns";
    }
    EXPECT_EQ(columns[0], columns[1]);
    auto bricks = grid->GetObjectsOfType<Brick>(PlayerType::Top);
    ASSERT_EQ(bricks.size(), 3u);
    // Wave 4 is three steps after the first: 2 + 3 * 3 = 11, and the maximum is twice that.
    EXPECT_EQ(bricks[0]->Life(), 11);
    EXPECT_EQ(bricks[0]->MaxLife(), 22);
    EXPECT_EQ(bricks[0]->Cell()->Y(), 1);
}

TEST_F(Turns, BothSidesGetTheSameBonusesInTheirHalves) {
    // The chance of 0 keeps the 4 out, so each side gets two bonuses.
    auto* state = Begin<GameplayStateCreateBonuses>(PlainArena("", "7:100,4:0,5:100"));
    Enter(state, 0.2f);
    EXPECT_TRUE(grid->GetObjects(PlayerType::Bottom).empty()) << "drawn in the second player's turn";
    for (PlayerController* side : {match->top, match->bottom}) {
        match->SetCurrentPlayer(side);
        Enter(state, 0.2f);
        auto objects = grid->GetObjects(side->Type);
        ASSERT_EQ(objects.size(), 2u);
        for (ArenaObject* bonus : objects) {
            int rowsFromEdge = std::abs(grid->GetMaxLineIndex(side->Type) - bonus->Cell()->Y());
            // One to four rows from an edge of 11 rows keeps them off the edge itself and off the
            // middle row, so neither side's bonuses get into the other half.
            EXPECT_TRUE(rowsFromEdge >= 1 && rowsFromEdge <= 4) << rowsFromEdge;
        }
    }
}

TEST_F(Turns, FormationsFaceEachOther) {
    // A reference into the shared asset. What this test puts there would stay for later tests, so
    // the old list is put back at the end.
    auto& formations = Resources::FindAsset<InitData>("InitData")->PVPFormations.PVPFormations;
    auto all = formations;
    formations = {{"Tutorial", {9}, {}},
                  {"Steps", {0, 0, 0, 0, 0, 0, 0, 0, 3, 7, 0, 0, 0, 0, 0, 0, 0, 5}, {}}};
    auto* state = Begin<GameplayStateCreateFormation>();
    Enter(state, 3);
    // The list fills rows 8 and 9 of the bottom side, nine cells each: entry 8 is cell (8, 8) and
    // entry 9 is (0, 9). As the second list is empty, the top side gets the same one turned around
    // the middle, (x, y) to (8 - x, 10 - y), so the 7 at (0, 9) is also at (8, 1).
    EXPECT_THAT(LivesByCell(), ElementsAre("0,1 5", "0,2 3", "0,9 7", "8,1 7", "8,8 3", "8,9 5"));

    grid->Clear();
    formations = {{"Uneven", std::vector<int>(18, 1), {0, 0, 0, 0, 0, 0, 0, 0, 1}}};
    Enter(state, 4);
    EXPECT_THAT(grid->GetObjects(PlayerType::Bottom), SizeIs(18)) << "the longer one is not cut short";

    // The tutorial's formation is never chosen for a duel. If it is the only one, the state
    // reports an error and still leads on.
    formations = {{"Tutorial", {9}, {}}};
    Enter(state);
    EXPECT_THAT(TakeErrors(), ElementsAre("No available pvp formations"));
    formations = all;
}

TEST_F(Turns, AMissionsComingWavesCanStandAboveTheBoard) {
    LevelWaveData wave{{{ObjectType::Brick, 2, 0, 5, 0}}};
    LevelData level{{wave, wave, wave, wave, wave}};
    LevelData::current = std::make_shared<LevelData>(level);
    match->SetTurn(2, 2);
    GameplayStateCreateWave::PrepareForHeatmap();
    std::vector<float> rows;
    for (Object* object : grid->object->Children())
        if (auto* brick = object->Get<Brick>(); brick && !brick->Cell())
            rows.push_back(object->LocalPosition().y - grid->GetWorldPosition(2, 0).y);
    EXPECT_THAT(rows, ElementsAre(testing::FloatEq(1.2f), testing::FloatEq(2.4f)));
}

TEST_F(Turns, AMissionsWavesComeOneByOne) {
    // An object is its type, column, row within the wave, life and angle. Waves count from 1, so
    // wave 2 is the half brick.
    LevelData level{{{{{ObjectType::Brick, 2, 0, 5, 0}}}, {{{ObjectType::HalfBrick, 3, 1, 7, 90}}}}};
    LevelData::current = std::make_shared<LevelData>(level);
    auto* state = Begin<GameplayStateCreateWave>();
    match->SetTurn(2, 2);
    Enter(state, 0.2f);
    EXPECT_EQ(KindsAt(1), ". . . . . . . . . ");
    // Row 1 within the wave is row 2 of the board, one further from the edge, which is why row 1
    // stays empty.
    ArenaObject* half = grid->GetCell(3, 2)->ArenaObject();
    ASSERT_TRUE(half);
    EXPECT_EQ(half->objectType(), ObjectType::HalfBrick);
    EXPECT_EQ(half->Owner(), PlayerType::Top);
    EXPECT_EQ(half->Model()->Value, 7);
    EXPECT_EQ(half->Model()->Rotation, 3);
    match->SetTurn(3, 3);
    // A wave past the end of the level creates nothing, but the state must lead on all the same.
    Enter(state, 0.2f);  // the level has no more
}

TEST_F(Turns, MovingObjectsMakeRoomForThoseBehindThem) {
    auto* state = Begin<GameplayStateMoveObjects>();
    AddBrick(0, 3, 3, PlayerType::Bottom);
    AddBrick(0, 4, 4, PlayerType::Bottom);
    AddBrick(1, 0, 5, PlayerType::Bottom);  // leaves the board
    AddBrick(2, 4, 6, PlayerType::Bottom);
    AddBrick(2, 3, 7, PlayerType::Top, ObjectType::DefenseBrick);
    AddBrick(3, 4, 8, PlayerType::Bottom);
    AddBrick(3, 3, 9, PlayerType::Top);
    state->MoveBlocks(PlayerType::Bottom, true);
    // In column 0 both move up, the front one first, which frees the cell for the other. Column 1
    // loses its brick over the edge, column 2 swaps with the defense brick, and column 3 is held
    // up by an ordinary enemy brick.
    EXPECT_THAT(LivesByCell(), ElementsAre("0,2 3", "0,3 4", "2,3 6", "2,4 7", "3,3 9", "3,4 8"));
    Frames(60);
    for (const auto& cell : grid->Cells()) {
        if (!cell->Taken()) continue;
        // The cells changed at once; the objects must have caught up with them by now.
        EXPECT_EQ(cell->ArenaObject()->object->LocalPosition(), grid->GetWorldPosition(cell.get()));
    }
    state->MoveBlocks(PlayerType::Bottom, false);
    // With false the bricks go back. Column 0 has a brick in row 3 again, and the defense brick,
    // 19, has swapped back to where it began.
    EXPECT_EQ(KindsAt(3), "1 . 19 1 . . . . . ");
}

TEST_F(Turns, NeighboursTakeEachOthersLife) {
    auto* state = Begin<GameplayStateAttackEnemyBricks>();
    Brick* weak = AddBrick(0, 5, 3, PlayerType::Bottom);
    Brick* strong = AddBrick(0, 4, 5, PlayerType::Top);
    Brick* own = AddBrick(1, 5, 4, PlayerType::Bottom);
    AddBrick(1, 4, 4, PlayerType::Bottom);
    AddBrick(2, 5, 4, PlayerType::Bottom);
    auto bonus = grid->CreateArenaObject(std::make_shared<ArenaObjectModel>(ObjectType::PlusBonus), 2, 4,
                                         PlayerType::Top, false);
    AddBrick(3, 5, 4, PlayerType::Bottom, ObjectType::KnightBrick);
    Brick* safe = AddBrick(3, 4, 6, PlayerType::Top);
    Enter(state, 2);
    EXPECT_TRUE(weak->IsDestroyed());
    // Both lose the other's life: 5 - 3 = 2 is left of the strong one, and the weak one is gone.
    EXPECT_EQ(strong->Life(), 2);
    // Its neighbour in column 1 is of the same side, so neither is hurt.
    EXPECT_EQ(own->Life(), 4);
    EXPECT_TRUE(bonus->IsDestroyed());
    EXPECT_EQ(safe->Life(), 6) << "knights don't strike";
}

TEST_F(Turns, SuddenDeathCostsMoreAndMoreButNeverTheLastHealth) {
    struct Case {
        std::vector<int> drops, lost;  // by turn
    } cases[] = {{{1, 2, 3}, {1, 1, 2, 2, 3, 3, 3}}, {{}, {0, 0}}, {{30}, {19, 0}}};
    auto* state = Begin<GameplayStateSuddenDeath>();
    for (const Case& c : cases) {
        match->SetArena(ArenaWithSuddenDeath(c.drops));
        match->StartGame(false);
        state->OnInitialize();  // a duel does it once: it keeps its arena
        // Negative damage heals, so each case begins with full health.
        match->bottom->DealDamage(-20, DamageSourceType::Other, false);
        match->mode = Mode::SuddenDeath;
        std::vector<int> lost;
        for (size_t turn = 0; turn < c.lost.size(); ++turn) {
            match->SetTurn(11 + int(turn));
            int before = match->bottom->Health();
            Enter(state);
            lost.push_back(before - match->bottom->Health());
        }
        EXPECT_EQ(lost, c.lost);
    }
}

TEST_F(Turns, SuddenDeathTurnsBricksIntoTanks) {
    auto* state = Begin<GameplayStateSuddenDeath>(ArenaWithSuddenDeath());
    AddBrick(0, 3, 7, PlayerType::Top, ObjectType::HalfBrick);
    AddBrick(1, 3, 8, PlayerType::Bottom, ObjectType::KnightBrick);
    match->mode = Mode::SuddenDeath;
    match->SetTurn(11);
    Enter(state);
    // The half brick has become a tank, 22, with its life, maximum and owner kept. The knight, 20,
    // stays what it is.
    EXPECT_EQ(KindsAt(3), "22 20 . . . . . . . ");
    auto* tank = dynamic_cast<Brick*>(grid->GetCell(0, 3)->ArenaObject());
    EXPECT_EQ(tank->Life(), 7);
    EXPECT_EQ(tank->MaxLife(), 14);
    EXPECT_EQ(tank->Owner(), PlayerType::Top);
}
