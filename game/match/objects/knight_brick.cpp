/*
 * Settles a knight's whole jump on the board first and lets the eye see it afterwards. UseSpecial
 * leaves what it did in _met and _healthTaken, then queues tweens for up, across and down through
 * Act. Land reports both fields, called by the last tween or, when the special is broken off, by
 * OnSpecialBrokenOff.
 */
#include "match/objects/knight_brick.h"
#include <utility>
#include "base/register.h"
#include "engine/motion/tween.h"
#include "match/board/grid_controller.h"
#include "match/gameplay_controller.h"
#include "match/player_controller.h"

namespace {
constexpr float hopTime = 0.25f;   // seconds of each of the three: up, across, down
constexpr float jumpScale = 1.3f;  // it comes nearer to the eye
}  // namespace

void KnightBrick::Awake() {
    SpecialBrick::Awake();
    _shadowPlace = _shadow->LocalPosition();
}

void KnightBrick::OnCreated() {
    SpecialBrick::OnCreated();
    _knightBlue->SetActive(BelongsToLocalPlayer());
    _knightRed->SetActive(!BelongsToLocalPlayer());
    Rest();
}

void KnightBrick::Rest() {
    _shadow->SetLocalPosition(_shadowPlace);
    _rotationContainer->SetLocalScale({1, 1, 1});
}

// The board changes at once, before the next knight jumps; the eye follows.
void KnightBrick::UseSpecial() {
    // One row from the edge this is a jump of one row. On the edge it is the knight's own cell,
    // for which Advance answers null, so the strike follows.
    GridCell* target = CellAhead(jumpLength);
    _met = Advance(target);
    if (!_met && IsOnEnemyEdge()) {
        // Passing false keeps the health event back until Land. The player is struck before the
        // knight's own loss, as both amounts read Life().
        _healthTaken =
            Controller()->CurrentPlayer()->Enemy->DealDamage(Life(), DamageSourceType::Brick, false);
        TakeDamage(Life(), nullptr, false);
    }

    StartAction();
    Object* look = _rotationContainer;
    Act(ScaleTo(look, {jumpScale, jumpScale, 1}, hopTime)).WithEase(Ease::OutQuad);
    Act(ScaleTo(look, {1, 1, 1}, hopTime)).After(2 * hopTime).WithEase(Ease::InQuad);
    Act(MoveLocalTo(_shadow, _shadowPlace * float(-2 * MoveDirection()), hopTime));
    Act(MoveLocalTo(object, Controller()->Grid()->GetWorldPosition(target), hopTime)).After(hopTime);
    Act(MoveLocalTo(_shadow, _shadowPlace, hopTime)).After(2 * hopTime).OnDone([this] {
        Land();
        EndAction();
    });
}

void KnightBrick::Land() {
    // Emptied as it is read, so that one jump is reported once. With 6 health left and 4 taken,
    // the event gets 10 as the old health.
    if (const int taken = std::exchange(_healthTaken, 0)) {
        PlayerController* enemy = Controller()->CurrentPlayer()->Enemy;
        enemy->InvokeHealthChangedEvent(enemy->Health() + taken);
        onAnyArrived(this, taken);
    }
    ShowOutcome(_met);
}

void KnightBrick::OnSpecialBrokenOff() {
    Rest();
    Land();
}

REGISTER(KnightBrick);
