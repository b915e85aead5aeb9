/*
 * Checks the grid of cells, the objects that stand in it and the models that describe them. Cells
 * and objects point at each other: taking, swapping and emptying a cell must keep both sides and
 * the model's position in step. Creating an object may be refused or, when it replaces another,
 * put off until the old one has gone. Objects that are destroyed return to a pool and may come
 * back elsewhere, which the tests on replacement depend on.
 */
#include <gmock/gmock.h>
#include "base/json.h"
#include "engine/motion/pool.h"
#include "engine/motion/tween.h"
#include "engine/physics/collider.h"
#include "tests/match/match_test.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {
constexpr PlayerType bottom = PlayerType::Bottom, top = PlayerType::Top;

class Board : public MatchTest {
protected:
    // Compares cells by place and keeps their order, which the callers check as well.
    static std::vector<std::pair<int, int>> Places(const std::vector<GridCell*>& cells) {
        std::vector<std::pair<int, int>> places;
        for (GridCell* cell : cells) places.emplace_back(cell->X(), cell->Y());
        return places;
    }
    // For places on the board alone: beyond it GetCell gives null, which is dereferenced here.
    ArenaObject* At(int x, int y) { return grid->GetCell(x, y)->ArenaObject(); }
};
}  // namespace

TEST_F(Board, LiesAroundItsOriginAndHalfACellHigherInAMission) {
    struct Case {
        bool mission;
        int x, y;
        Vector2 center;
    } cases[] = {{false, 0, 0, {-4.8f, 6}},
                 {false, 8, 10, {4.8f, -6}},
                 {false, 4, 5, {}},
                 {true, 0, 0, {-4.8f, 6.6f}}};
    for (const Case& c : cases) {
        match->mission = c.mission;
        // Built anew for each case, since the mission flag has to be set before the cells are laid
        // out. Cells are 1.2 wide and y falls as the row grows: row 10 lies at 6 - 12 = -6. A
        // mission adds 0.6.
        grid->CreateGrid(match);
        EXPECT_LT((Vector2(grid->GetWorldPosition(c.x, c.y)) - c.center).Length(), 1e-5f)
            << c.x << ", " << c.y;
    }
}

TEST_F(Board, AnswersQuestionsColumnByColumn) {
    AddBrick(0, 3, 1, bottom);
    AddBrick(1, 3, 1, top);
    AddBrick(1, 5, 1, top);
    AddBrick(7, 3, 1, top);

    // Of the nine cells around a corner, four are on the board, its own among them.
    EXPECT_THAT(Places(grid->GetSquareAround(0, 0, -1)),
                ElementsAre(std::pair(0, 0), std::pair(0, 1), std::pair(1, 0), std::pair(1, 1)));
    // Rows outside the board are cut to 0 to 10: 9 columns by 11 rows, less the 4 bricks.
    EXPECT_EQ(grid->GetEmptyCells(-3, 99).size(), 9u * 11 - 4);
    EXPECT_THAT(Places(grid->GetEmptyCells(3, 3)),
                ElementsAre(std::pair(2, 3), std::pair(3, 3), std::pair(4, 3), std::pair(5, 3),
                            std::pair(6, 3), std::pair(8, 3)));
    EXPECT_THAT(grid->GetObjects(top), ElementsAre(At(1, 3), At(1, 5), At(7, 3)));
    EXPECT_EQ(grid->GetCell(9, 0), nullptr);

    // Column 0 has no brick of the enemy, and the last two columns are never looked at.
    EXPECT_THAT(Places(grid->GetSpawnPositions(true, top)),
                ElementsAre(std::pair(1, 1), std::pair(1, 2), std::pair(1, 4), std::pair(1, 6),
                            std::pair(1, 7), std::pair(1, 8), std::pair(1, 9), std::pair(1, 10)));
}

TEST_F(Board, CellsFollowTheirObjects) {
    Brick* brick = AddBrick(2, 2, 1, bottom);
    GridCell *from = grid->GetCell(2, 2), *to = grid->GetCell(3, 2);
    // Swapping a cell with itself must not lose the brick; the next swap would have nothing to
    // move.
    from->Swap(from);
    from->Swap(to);
    EXPECT_FALSE(from->Taken());
    EXPECT_EQ(to->ArenaObject(), brick);
    EXPECT_EQ(brick->Cell(), to);
    EXPECT_EQ(brick->Model()->PositionX, 3);

    Brick* other = AddBrick(2, 2, 1, top);
    to->Take(other);
    EXPECT_THAT(TakeErrors(), ElementsAre("Trying to take non-empty cell: 3, 2"));

    // An object that left its cell doesn't empty it when it dies.
    to->Empty(false);
    // The first brick is out of the cell but still alive, and another one stands there now.
    to->Take(AddBrick(5, 5, 1, top));
    brick->DestroySelf();
    EXPECT_TRUE(to->Taken());
    to->ArenaObject()->DestroySelf();
    EXPECT_FALSE(to->Taken());
}

TEST_F(Board, RefusesWhatCannotStandThere) {
    AddBrick(2, 2, 1, bottom);
    auto model = [](ObjectType type) { return std::make_shared<ArenaObjectModel>(type); };
    // Without the last argument set to true, a taken cell is refused instead of having its object
    // replaced.
    EXPECT_FALSE(grid->CreateArenaObject(model(ObjectType::Brick), 2, 2, top, false));
    EXPECT_FALSE(grid->CreateArenaObject(model(ObjectType::Brick), -1, 2, top, true));
    EXPECT_FALSE(grid->CreateArenaObject(model(ObjectType::Empty), 3, 2, top, true));
    EXPECT_FALSE(grid->CreateArenaObject(nullptr, 3, 2, top, true));
    EXPECT_FALSE(grid->CreateArenaObject(model(ObjectType(99)), 3, 2, top, true)) << "without a template";
    // Exactly one error: the four refusals before the missing template are silent.
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("templates/Pool/")));
    EXPECT_EQ(grid->GetObjects(top).size(), 0u);
}

TEST_F(Board, HasATemplateForEveryKind) {
    // The kinds are numbered without gaps, so one added at the end is tested here at once and
    // needs its template.
    for (int kind = int(ObjectType::Brick); IsObjectType(kind); ++kind) {
        ArenaObject* created = ArenaObject::CreateArenaObject(ObjectType(kind));
        ASSERT_TRUE(created) << kind;
        EXPECT_EQ(created->objectType(), ObjectType(kind));
    }
}

TEST_F(Board, BallsMeetObjectsInTheirCellsWhateverTheEyeSees) {
    Brick* brick = AddBrick(2, 2, 1, bottom);
    brick->SpawnAnimation();
    grid->GetCell(2, 2)->Swap(grid->GetCell(2, 3));
    brick->AnimateMovement();
    for (int frame = 0; frame < 3; ++frame) {
        // The collider fills the new cell from the first frame, while the sprite is still growing
        // and sliding. Balls would otherwise bounce off places where the board has nothing.
        Bounds bounds = brick->Collider2D()->WorldBounds();
        EXPECT_EQ(bounds.center, grid->GetWorldPosition(2, 3));
        EXPECT_FLOAT_EQ(bounds.size.x, 1.2f);
        Frames(1);
    }
    EXPECT_LT(brick->object->LocalScale().x, 1);
    Frames(30);
    EXPECT_EQ(brick->object->LocalPosition(), grid->GetWorldPosition(2, 3));
}

TEST_F(Board, ANewObjectReplacesTheOldOneLater) {
    Brick* old = AddBrick(2, 2, 5, bottom);
    Brick* successor = AddBrick(2, 2, 7, top, ObjectType::Brick, true);
    // The old brick holds the cell for at least 20 frames and is gone after 40; the successor then
    // still needs time to reach full size.
    Frames(20);
    EXPECT_EQ(At(2, 2), old);
    Frames(20);
    EXPECT_EQ(At(2, 2), successor);
    EXPECT_TRUE(old->IsDestroyed());
    Frames(80);
    EXPECT_EQ(successor->object->LocalScale(), Vector3(1, 1, 1));
    EXPECT_EQ(successor->object->LocalPosition(), grid->GetWorldPosition(2, 2));
}

TEST_F(Board, AReplacementHarmsNobodyElse) {
    struct Case {
        const char* meanwhile;
        std::function<void()> happens;
        bool takesPlace;
    } cases[] = {
        {"the old one died", [&] { At(2, 2)->DestroySelf(); }, true},
        {"it died and came back elsewhere",
         [&] {
             // The brick that died is back in the pool, so the next line may get the very same
             // object. The waiting replacement must not destroy it in its new life.
             At(2, 2)->DestroySelf();
             AddBrick(4, 4, 3, bottom);
         },
         true},
        {"it died and the cell was filled",
         [&] {
             At(2, 2)->DestroySelf();
             AddBrick(2, 2, 3, bottom);
         },
         false},
        {"the board was rebuilt",
         [&] {
             grid->CreateGrid(match);
             AddBrick(2, 2, 3, bottom);
         },
         false},
    };
    for (const Case& c : cases) {
        grid->CreateGrid(match);
        AddBrick(2, 2, 5, bottom);
        Brick* successor = AddBrick(2, 2, 7, top, ObjectType::Brick, true);
        c.happens();
        // Counted after the disturbance and before the replacement is due, so a brick it wrongly
        // removes is missed below.
        size_t others = grid->GetObjects(bottom).size();
        Frames(60);
        EXPECT_EQ(At(2, 2) == successor, c.takesPlace) << c.meanwhile;
        // A successor that finds its place filled goes back to the pool instead of staying around
        // without a cell.
        EXPECT_EQ(Pool::IsInPool(successor->object), !c.takesPlace) << c.meanwhile;
        EXPECT_EQ(grid->GetObjects(bottom).size(), others) << c.meanwhile;
    }
}

TEST(ObjectModels, AreEqualByKindPlaceAndLife) {
    ArenaObjectModel plain(ObjectType::Brick), same(ObjectType::Brick);
    BrickObjectModel brick;
    plain.Value = same.Value = brick.Value = 3;
    same.MaxValue = 9;
    same.Frozen = 1;
    EXPECT_TRUE(plain.Equals(&same));
    // Not symmetric: a plain model accepts a brick model of the same kind, place and life, but a
    // brick model wants another brick model. MaxValue and Frozen do not count.
    EXPECT_TRUE(plain.Equals(&brick));
    EXPECT_FALSE(brick.Equals(&plain));
    same.PositionX = 1;
    EXPECT_FALSE(plain.Equals(&same));
    EXPECT_FALSE(plain.Equals(nullptr));
}

TEST(ObjectModels, TravelWithTheirLife) {
    ArenaObjectModel model(ObjectType::TankBrick), copy;
    model.Value = 12;
    model.Rotation = 3;
    ASSERT_TRUE(FromJson(ToJson(model), copy)) << ToJson(model);
    EXPECT_TRUE(model.Equals(&copy)) << ToJson(model);
    // Looked at by itself, as Equals is not known above to compare rotations.
    EXPECT_EQ(copy.Rotation, 3);
}

TEST(ObjectTypes, AreSortedByTheirNames) {
    // A shield counts as a bonus without being called one, while a coin and a bomb are neither.
    struct Case {
        ObjectType type;
        bool brick, bonus;
    } cases[] = {{ObjectType::Empty, false, false},    {ObjectType::BombBrick, true, false},
                 {ObjectType::Shield, false, true},    {ObjectType::Bomb, false, false},
                 {ObjectType::HealBonus, false, true}, {ObjectType::Coin, false, false}};
    for (auto [type, brick, bonus] : cases) {
        EXPECT_EQ(IsBrick(type), brick) << int(type);
        EXPECT_EQ(IsBonus(type), bonus) << int(type);
    }
}

// By the names under which they announce them.
TEST_F(Board, BricksLetTheirNumberAndColourBeBound) {
    Brick* brick = AddBrick(2, 2, 7, bottom);
    brick->SetColor({1, 0, 0, 1});
    // Found by a string at run time, so the compiler will not notice a renamed value. The life
    // arrives as text, not as a number.
    EXPECT_EQ(brick->GetValue("Text").As<std::string>(), "7");
    EXPECT_EQ(brick->GetValue("Color").As<Color>(), (Color{1, 0, 0, 1}));
}
