/*
 * Gives each bonus its effect when a ball touches it. The handlers first run the one of
 * ArenaObject, which raises the hit events, and then act on the current player, the ball or the
 * bricks. Some bonuses destroy themselves at once; the others hand themselves to the controller's
 * list instead, and can meet further balls. The two line bonuses share one handler and differ only
 * in the cells they name.
 */
#include "match/objects/bonuses.h"
#include "base/math/trigonometry.h"
#include "base/register.h"
#include "core/sound/play_sound.h"
#include "match/balls/ball.h"
#include "match/board/grid_controller.h"
#include "match/gameplay_controller.h"
#include "match/objects/brick.h"
#include "match/player_controller.h"
#include "match/show/laser_effect.h"

namespace {
constexpr int mostBounceAngle = 60;  // degrees to either side
}

void PlusBonus::OnHitByBall(Ball* ball) {
    ArenaObject::OnHitByBall(ball);
    Controller()->CurrentPlayer()->AddBall();
    // Raised before DestroySelf, so listeners can still ask the bonus for its cell.
    OnPlusBonusCollected(this, ball);
    DestroySelf();
    PlaySound(SoundId::gameplay_powerup_plus_collected);
}

void HealBonus::OnHitByBall(Ball* ball) {
    ArenaObject::OnHitByBall(ball);
    Controller()->CurrentPlayer()->Heal(1);
    OnHealBonusCollected(this, ball);
    DestroySelf();
}

void Minus::OnHitByBall(Ball* ball) {
    ArenaObject::OnHitByBall(ball);
    // Without an enemy nobody loses a ball, but the bonus is used up all the same.
    if (PlayerController* enemy = Controller()->CurrentPlayer()->Enemy) enemy->RemoveBall();
    DestroySelf();
}

void Coin::OnHitByBall(Ball* ball) {
    ArenaObject::OnHitByBall(ball);
    DestroySelf();
}

void Shield::OnHitByBall(Ball* ball) {
    ArenaObject::OnHitByBall(ball);
    Controller()->CurrentPlayer()->ActivateShield();
    DestroySelf();
}

void Skull::OnHitByBall(Ball* ball) {
    ArenaObject::OnHitByBall(ball);
    // Runs for every ball that hits, so the list can be handed the same object several times.
    Controller()->AddToDestroyedList(this);
    ball->DestroyBall(true);
    PlaySound(SoundId::gameplay_powerup_skull);
}

// It points toward the enemy; those of a mission point where their level says.
void BounceBonus::OnCreated() {
    ArenaObject::OnCreated();
    int ownWay = Owner() == PlayerType::Top ? 180 : 0;
    // In a mission, rotation 2 gives 0 degrees, which is up; 0 gives -180, 1 gives -90 and 3 gives
    // 90.
    _facing = Controller()->IsMission() ? 90 * _model->Rotation - 180 : ownWay;
    object->SetLocalAngle(float(_facing));
}

void BounceBonus::OnHitByBall(Ball* ball) {
    ArenaObject::OnHitByBall(ball);
    Controller()->AddToDestroyedList(this);
    SetRandomBallDirection(ball);
    PlaySound(SoundId::gameplay_ball_hit_randomizer);
}

// From the angle alone: the picture may still be growing, and by how much depends on the frames.
void BounceBonus::SetRandomBallDirection(Ball* ball) {
    int angle = _facing + Controller()->Random().Next(-mostBounceAngle, mostBounceAngle);
    // Angle 0 gives (0, 1), 90 gives (-1, 0) and 180 gives (0, -1), so angles grow
    // counterclockwise.
    ball->SetNextDirection(Vector3(Vector2d(-SinDegrees(angle), CosDegrees(angle))));
}

void LineBonus::OnHitByBall(Ball* ball) {
    ArenaObject::OnHitByBall(ball);
    DamageAllBricksInLine(ball);
    Get<LaserEffect>()->TriggerLaserEffect();
    Controller()->AddToDestroyedList(this);
    PlaySound(SoundId::gameplay_powerup_laser);
}

void LineBonus::DamageAllBricksInLine(Ball* ball) {
    // Calls CheckTakeDamage directly, so bricks of the ball's own side lose no life, and the
    // bricks' own hit events and sounds stay out.
    for (GridCell* cell : Line())
        if (auto* brick = dynamic_cast<Brick*>(cell->ArenaObject())) brick->CheckTakeDamage(ball);
}

// The bonus must still stand in a cell when its line is asked for; the same holds for the vertical
// one.
std::vector<GridCell*> HorizontalBonus::Line() const {
    return Controller()->Grid()->GetHorizontalLine(Cell()->Y());
}

std::vector<GridCell*> VerticalBonus::Line() const {
    return Controller()->Grid()->GetVerticalLine(Cell()->X());
}

void Bomb::OnHitByBall(Ball* ball) {
    ArenaObject::OnHitByBall(ball);
    Get<LaserEffect>()->TriggerLaserEffect();
    Controller()->AddToDestroyedList(this);
}

REGISTER(PlusBonus);
REGISTER(HealBonus);
REGISTER(Minus);
REGISTER(Coin);
REGISTER(Shield);
REGISTER(Skull);
REGISTER(BounceBonus);
REGISTER(LineBonus);
REGISTER(HorizontalBonus);
REGISTER(VerticalBonus);
REGISTER(Bomb);
