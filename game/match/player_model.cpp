/*
 * Takes one side's board as a list of models, carries it to and from records, compares two
 * snapshots, and looks for values that no real match could have. A board's list may hold null
 * entries: Objects writes an empty record for one, and Fault reports it as an unknown kind. Fault
 * returns the first thing it finds.
 */
#include "match/player_model.h"
#include <algorithm>
#include <set>
#include "core/extensions/utils.h"
#include "match/aiming/pointer.h"
#include "match/board/grid_controller.h"
#include "match/gameplay_controller.h"
#include "match/player_controller.h"

namespace {
// Squared, so this stands for a distance of 0.00001.
constexpr float samePlace = 1e-10f;  // squared distance, board units
constexpr int mostBalls = 1000;
}  // namespace

PlayerBoard::PlayerBoard(const GridController& grid, PlayerType side) {
    for (ArenaObject* object : grid.GetObjects(side)) objects.push_back(object->Model());
}

// Lists of different length are unequal, and so are the same objects in another order. A null
// entry on this side equals nothing, not even another null.
bool PlayerBoard::operator==(const PlayerBoard& other) const {
    return std::equal(
        objects.begin(), objects.end(), other.objects.begin(), other.objects.end(),
        [](const auto& mine, const auto& theirs) { return mine && mine->Equals(theirs.get()); });
}

std::vector<ArenaObjectRecord> PlayerBoard::Objects() const {
    std::vector<ArenaObjectRecord> records;
    for (const ArenaObjectModelPtr& object : objects)
        records.push_back(object ? ArenaObjectRecord::Of(*object) : ArenaObjectRecord());
    return records;
}

void PlayerBoard::SetObjects(const std::vector<ArenaObjectRecord>& records) {
    objects.clear();
    for (const ArenaObjectRecord& record : records) objects.push_back(record.Rebuild());
}

bool PlayerModel::operator==(const PlayerModel& other) const {
    // The place is compared with a tolerance, the rest exactly; Id takes no part.
    Vector3 way = Utils::DeSerializeVector3(BallPosition) - Utils::DeSerializeVector3(other.BallPosition);
    return BallCount == other.BallCount && Score == other.Score && way.Length() * way.Length() < samePlace &&
           Energy == other.Energy && Health == other.Health && Board == other.Board;
}

// The side needs its pointer, its controller and a grid by now: all are used without a test.
std::string PlayerModel::Fault(const PlayerController& side) const {
    // The size is tested first, so that only a list of three numbers is turned into a vector here.
    if (BallPosition.size() != 3 || !side.pointer->CanStandAt(Utils::DeSerializeVector3(BallPosition)))
        return "the launcher has no possible place";
    if (BallCount < 1 || BallCount > mostBalls) return Concat(BallCount, " balls");
    if (Health < 0 || Health > side.MaxHealth() || !IsCount(Energy) || !IsCount(Score))
        return Concat("health ", Health, ", energy ", Energy, ", score ", Score);
    const GridController& grid = *side.Controller()->Grid();
    std::set<std::pair<int, int>> taken;
    for (const ArenaObjectModelPtr& object : Board.objects) {
        // The null test has to come first, as all later ones read the object.
        if (!object || object->Type == ObjectType::Empty || !IsObjectType(int(object->Type)))
            return "an object of unknown kind";
        int x = object->PositionX, y = object->PositionY;
        if (!grid.InBounds(x, y)) return Concat("an object off the board, at ", x, ", ", y);
        // The insertion fails when an earlier object already holds this cell.
        if (!taken.insert({x, y}).second) return Concat("two objects at ", x, ", ", y);
        if (object->Rotation > 3) return Concat("an object with ", int(object->Rotation), " quarter turns");
        // Only bricks need life left: other kinds may have a value of 0.
        bool isDeadBrick = IsBrick(object->Type) && object->Value == 0;
        if (isDeadBrick || !IsCount(object->Value) || !IsCount(object->MaxValue) || !IsCount(object->Frozen))
            return Concat("life ", object->Value, " of ", object->MaxValue, ", frozen for ", object->Frozen);
    }
    return "";
}
