/*
 * Works out a tank's whole drive first and then shows it row by row. TankLogic changes the board
 * and writes each row into _moves; Animate and Arrive then call each other by index until the list
 * is used up and EndAction completes the special. The enemy's health is the exception: it falls
 * only in Arrive.
 */
#include "match/objects/tank_brick.h"
#include "base/register.h"
#include "engine/motion/tween.h"
#include "match/board/grid_controller.h"
#include "match/gameplay_controller.h"
#include "match/player_controller.h"

namespace {
constexpr float stepTime = 0.4f;  // seconds of each of the three: start, drive, stop
}  // namespace

void TankBrick::Awake() {
    SpecialBrick::Awake();
    _shadowPlace = _shadow->LocalPosition();
}

void TankBrick::OnCreated() {
    bool blue = BelongsToLocalPlayer();
    // Chosen before the base class runs, so that its set-up already finds the renderer of the
    // right colour.
    _spriteRenderer = blue ? _blueSpriteRenderer : _redSpriteRenderer;  // painted by life
    SpecialBrick::OnCreated();
    _tankBlue->SetActive(blue);
    _tankRed->SetActive(!blue);
    _tankAnimator = (blue ? _tankBlue : _tankRed)->Get<Animator>();
    _shadow->SetLocalPosition(_shadowPlace);
}

void TankBrick::UseSpecial() {
    TankLogic();
    StartAction();
    Animate(0);
}

// The board changes at once, before the next tank drives; the eye follows. Only the enemy's health waits for
// the tank that it sees coming.
void TankBrick::TankLogic() {
    _moves.clear();
    LifeSteps().clear();
    // A tank that dies in a fight or strikes the player has no cell any more, which ends the drive
    // early.
    while (_moves.size() < mostMoves && Cell()) {
        GridCell* target = CellAhead(1);
        // Braces evaluate from left to right, so the position is taken before Advance can change
        // the board.
        Move move{Controller()->Grid()->GetWorldPosition(target), Advance(target)};
        // Ramming a brick on the last row is a move of its own. If a move is left, CellAhead then
        // answers the tank's own cell, nothing is met, and the tank strikes.
        if (!move.met && IsOnEnemyEdge()) {
            // Noted before the next line takes this life away, since Arrive needs it for the
            // damage.
            move.lifeTakenFromPlayer = Life();
            TakeDamage(Life(), nullptr, false);
            Cell()->Empty(false);
        }
        _moves.push_back(move);
    }
}

void TankBrick::Animate(size_t move) {
    // Also reached at once when the tank had no cell and so made no moves.
    if (move == _moves.size()) return EndAction();
    _tankAnimator->SetFlag("isMoving", true);
    Act(MoveLocalTo(_shadow, _shadowPlace * float(-MoveDirection()), stepTime));
    Act(MoveLocalTo(object, _moves[move].target, stepTime)).After(stepTime);
    // Started together with the two tweens above; the delays put them in sequence, and this last
    // one leads on to the next row.
    Act(MoveLocalTo(_shadow, _shadowPlace, stepTime)).After(2 * stepTime).OnDone([this, move] {
        Arrive(move);
    });
}

void TankBrick::Arrive(size_t index) {
    const Move& move = _moves[index];
    if (move.met && !move.met->IsDestroyed()) move.met->UpdateVisuals(nullptr, false);
    _tankAnimator->SetFlag("isMoving", false);
    if ((move.met || move.lifeTakenFromPlayer) && !IsDestroyed()) UpdateVisuals(nullptr, true);
    if (move.lifeTakenFromPlayer)
        onAnyArrived(this, Controller()->CurrentPlayer()->Enemy->DealDamage(move.lifeTakenFromPlayer,
                                                                            DamageSourceType::Brick, true));
    Animate(index + 1);
}

void TankBrick::OnSpecialBrokenOff() {
    _tankAnimator->SetFlag("isMoving", false);
    _shadow->SetLocalPosition(_shadowPlace);
    for (const Move& move : _moves) ShowOutcome(move.met);
}

REGISTER(TankBrick);
