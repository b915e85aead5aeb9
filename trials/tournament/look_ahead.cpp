/*
 * Estimates what a volley at a given angle is worth to a player. The constructor records the
 * enemy's bricks cell by cell, and each call of Worth starts from a copy of that record, so one
 * object can weigh many angles while the board stays as it is. Fly follows the path from hit to
 * hit, Strike takes life from the copy and adds to the worth, and Collect deals with other
 * elements. What breaks or is collected goes into _gone, which GoOn hands to the path as objects
 * to ignore.
 */
#include "trials/tournament/look_ahead.h"
#include <algorithm>
#include <cmath>
#include "match/aiming/drag_handler.h"
#include "match/aiming/shoot_handler.h"
#include "match/balls/ball.h"
#include "match/balls/main_ball.h"
#include "match/board/bounds.h"
#include "match/board/grid_controller.h"
#include "match/gameplay_controller.h"
#include "match/objects/bonuses.h"
#include "match/objects/explosive_bricks.h"
#include "match/objects/shielded_brick.h"
#include "match/player_controller.h"

namespace {
// What he takes for how dangerous, in health that a brick may cost him.
constexpr double laterRound = 0.8;    // of a brick's life, for each round that it still needs
constexpr double wholeTurret = 5;     // shots until it would be here, or broken
constexpr double wholePlusBonus = 8;  // a ball more in all later volleys
}  // namespace

int LookAhead::RoundsToArrival(const Brick& brick) {
    const int rows =
        std::abs(brick.Cell()->Y() - brick.Controller()->Grid()->GetMaxLineIndex(Opponent(brick.Owner())));
    const bool isFast =
        brick.objectType() == ObjectType::KnightBrick || brick.objectType() == ObjectType::TankBrick;
    // Fast bricks need half the rounds, rounded up: 5 rows take 3 rounds, 4 rows take 2.
    return isFast ? (rows + 1) / 2 : rows;
}

LookAhead::LookAhead(PlayerController& player) : _player(player) {
    for (const auto& cell : player.Controller()->Grid()->Cells()) {
        // Cells without an enemy brick get an empty target too, because TargetOf finds a target by
        // the position of its cell. Cells() must therefore run through y within x.
        Target& target = _board.emplace_back();
        if (!cell->ContainsBrick(Opponent(player.Type))) continue;
        target.brick = static_cast<Brick*>(cell->ArenaObject());
        target.life = target.brick->Life();
        // A brick 3 rounds away is worth 0.8 * 0.8 * 0.8 = 0.512 for each life. A shooting brick
        // with 10 lives gets 5 / 10 = 0.5 on top, which makes 5 for breaking it whole.
        target.perLife = std::pow(laterRound, RoundsToArrival(*target.brick));
        if (target.brick->objectType() == ObjectType::ShootingBrick)
            target.perLife += wholeTurret / std::max(target.life, 1);
    }
}

LookAhead::Target& LookAhead::TargetOf(const Brick& brick) {
    const int height = _player.Controller()->Grid()->Height();
    return _targets[size_t(brick.Cell()->X() * height + brick.Cell()->Y())];
}

double LookAhead::Worth(float angle, int sight) {
    _targets = _board;
    _gone.clear();
    _worth = 0;
    const Ball& ball = *_player.mainBall->Ball();
    BallPhysics path(_player.shootHandler->ActualShootPosition(),
                     DragHandler::AngleToVector(angle, _player.Type), ball.RadiusForCollisions());
    Fly(path, _player.RemainingBalls(), sight > 0 ? sight : ball.Life);
    return _worth;
}

// All balls of a volley take one path until a brick breaks. Those behind find it gone and part from the rest.
void LookAhead::Fly(BallPhysics path, int balls, int hitsLeft) {
    // The path is a copy, so a group that splits off does not move the one it left.
    for (GoOn(path); path.Target.targetCollider && hitsLeft > 0; GoOn(path)) {
        const BallHitInfo hit = path.Target;
        auto* brick = hit.GetHitElementAs<Brick>();
        auto* home = hit.GetHitElementAs<ReturnBound>();
        if (home && home->playerType == _player.Type) return;
        if (hit.GetHitElementAs<Skull>() || hit.GetHitElementAs<BounceBonus>()) return;
        if (!brick) {
            // Bumpers use up a hit, while bonuses and other elements do not.
            if (hit.GetHitElementAs<IBumber>())
                --hitsLeft;
            else
                Collect(hit.targetElement, balls);
            continue;
        }
        --hitsLeft;
        auto* shielded = dynamic_cast<ShieldedBrick*>(brick);
        Target& target = TargetOf(*brick);
        // A brick that is not in the record of enemy bricks, or a shield that stops the balls, has
        // cost a hit by now but loses no life.
        if (!target.brick || (shielded && shielded->CollideWithShield(Vector2(hit.HitNormal)))) continue;
        // With 10 balls and a brick of 4 lives, 4 strike and break it, then fly on from here to
        // their end. The other 6 get their hit back and go on without the brick. As the 4 are
        // played through first, whatever they break is gone for the 6 as well.
        const int strikes = std::min(balls, target.life);
        Strike(target, strikes);
        if (strikes == balls) continue;
        Fly(path, strikes, hitsLeft);
        balls -= strikes;
        ++hitsLeft;
        // The empty target does not end the loop, since GoOn runs before the condition is tested
        // again.
        path.Target = {};  // they fly on from where they last turned
    }
}

void LookAhead::GoOn(BallPhysics& path) {
    // Within one volley _gone only grows, so an equal size means that the path already has the
    // same set and the copy can be spared.
    if (path.ignoredObjects.size() != _gone.size()) path.ignoredObjects = _gone;
    path.GetNextHitInfo();
}

void LookAhead::Collect(IBoardElement* element, int balls) {
    if (auto* line = dynamic_cast<LineBonus*>(element)) {
        GridController* grid = _player.Controller()->Grid();
        const bool isRow = line->objectType() == ObjectType::HorizontalBonus;
        for (GridCell* cell :
             isRow ? grid->GetHorizontalLine(line->Cell()->Y()) : grid->GetVerticalLine(line->Cell()->X()))
            if (cell->ContainsBrick(Opponent(_player.Type))) {
                Target& target = TargetOf(*static_cast<Brick*>(cell->ArenaObject()));
                // The line bonus itself is not put into _gone, so a later hit on it strikes the
                // line again, with whatever life is left there.
                Strike(target, std::min(balls, target.life));
            }
        return;
    }
    auto* object = dynamic_cast<ArenaObject*>(element);
    // Elements that cannot be destroyed stay in the way of later balls.
    if (!object || !dynamic_cast<IDestroyable*>(element)) return;
    if (dynamic_cast<PlusBonus*>(element)) _worth += wholePlusBonus;
    _gone.insert(object->Collider2D());
}

void LookAhead::Strike(Target& target, int strikes) {
    // Also ends chains of explosions: a brick already broken has 0 lives left and is struck 0
    // times.
    if (strikes <= 0) return;
    _worth += strikes * target.perLife;
    // Life must be taken before anything explodes. Of two bombs side by side, the first is at 0
    // when the second reaches back to it; otherwise they would set each other off without end.
    target.life -= strikes;
    if (target.life > 0) return;
    _gone.insert(target.brick->Collider2D());

    GridController* grid = _player.Controller()->Grid();
    const ObjectType kind = target.brick->objectType();
    const int x = target.brick->Cell()->X(), y = target.brick->Cell()->Y();
    auto explode = [&](const std::vector<GridCell*>& cells) {
        for (GridCell* cell : cells)
            if (cell->ContainsBrick(Opponent(_player.Type))) {
                Target& reached = TargetOf(*static_cast<Brick*>(cell->ArenaObject()));
                // An explosion takes all the life that is left, however many balls set it off.
                Strike(reached, reached.life);
            }
    };
    if (kind == ObjectType::BombBrick) explode(grid->GetSquareAround(x, y, 1));
    if (kind == ObjectType::LaserBrickVertical || kind == ObjectType::LaserBrickCross)
        explode(grid->GetVerticalLine(x));
    if (kind == ObjectType::LaserBrickHorizontal || kind == ObjectType::LaserBrickCross)
        explode(grid->GetHorizontalLine(y));
}
