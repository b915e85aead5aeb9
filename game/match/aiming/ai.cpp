/*
 * Chooses the computer's shot by rating each of a fixed set of angles and taking the best, with a
 * random error from the second shot on. Evaluate follows one simulated ball and gathers points by
 * category in an Evaluation; Rate adds those for an element on the way, and Destroy those for a
 * chain of explosions. They share the path's ignoredObjects: a brick in it no longer counts
 * against the own rows. The rest are helpers for bell-shaped random numbers and for angles.
 */
#include "match/aiming/ai.h"
#include <algorithm>
#include <cmath>
#include "base/log.h"
#include "base/math/trigonometry.h"
#include "base/random.h"
#include "config/arena_set.h"
#include "match/aiming/auto_test_data.h"
#include "match/aiming/drag_handler.h"
#include "match/aiming/shoot_handler.h"
#include "match/balls/ball.h"
#include "match/balls/main_ball.h"
#include "match/board/bounds.h"
#include "match/board/grid_controller.h"
#include "match/gameplay_controller.h"
#include "match/objects/bonuses.h"
#include "match/objects/shielded_brick.h"
#include "match/player_controller.h"

namespace {
constexpr float aimError = 2;    // standard deviation, degrees
constexpr int evenProbes = 50;   // from this many on they are spread evenly
constexpr int longestPath = 10;  // hits
constexpr int earlyHits = 3;     // hits after which a saved edge row is no merit any more

// What counts how much.
constexpr int plusBonus = 50;
constexpr int skull = -10;
constexpr int edgeBrickRemoved = 300;
constexpr int edgeBrickLife = -400;  // for each life that stays on the own edge
constexpr int closeBrickLife = -10;  // and one row before it
constexpr int edgeRowFactor = 50;
constexpr int shootingBrickFactor = 10;
constexpr int explosiveHit = 10;
}  // namespace

std::vector<float> AI::winingsMoves;

std::string AI::Evaluation::ToText() const {
    std::string text;
    for (int i = 0; i < Count; ++i) text += Concat(Names[i], "  ", _evaluations[i], "\n");
    return text;
}

AI::AI(PlayerController* player) : _player(player) {
    // The list is shared by all AIs, so a new one empties it for the others too.
    winingsMoves.clear();
    if (GameplayController* controller = player->Controller(); controller && controller->ArenaSet())
        if (ArenaPointer arena = controller->ArenaSet()->SelectedArena()) dificullty = arena->AIDifficulty();
    // Comes last, so that a running test's number of probes wins over the arena's.
    if (AutoTestData::Active()) dificullty = AutoTestData::probes;
    _angles = GeneareteProbes(-DragHandler::rotationLimit, DragHandler::rotationLimit, dificullty);
}

std::vector<float> AI::GeneareteProbes(float min, float max, int count) {
    std::vector<float> probes;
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
        int value = Evaluate(_angles[i]).Value();
        // The first angle is taken even with a negative value, so the choice below can tell when
        // all are bad.
        if (i > 0 && value <= bestValue) continue;
        best = _angles[i];
        bestValue = value;
    }
    constexpr float limit = DragHandler::rotationLimit;
    // The error is added before the clamp, so a best angle right at a limit can only be missed
    // inwards.
    float angle = bestValue >= 0 ? std::clamp(best + noise * aimError, -limit, limit)
                                 : SharedRandom::Range(-limit, limit);
    // Holds the angle handed out, error or random replacement included, not the one that rated
    // best.
    winingsMoves.push_back(angle);
    return angle;
}

// The volley flies as one ball that loses as much strength as the bricks it breaks had life.
AI::Evaluation AI::Evaluate(float angle) const {
    GridController* grid = _player->Controller()->Grid();
    int edgeRow = grid->GetMaxLineIndex(_player->Type);
    int closeRow = _player->Type == PlayerType::Top ? edgeRow + 1 : edgeRow - 1;

    Evaluation value;
    BallPhysics path(_player->shootHandler->ActualShootPosition(),
                     DragHandler::AngleToVector(angle, _player->Type),
                     _player->mainBall->Ball()->RadiusForCollisions());
    std::set<IBoardElement*> valued;
    bool passedThrough = false;
    int balls = _player->RemainingBalls();
    for (int hits = 1; balls > 0 && hits <= longestPath; ++hits) {
        // After a brick broke, Target already holds what stands behind it, so no further hit is
        // asked for.
        BallHitInfo hit = passedThrough ? path.Target : path.GetNextHitInfo();
        passedThrough = false;
        if (!hit.targetCollider) break;
        if (auto* brick = hit.GetHitElementAs<Brick>(); brick && brick->Owner() != _player->Type) {
            auto* shielded = dynamic_cast<ShieldedBrick*>(brick);
            if (shielded && shielded->CollideWithShield(Vector2(hit.HitNormal))) continue;
            // Equal strength isn't enough: 7 against a life of 7 leaves the brick standing, while
            // 7 against 5 goes through with 2 left.
            if (brick->Life() < balls) {
                path.ignoredObjects.insert(hit.targetCollider);
                passedThrough = true;
                balls -= brick->Life();
                if (hits <= earlyHits && brick->Cell()->Y() == edgeRow)
                    value.Add(Evaluation::GameOver, edgeBrickRemoved);
            }
        }
        if (hit.GetHitElementAs<Skull>()) balls = 0;
        if (hit.GetHitElementAs<PlusBonus>()) path.ignoredObjects.insert(hit.targetCollider);
        auto* bound = hit.GetHitElementAs<ReturnBound>();
        if ((bound && bound->playerType == _player->Type) || hit.GetHitElementAs<BounceBonus>()) break;
        if (valued.insert(hit.targetElement).second)
            Rate(hit.targetElement, balls, edgeRow, path.ignoredObjects, value);
        if (passedThrough) path.Target = path.GetCurrentHitInfo();  // what stands behind the broken brick
    }

    // Must follow the flight, when ignoredObjects holds the bricks broken on the way. A life of 2
    // left on the edge costs 800, on the row before it 20.
    for (auto [row, lifeValue] : {std::pair(edgeRow, edgeBrickLife), std::pair(closeRow, closeBrickLife)})
        for (GridCell* cell : grid->GetHorizontalLine(row))
            if (cell->ContainsBrick() && !path.ignoredObjects.count(cell->ArenaObject()->Collider2D()))
                value.Add(Evaluation::GameOver, lifeValue * static_cast<Brick*>(cell->ArenaObject())->Life());
    return value;
}

void AI::Rate(IBoardElement* element, int balls, int edgeRow, std::set<const Collider*>& destroyed,
              Evaluation& value) const {
    if (dynamic_cast<PlusBonus*>(element)) value.Add(Evaluation::PlusBonus, plusBonus);
    if (dynamic_cast<Skull*>(element)) value.Add(Evaluation::AvoidRandoms, skull);
    auto* brick = dynamic_cast<Brick*>(element);
    if (!brick) return;

    int row = brick->Cell()->Y();
    int hits = row * std::min(balls, brick->Life());
    if (row == edgeRow) hits *= edgeRowFactor;
    if (brick->objectType() == ObjectType::ShootingBrick) hits *= shootingBrickFactor;
    value.Add(Evaluation::MyBricks, hits);
    // An empty blast means that the brick doesn't explode, so its hits are all it brings.
    if (brick->Blast().empty()) return;
    if (balls < brick->Life())
        value.Add(Evaluation::MyBricks, explosiveHit * balls);
    else
        Destroy(brick, destroyed, value);
}

// Follows the explosions that it would set off, and counts the life of what explodes.
void AI::Destroy(Brick* brick, std::set<const Collider*>& destroyed, Evaluation& value) const {
    // A collider already in the set ends the recursion, else two bombs that reach each other would
    // never finish.
    if (!brick->Collider2D() || !destroyed.insert(brick->Collider2D()).second) return;
    const std::vector<GridCell*> reached = brick->Blast();
    // Only exploding bricks bring their life here; a plain one caught in the blast is just marked
    // as gone.
    if (!reached.empty()) value.Add(Evaluation::OpponentBricks, brick->Life());
    for (GridCell* cell : reached)
        if (cell->ContainsBrick()) Destroy(static_cast<Brick*>(cell->ArenaObject()), destroyed, value);
}

float AI::NextGaussian() {
    for (;;) {
        float u = 2 * SharedRandom::Value() - 1, v = 2 * SharedRandom::Value() - 1;
        float s = u * u + v * v;
        if (s > 0 && s < 1) return u * std::sqrt(-2 * std::log(s) / s);
    }
}

float AI::NextGaussian(float mean, float deviation, float min, float max) {
    // Values outside are drawn again instead of clamped, so none pile up at the borders. The range
    // must hold values that are likely enough to come, or this runs for very long.
    for (;;) {
        float value = NextGaussian(mean, deviation);
        if (value >= min && value <= max) return value;
    }
}

float AI::FromStartEndToAngle(Vector2 start, Vector2 end) {
    Vector2 way = end - start;
    // Left and right are folded together by fabs, and the sign is put back afterwards: a way of
    // (3, -4) gives the angle of (4, 3), and (-3, -4) gives the same angle negated.
    float fromDown = float(AngleOf(-way.y, std::fabs(way.x)));
    return start.x > end.x ? -fromDown : fromDown;
}

// Prints a sample in rising order, to judge the bell shape by eye: near index 1500 the value
// should be about 0, and near 2520, one deviation up, about 20. The limits lie three deviations
// out, so only about 8 of 3000 draws are repeated.
void AI::GausTest() {
    std::vector<float> values(3000);
    for (float& value : values) value = NextGaussian(0, 20, -60, 60);
    std::sort(values.begin(), values.end());
    for (size_t i = 0; i < values.size(); ++i) LogError(i, "  ", values[i]);
}
