/*
 * Picks the angle of the computer's next shot from a set that the constructor draws once, as many
 * as the arena's difficulty says. ComputeShootAngle rates each with Evaluate and takes the best,
 * with a random error from the second shot on. Evaluate follows one simulated ball from hit to
 * hit; ValueOf prices what it meets, and Destroy follows explosions. They share the path's
 * ignoredObjects: a brick in it no longer counts against the own rows.
 */
#include "match/ai.h"
#include <algorithm>
#include <cmath>
#include "app/arena_set.h"
#include "engine/random.h"
#include "match/ball.h"
#include "match/bonuses.h"
#include "match/bounds.h"
#include "match/drag_handler.h"
#include "match/explosive_bricks.h"
#include "match/gameplay_controller.h"
#include "match/grid_controller.h"
#include "match/main_ball.h"
#include "match/player_controller.h"
#include "match/shielded_brick.h"
#include "match/shoot_handler.h"

namespace {
constexpr float aimError = 2;       // standard deviation, degrees
constexpr int usualDifficulty = 3;  // angles it tries without an arena
constexpr int evenProbes = 50;      // from this many on they are spread evenly
constexpr int longestPath = 10;     // hits
constexpr int earlyHits = 3;        // hits after which a saved edge row is no merit any more

// What counts how much.
constexpr int plusBonus = 50;
constexpr int skull = -10;
constexpr int edgeBrickRemoved = 300;
constexpr int edgeBrickLife = -400;   // for each life that stays on the own edge
constexpr int closeBrickLife = -10;   // and one row before it
constexpr int edgeRowFactor = 50;
constexpr int shootingBrickFactor = 10;
constexpr int explosiveHit = 10;
}  // namespace

AI::AI(PlayerController* player) : _player(player) {
    int difficulty = usualDifficulty;
    if (GameplayController* controller = player->Controller(); controller && controller->ArenaSet())
        if (ArenaPointer arena = controller->ArenaSet()->SelectedArena()) difficulty = arena->AIDifficulty();
    _angles = GenerateProbes(-DragHandler::rotationLimit, DragHandler::rotationLimit, difficulty);
}

std::vector<float> AI::GenerateProbes(float min, float max, int count) {
    std::vector<float> probes;
    // Equal steps include both ends: 61 probes from -60 to 60 give -60, -58 and so on up to 60.
    // The divisor can't be zero, as this way needs at least 50 probes.
    for (int i = 0; i < count; ++i)
        probes.push_back(count < evenProbes ? SharedRandom::Range(min, max)
                                            : min + (max - min) * float(i) / float(count - 1));
    return probes;
}

float AI::ComputeShootAngle() {
    float noise = _firstSimulation ? 0 : NextGaussian();
    _firstSimulation = false;
    float best = 0;
    int bestValue = 0;
    for (size_t i = 0; i < _angles.size(); ++i) {
        int value = Evaluate(_angles[i]);
        // The first angle is taken whatever its value, so bestValue can be negative; on a tie the
        // earlier angle stays.
        if (i > 0 && value <= bestValue) continue;
        best = _angles[i];
        bestValue = value;
    }
    constexpr float limit = DragHandler::rotationLimit;
    // A noise of 1.5 means 3 degrees off, but not past the limits. If even the best angle rates
    // below zero, a random one is taken instead.
    return bestValue >= 0 ? std::clamp(best + noise * aimError, -limit, limit)
                          : SharedRandom::Range(-limit, limit);
}

// The volley flies as one ball that loses as much strength as the bricks it breaks had life.
int AI::Evaluate(float angle) const {
    GridController* grid = _player->Controller()->Grid();
    int edgeRow = grid->GetMaxLineIndex(_player->Type);
    // Rows are numbered from one side, so the row before the edge is one up for the top player and
    // one down for the other.
    int closeRow = _player->Type == PlayerType::Top ? edgeRow + 1 : edgeRow - 1;

    int value = 0;
    BallPhysics path(_player->shootHandler->ActualShootPosition(),
                     DragHandler::AngleToVector(angle, _player->Type),
                     _player->mainBall->Ball()->RadiusForCollisions());
    std::set<IBoardElement*> valued;
    bool passedThrough = false;
    int balls = _player->RemainingBalls();
    for (int hits = 1; balls > 0 && hits <= longestPath; ++hits) {
        BallHitInfo hit = passedThrough ? path.Target : path.GetNextHitInfo();
        passedThrough = false;
        if (!hit.targetCollider) break;
        if (auto* brick = hit.GetHitElementAs<Brick>(); brick && brick->Owner() != _player->Type) {
            auto* shielded = dynamic_cast<ShieldedBrick*>(brick);
            // A hit on the shield neither breaks nor scores, but uses up one of the ten hits.
            if (shielded && shielded->CollideWithShield(Vector2(hit.HitNormal))) continue;
            // Strength must be left over to go through: 10 against a life of 4 goes on with 6,
            // while 10 against 10 doesn't break the brick.
            if (brick->Life() < balls) {
                path.ignoredObjects.insert(hit.targetCollider);
                passedThrough = true;
                balls -= brick->Life();
                if (hits <= earlyHits && brick->Cell()->Y() == edgeRow) value += edgeBrickRemoved;
            }
        }
        // Ends the flight only after this round, in which the skull still gets its value.
        if (hit.GetHitElementAs<Skull>()) balls = 0;
        if (hit.GetHitElementAs<PlusBonus>()) path.ignoredObjects.insert(hit.targetCollider);
        auto* bound = hit.GetHitElementAs<ReturnBound>();
        if ((bound && bound->playerType == _player->Type) || hit.GetHitElementAs<BounceBonus>()) break;
        // An element counts once in a flight, however often the ball comes back to it.
        if (valued.insert(hit.targetElement).second)
            value += ValueOf(hit.targetElement, balls, edgeRow, path.ignoredObjects);
        if (passedThrough) path.Target = path.GetCurrentHitInfo();  // what stands behind the broken brick
    }

    // What still stands on these two rows counts against the angle: a brick of life 3 costs 1200
    // on the edge and 30 on the row before it.
    for (auto [row, lifeValue] : {std::pair(edgeRow, edgeBrickLife), std::pair(closeRow, closeBrickLife)})
        for (GridCell* cell : grid->GetHorizontalLine(row))
            if (cell->ContainsBrick() && !path.ignoredObjects.count(cell->ArenaObject()->Collider2D()))
                value += lifeValue * static_cast<Brick*>(cell->ArenaObject())->Life();
    return value;
}

int AI::ValueOf(IBoardElement* element, int balls, int edgeRow, std::set<const Collider*>& destroyed) const {
    if (dynamic_cast<PlusBonus*>(element)) return plusBonus;
    if (dynamic_cast<Skull*>(element)) return skull;
    auto* brick = dynamic_cast<Brick*>(element);
    if (!brick) return 0;

    int row = brick->Cell()->Y();
    // In row 4, a brick of life 3 met with 5 balls left brings 4 * 3 = 12, or 600 if that is the
    // edge row.
    int value = row * std::min(balls, brick->Life());
    if (row == edgeRow) value *= edgeRowFactor;
    if (brick->objectType() == ObjectType::ShootingBrick) value *= shootingBrickFactor;
    if (dynamic_cast<LaserBrick*>(brick) || dynamic_cast<BombBrick*>(brick))
        value += balls < brick->Life() ? explosiveHit * balls : Destroy(brick, destroyed);
    return value;
}

// Follows the explosions that it would set off, and counts the life of what explodes.
int AI::Destroy(ArenaObject* object, std::set<const Collider*>& destroyed) const {
    // The insert also ends the recursion: two bombs within reach of each other would otherwise set
    // each other off for ever.
    if (!object->Collider2D() || !destroyed.insert(object->Collider2D()).second) return 0;
    GridController* grid = _player->Controller()->Grid();
    ObjectType type = object->objectType();
    int x = object->Cell()->X(), y = object->Cell()->Y();
    std::vector<GridCell*> reached;
    auto reach = [&](const std::vector<GridCell*>& cells) { reached.insert(reached.end(), cells.begin(), cells.end()); };
    if (type == ObjectType::LaserBrickVertical || type == ObjectType::LaserBrickCross) reach(grid->GetVerticalLine(x));
    if (type == ObjectType::LaserBrickHorizontal || type == ObjectType::LaserBrickCross)
        reach(grid->GetHorizontalLine(y));
    if (type == ObjectType::BombBrick) reach(grid->GetSquareAround(x, y, 1));

    // A brick that doesn't explode reaches no cells and adds no life, but is now in the set and so
    // counts as gone.
    int value = reached.empty() ? 0 : static_cast<Brick*>(object)->Life();
    for (GridCell* cell : reached)
        if (cell->ContainsBrick()) value += Destroy(cell->ArenaObject(), destroyed);
    return value;
}

// The polar method: draws points until one lies inside the unit circle, then scales its u. With u
// = v = 0.5, s is 0.5 and the result about 0.83. At s = 0 the logarithm would have no finite
// value.
float AI::NextGaussian() {
    for (;;) {
        float u = 2 * SharedRandom::Value() - 1, v = 2 * SharedRandom::Value() - 1;
        float s = u * u + v * v;
        if (s > 0 && s < 1) return u * std::sqrt(-2 * std::log(s) / s);
    }
}
