#include "match/player_model.h"
#include <algorithm>
#include <cmath>
#include <set>
#include "core/utils.h"
#include "match/board/grid_controller.h"

namespace {
constexpr float samePlace = 1e-10f;  // squared distance, board units
constexpr float farthestPlace = 10;  // board units from the middle
constexpr int mostBalls = 1000;
}  // namespace

PlayerBoard::PlayerBoard(const GridController& grid, PlayerType side) {
    for (ArenaObject* object : grid.GetObjects(side)) objects.push_back(object->Model());
}

bool PlayerBoard::operator==(const PlayerBoard& other) const {
    return std::equal(objects.begin(), objects.end(), other.objects.begin(), other.objects.end(),
                      [](const auto& mine, const auto& theirs) { return mine->Equals(theirs.get()); });
}

bool PlayerModel::operator==(const PlayerModel& other) const {
    Vector3 way = Utils::DeSerializeVector3(BallPosition) - Utils::DeSerializeVector3(other.BallPosition);
    return BallCount == other.BallCount && Score == other.Score && way.Length() * way.Length() < samePlace &&
           Energy == other.Energy && Health == other.Health && Board == other.Board;
}

std::string PlayerModel::Fault(const GridController& grid, int maxHealth) const {
    bool isPlace = BallPosition.size() == 3 &&
                   std::all_of(BallPosition.begin(), BallPosition.end(),
                               [](float at) { return std::isfinite(at) && std::fabs(at) <= farthestPlace; });
    if (!isPlace) return "the launcher has no possible place";
    if (BallCount < 1 || BallCount > mostBalls) return Concat(BallCount, " balls");
    if (Energy < 0 || Health < 0 || Health > maxHealth) return Concat("health ", Health, ", energy ", Energy);
    std::set<std::pair<int, int>> taken;
    for (const ArenaObjectModelPtr& object : Board.objects) {
        if (!object || object->Type <= ObjectType::Empty || object->Type > ObjectType::TankBrick)
            return "an object of unknown kind";
        int x = object->PositionX, y = object->PositionY;
        if (!grid.InBounds(x, y)) return Concat("an object off the board, at ", x, ", ", y);
        if (!taken.insert({x, y}).second) return Concat("two objects at ", x, ", ", y);
        if (object->Rotation > 3) return Concat("an object with ", int(object->Rotation), " quarter turns");
    }
    return "";
}
