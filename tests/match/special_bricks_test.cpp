/*
 * Checks what special bricks do in a real duel: how they advance, shoot, shield, explode and turn.
 * Bricks are put straight onto the cleared board and one of them is set off; the board has to
 * change at once, while the picture follows over the next frames. Expect plays each advance from
 * both sides and holds it against ForecastStrike, which has to be asked before the brick moves.
 * Cell rows count from the top of the screen, so the bottom player's bricks advance toward row 0.
 */
#include "match/states/special_bricks.h"
#include <gmock/gmock.h>
#include <map>
#include "base/format.h"
#include "engine/draw/sorting_group.h"
#include "engine/motion/animator.h"
#include "engine/motion/pool.h"
#include "engine/physics/physics.h"
#include "match/objects/shielded_brick.h"
#include "match/objects/special_brick.h"
#include "match/states/create_bricks.h"
#include "match/states/move_objects_pve.h"
#include "pvp/strike_forecast.h"
#include "tests/match/players_turn_test.h"

using testing::ElementsAre;

namespace {
// The middle one of nine columns, the one in which Shoot sends its balls.
constexpr int column = 4;

struct Advance {
    const char* what;
    std::vector<int> before;  // lives in the column, from the enemy's edge on; the enemy's are negative
    size_t place;             // of the knight or tank in it
    // Read in the same order and with the same signs as before; 0 is a cell without a brick.
    std::vector<int> after;
    int damage = 0;  // to the enemy
};

class SpecialBricks : public PlayersTurnTest {
protected:
    // Completions reported since the last reset. Expect resets it for each side; the other tests
    // let it add up over their bricks.
    int completed = 0;

    // Turns a distance from the enemy's edge into a row of the grid. With 11 rows, place 3 is row
    // 3 for the bottom player and row 10 - 3 = 7 for the top one.
    int Row(PlayerType side, size_t place) const {
        return side == PlayerType::Bottom ? int(place) : grid->Height() - 1 - int(place);
    }
    // Reads the column back in the form of Advance, so that it can be compared with the table. A
    // bonus counts as 0, because the cast to Brick fails.
    std::vector<int> Lives(PlayerType side, size_t count) const {
        std::vector<int> lives;
        for (size_t place = 0; place < count; ++place) {
            auto* brick = dynamic_cast<Brick*>(grid->GetCell(column, Row(side, place))->ArenaObject());
            lives.push_back(!brick ? 0 : brick->Owner() == side ? brick->Life() : -brick->Life());
        }
        return lives;
    }

    void Use(SpecialBrick* brick) {
        // Bricks come from a pool, so one may still carry the handler of an earlier use and would
        // count twice.
        brick->onSpecialCompleted.Clear();
        brick->onSpecialCompleted.Add(brick, [this](SpecialBrick*) { ++completed; });
        brick->UseSpecial();
    }

    // The same for both sides.
    void Expect(const Advance& advance, ObjectType kind) {
        for (PlayerType side : {PlayerType::Bottom, PlayerType::Top}) {
            SCOPED_TRACE(testing::Message() << advance.what << ", side " << int(side));
            grid->Clear();
            controller->SetCurrentPlayer(side == PlayerType::Bottom ? bottom : top);
            // Stays null unless the life at advance.place is nonzero, so each row of a table must
            // name the place of a living brick.
            SpecialBrick* special = nullptr;
            for (size_t place = 0; place < advance.before.size(); ++place) {
                int life = advance.before[place];
                if (!life) continue;
                ObjectType type = place == advance.place ? kind : ObjectType::Brick;
                auto* brick = dynamic_cast<Brick*>(
                    Add(type, column, Row(side, place), life > 0 ? side : Opponent(side), abs(life)));
                if (place == advance.place) special = dynamic_cast<SpecialBrick*>(brick);
            }
            PlayerController* enemy = controller->CurrentPlayer()->Enemy;
            int health = enemy->Health();
            // Asked before the move, since the forecast reads the board as it stands.
            EXPECT_EQ(ForecastStrike(*special).damage, advance.damage);
            // The forecast for the advance after this one. It can be checked only at the end,
            // against a plain forecast from the new place.
            const int nextDamage = ForecastStrike(*special, 2).damage;
            completed = 0;
            Use(special);
            // No frame has run yet: the outcome is on the board before the brick is seen to move.
            // The damage to the enemy is compared only after the three seconds in which the strike
            // arrives.
            EXPECT_EQ(Lives(side, advance.before.size()), advance.after) << "the board changes at once";
            Frames(60 * 3);
            EXPECT_EQ(completed, 1);
            EXPECT_EQ(Lives(side, advance.before.size()), advance.after);
            EXPECT_EQ(health - enemy->Health(), advance.damage);
            EXPECT_EQ(special->Get<SortingGroup>(), nullptr);
            ExpectBoardIsShown();
            // A brick that has died or struck has no cell left, and then 0 must have been
            // foreseen. The knight of {-2, 0, 3} ends on the edge with life 1, so its next strike
            // has to be the one foreseen two advances ahead.
            EXPECT_EQ(nextDamage, special->Cell() ? ForecastStrike(*special).damage : 0) << "it was foreseen";
        }
        controller->SetCurrentPlayer(bottom);
    }

    // What is to be seen is what stands on the board.
    void ExpectBoardIsShown() {
        size_t standing = 0;
        for (const auto& cell : grid->Cells()) {
            if (!cell->Taken()) continue;
            ++standing;
            // Everything on the board must be a Brick here, as the result of the cast is used
            // without a check. Tests with bonuses don't call this.
            auto* brick = dynamic_cast<Brick*>(cell->ArenaObject());
            EXPECT_EQ(brick->object->LocalPosition(), grid->GetWorldPosition(cell.get()));
            EXPECT_EQ(brick->FindInChildren<Text>()->GetText(), ToText(brick->Life()));
        }
        // Bricks that died must have left the grid's children too, not just their cells.
        EXPECT_EQ(grid->FindAllInChildren<Brick>().size(), standing) << "the dead are gone";
    }
};
}  // namespace

// The knight goes from place 3 to place 1 and ignores place 2. There the lives are set against
// each other: 3 against 2 leaves 1, 3 against 5 leaves the enemy 2, and a brick of its own side
// adds up, 3 + 5 = 8. With only one row left the jump goes past the edge and costs the enemy the
// knight's life.
TEST_F(SpecialBricks, KnightsJumpTwoRowsAndFightWhereTheyLand) {
    Advance advances[] = {
        {"jumps over a brick", {0, 0, -5, 3}, 3, {0, 3, -5, 0}},
        {"beats a weaker brick", {0, -2, 0, 3}, 3, {0, 1, 0, 0}},
        {"dies with an equal one", {0, -3, 0, 3}, 3, {0, 0, 0, 0}},
        {"hurts a stronger one", {0, -5, 0, 3}, 3, {0, -2, 0, 0}},
        {"absorbs its own side's", {0, 5, 0, 3}, 3, {0, 8, 0, 0}},
        {"strikes the enemy from the row before the edge", {0, 3}, 1, {0, 0}, 3},
        {"stays where it has beaten the brick on the edge", {-2, 0, 3}, 2, {1, 0, 0}},
        {"strikes from there", {3, -1}, 0, {0, -1}, 3},
    };
    for (const Advance& advance : advances) Expect(advance, ObjectType::KnightBrick);
}

// Unlike a knight, a tank meets the brick in each of the two rows in turn, with the life it has
// left: 3 + 2 = 5 after its own side's brick, then 5 - 4 = 1. An empty edge lets it strike at
// once. An enemy brick on the edge takes up that row: as the second row it makes the tank stay, as
// the first it leaves a row in which the remaining 3 - 2 = 1 strikes.
TEST_F(SpecialBricks, TanksRamTheirWayForTwoRows) {
    Advance advances[] = {
        {"drives two rows", {0, 0, 0, 3}, 3, {0, 3, 0, 0}},
        {"rams two bricks", {0, -1, -1, 3}, 3, {0, 1, 0, 0}},
        {"dies at the first and goes no further", {0, -9, -5, 3}, 3, {0, -9, -2, 0}},
        {"dies with an equal one", {0, 0, -3, 3}, 3, {0, 0, 0, 0}},
        {"absorbs one and rams the next", {0, -4, 2, 3}, 3, {0, 1, 0, 0}},
        {"strikes the enemy at the edge", {0, 0, 3}, 2, {0, 0, 0}, 3},
        {"strikes with what it has absorbed", {0, 4, 3}, 2, {0, 0, 0}, 7},
        {"strikes with what a brick on the edge has left it", {-2, 3}, 1, {0, 0}, 1},
        {"stays where its second row was the edge", {-2, 0, 3}, 2, {1, 0, 0}},
        {"strikes from there", {3, -1}, 0, {0, -1}, 3},
    };
    for (const Advance& advance : advances) Expect(advance, ObjectType::TankBrick);
}

// Knights move first, then tanks, then the others, so they land in each other's way.
TEST_F(SpecialBricks, AreForeseenInAnyCrowd) {
    Referable listener;
    std::map<const Brick*, int> foreseen, arrived;
    Brick::onAnyArrived.Add(&listener, [&](const Brick* brick, int damage) { arrived[brick] = damage; });
    constexpr std::pair<ObjectType, char> kinds[] = {
        {ObjectType::KnightBrick, 'K'}, {ObjectType::TankBrick, 'T'}, {ObjectType::Brick, 'B'}};
    constexpr int rounds = 60, rows = 6, mostLife = 3;
    size_t strikes = 0;
    for (int round = 0; round < rounds; ++round) {
        const PlayerType side = round % 2 ? PlayerType::Top : PlayerType::Bottom;
        controller->SetCurrentPlayer(side == PlayerType::Bottom ? bottom : top);
        PlayerController* enemy = controller->CurrentPlayer()->Enemy;
        // Strikes would otherwise add up over the 60 rounds and could end the match.
        enemy->Heal(enemy->MaxHealth());
        grid->Clear();
        std::string board;
        // Columns 0, 3 and 6 have two empty ones between them, so each is a crowd of its own.
        for (int x = 0; x < grid->Width(); x += 3)
            for (int row = 0; row < rows; ++row) {
                // The range is wider than the three kinds; a number beyond them leaves the cell
                // empty.
                const size_t drawn = size_t(SharedRandom::Range(0, int(std::size(kinds)) + 2));
                const int life = SharedRandom::Range(1, mostLife + 1);
                // All draws are made even for a cell that stays empty, so each cell takes the same
                // number of them.
                const bool isEnemy = SharedRandom::Range(0, 5) == 0, isEmpty = drawn >= std::size(kinds);
                if (isEmpty) {
                    board += " -";
                    continue;
                }
                const auto [kind, letter] = kinds[drawn];
                board += Format(" {0}{1}{2}", isEnemy ? "!" : "", std::string(1, letter), life);
                Add(kind, x, Row(side, size_t(row)), isEnemy ? Opponent(side) : side, life);
            }
        SCOPED_TRACE(testing::Message()
                     << "side " << int(side) << ", columns from the enemy's edge on:" << board);

        foreseen.clear();
        arrived.clear();
        // The forecasts are taken for all bricks before the state starts, while nothing has moved.
        // Each must therefore allow for the bricks that will move before it.
        for (Brick* brick : grid->GetObjectsOfType<Brick>(side)) {
            const Strike strike = ForecastStrike(*brick);
            // Only damage that no taker catches counts as reaching the enemy. The event has to
            // report exactly these bricks with exactly these numbers.
            if (strike.damage && !strike.taker) foreseen[brick] = strike.damage;
        }
        strikes += foreseen.size();

        controller->GoToState<GameplayStateSpecialBricks>();
        // The side is done once the state that creates bricks is no longer ahead; ten seconds is
        // the limit if that doesn't happen.
        for (int frame = 0; frame < 60 * 10 && controller->HasAhead<GameplayStateCreateBricks>(); ++frame)
            Frames(1);
        EXPECT_EQ(arrived, foreseen);
    }
    // Two empty maps are equal too, so this makes sure that strikes really took place, more than
    // one a round on average.
    EXPECT_GT(strikes, size_t(rounds));
}

// Both kinds go from row 6 to row 4, where the bonus lies. It is destroyed before any frame has
// run, and the player gets no ball for it.
TEST_F(SpecialBricks, KnightsAndTanksRunOverBonuses) {
    for (ObjectType kind : {ObjectType::KnightBrick, ObjectType::TankBrick}) {
        grid->Clear();
        ArenaObject* bonus = Add(ObjectType::PlusBonus, column, 4, PlayerType::Top);
        int balls = bottom->RemainingBalls();
        Use(dynamic_cast<SpecialBrick*>(Add(kind, column, 6, PlayerType::Bottom, 3)));
        EXPECT_TRUE(bonus->IsDestroyed());
        EXPECT_EQ(bottom->RemainingBalls(), balls) << "it is lost";
        // Lets the advance finish before the board is cleared for the next kind, so that both
        // completions are counted.
        Frames(60 * 3);
    }
    EXPECT_EQ(completed, 2);
}

TEST_F(SpecialBricks, ShootOneAfterAnother) {
    std::vector<int> hitsAt;  // tenths of seconds
    int frame = 0;
    Referable listener;
    // Whole division by 6 turns frames into tenths: a bullet that lands about frame 14 gives 2,
    // and the next ones, 30 frames apart, give 44 / 6 = 7 and 74 / 6 = 12.
    top->onHealthValueChanged.Add(&listener, [&](PlayerController*, int) { hitsAt.push_back(frame / 6); });
    int health = top->Health();
    // The delay is shared by all special bricks, so what earlier ones left in it would put off the
    // first shot.
    SpecialBrick::ResetDelay();
    for (int x : {1, 4, 8})
        Use(dynamic_cast<SpecialBrick*>(Add(ObjectType::ShootingBrick, x, 5, PlayerType::Bottom, 3)));
    for (; frame < 120; ++frame) Frames(1);
    EXPECT_THAT(hitsAt, ElementsAre(2, 7, 12)) << "each bullet flies for 0.24 s";
    // Each of the three shots costs 1, though each brick has a life of 3.
    EXPECT_EQ(health - top->Health(), 3);
    EXPECT_EQ(completed, 3);
}

// The shield of the bottom player's brick faces up and takes the normal (0, 1); that of the top
// player's faces down. A slanted normal still counts while it is mostly vertical, as (0.3, -0.9)
// is, but an exact diagonal belongs to neither.
TEST_F(SpecialBricks, ShieldsCoverTheFaceTowardTheEnemy) {
    auto* own = dynamic_cast<ShieldedBrick*>(Add(ObjectType::ShieldedBrick, 1, 5, PlayerType::Bottom, 3));
    auto* others = dynamic_cast<ShieldedBrick*>(Add(ObjectType::ShieldedBrick, 2, 5, PlayerType::Top, 3));
    struct Case {
        Vector2 normal;
        bool ownShield, othersShield;
    } cases[] = {
        {{0, 1}, true, false},        {{0, -1}, false, true},           {{1, 0}, false, false},
        {{0.3f, -0.9f}, false, true}, {{0.707f, 0.707f}, false, false}, {{-0.707f, -0.707f}, false, false},
    };
    for (const Case& hit : cases) {
        EXPECT_EQ(own->CollideWithShield(hit.normal), hit.ownShield) << hit.normal.x << ", " << hit.normal.y;
        EXPECT_EQ(others->CollideWithShield(hit.normal), hit.othersShield)
            << hit.normal.x << ", " << hit.normal.y;
    }
}

TEST_F(SpecialBricks, ShieldedBricksLoseNothingToBallsFromTheFront) {
    auto* shielded = dynamic_cast<Brick*>(Add(ObjectType::ShieldedBrick, column, 2, PlayerType::Top, 9));
    // Stands before the shielded brick in the same column. Its death shows that the balls did come
    // this way, so the untouched 9 isn't due to a miss.
    auto* plain = dynamic_cast<Brick*>(Add(ObjectType::Brick, column, 4, PlayerType::Top, 3));
    Shoot(5);
    EXPECT_TRUE(plain->IsDestroyed());
    EXPECT_EQ(shielded->Life(), 9);
}

TEST_F(SpecialBricks, ExplosionsDestroyTheOnesAndHealTheOthers) {
    struct Case {
        ObjectType kind;
        int x, y;
        // A bomb reaches the 3 x 3 cells around it, or 4 in a corner. Lasers reach the whole
        // column of 11, the whole row of 9, or both: 11 + 9 - 1 = 19.
        size_t reached;  // the exploding brick itself, too
    } cases[] = {
        {ObjectType::BombBrick, 4, 5, 9},           {ObjectType::BombBrick, 0, 10, 4},
        {ObjectType::LaserBrickVertical, 4, 5, 11}, {ObjectType::LaserBrickHorizontal, 4, 5, 9},
        {ObjectType::LaserBrickCross, 4, 5, 19},
    };
    for (const Case& explosion : cases) {
        SCOPED_TRACE(int(explosion.kind));
        for (PlayerType others : {PlayerType::Top, PlayerType::Bottom}) {
            grid->Clear();
            auto* exploding =
                dynamic_cast<Brick*>(Add(explosion.kind, explosion.x, explosion.y, PlayerType::Top, 3));
            for (const auto& cell : grid->Cells())
                if (!cell->Taken()) Add(ObjectType::Brick, cell->X(), cell->Y(), others, 3);
            exploding->TakeDamage(3, nullptr, true);
            size_t healed = 0;
            // A healed brick has gone from 3 to 6, the maximum that Add gives it.
            for (Brick* brick : grid->GetObjectsOfType<Brick>(others)) healed += brick->Life() == 6;
            // The exploding brick is the top player's, so only the bottom player's are healed, and
            // it is itself no part of them: 9 - 1 = 8 around a bomb.
            EXPECT_EQ(healed, others == PlayerType::Bottom ? explosion.reached - 1 : 0);
            // The board has 9 x 11 = 99 cells. A bomb in the middle leaves 99 - 9 = 90 of its own
            // side's bricks, but all 98 of the other side's.
            EXPECT_EQ(grid->GetObjects(others).size(),
                      99 - (others == PlayerType::Top ? explosion.reached : 1));
        }
    }
}

TEST_F(SpecialBricks, ExplosionsSetOffEachOther) {
    for (int x = 0; x < 8; ++x) Add(ObjectType::BombBrick, x, 5, PlayerType::Top, 3);
    Add(ObjectType::LaserBrickVertical, 8, 5, PlayerType::Top, 3);
    // Too far for a bomb. Only the laser in column 8 reaches it, and that is set off by the last
    // bomb, so its death proves that the whole chain ran.
    Add(ObjectType::Brick, 8, 0, PlayerType::Top, 3);
    dynamic_cast<Brick*>(grid->GetCell(0, 5)->ArenaObject())->TakeDamage(3, nullptr, true);
    // No frame has passed: the chain runs to its end within the one call.
    EXPECT_TRUE(grid->GetObjects(PlayerType::Top).empty());
}

TEST_F(SpecialBricks, LaserBricksTakeTheirBeamsHome) {
    // Makes a laser brick, blows it up and returns it. The brick goes back to the pool, which is
    // why the pointer can still be used later.
    auto explode = [&] {
        auto* laser = dynamic_cast<Brick*>(Add(ObjectType::LaserBrickCross, column, 5, PlayerType::Top, 3));
        EXPECT_EQ(laser->FindAllInChildren<Animator>().size(), 2u);
        laser->TakeDamage(3, nullptr, true);
        EXPECT_EQ(laser->FindAllInChildren<Animator>(true).size(), 0u) << "they shine on where it stood";
        return laser;
    };
    Brick* laser = explode();
    Frames(60);
    // The brick is used again after one second, and explode expects two beams on it although the
    // first pair is still away.
    EXPECT_EQ(explode(), laser) << "the pool gives the same brick while its beams are away";
    Frames(60 * 5);
    // Two and not four: the pairs of both explosions must not pile up on the one brick.
    EXPECT_EQ(laser->FindAllInChildren<Animator>(true).size(), 2u);
}

// The tank loses 1 to the bomb and 1 to the laser, 3 - 1 - 1 = 1. The bystander is next to the
// bomb and would be destroyed if it went off.
TEST_F(SpecialBricks, BombsThatAreRammedDoNotExplode) {
    Add(ObjectType::BombBrick, column, 5, PlayerType::Top, 1);
    Add(ObjectType::LaserBrickCross, column, 4, PlayerType::Top, 1);
    auto* bystander = dynamic_cast<Brick*>(Add(ObjectType::Brick, column - 1, 5, PlayerType::Top, 3));
    auto* tank = dynamic_cast<SpecialBrick*>(Add(ObjectType::TankBrick, column, 6, PlayerType::Bottom, 3));
    Use(tank);
    Frames(60 * 3);
    EXPECT_EQ(completed, 1);
    EXPECT_EQ(tank->Life(), 1);
    EXPECT_EQ(bystander->Life(), 3);
    ExpectBoardIsShown();
}

TEST_F(SpecialBricks, TurnHalfBricksWithTheirColliders) {
    controller->SetCurrentPlayer(top);  // own bricks are no obstacle during a shot
    struct Case {
        // The rotation counts quarter turns and is kept within 0 to 3: 6 becomes 6 - 4 = 2.
        int rotation, kept;
        Vector2 full, empty;  // corners of the cell, one inside the brick and one outside
    } cases[] = {
        {0, 0, {1, -1}, {-1, 1}},
        {1, 1, {1, 1}, {-1, -1}},
        {6, 2, {-1, 1}, {1, -1}},
        {3, 3, {-1, -1}, {1, 1}},
    };
    for (const Case& half : cases) {
        grid->Clear();
        auto model = std::make_shared<BrickObjectModel>(ObjectType::HalfBrick);
        model->Value = model->MaxValue = 3;
        model->Rotation = uint8_t(half.rotation);
        ArenaObject* brick = grid->CreateArenaObject(model, 2, 5, PlayerType::Bottom, false);
        // Tells whether a small circle near this corner touches a collider. Asking at opposite
        // corners shows which way the half is turned.
        auto isHit = [&](Vector2 corner) {
            Collider* found[1];
            Vector2 place = Vector2(brick->object->Position()) + corner * 0.4f;
            return Physics::OverlapCircle(place, 0.05f, everyLayer, found) == 1;
        };
        EXPECT_EQ(model->Rotation, half.kept);
        // The shadow keeps its offset whatever the rotation; it must not turn with the brick.
        EXPECT_EQ(brick->object->FindChild("Shadow")->LocalPosition(), Vector3(0.1f, 0.1f));
        EXPECT_TRUE(isHit(half.full)) << half.rotation;
        EXPECT_FALSE(isHit(half.empty)) << half.rotation;
    }
}

TEST_F(SpecialBricks, DefenseBricksStandUntilAMissionAdvances) {
    auto* defense = dynamic_cast<Brick*>(Add(ObjectType::DefenseBrick, column, 4, PlayerType::Top, 3));
    Shoot(5);
    EXPECT_EQ(defense->Life(), 3);
    // Called directly, since in a duel no mission state would do it.
    GameplayStateMoveObjectsPVE::OnBlocksStartMoving();
    EXPECT_TRUE(defense->IsDestroyed());
}
