/*
 * Handles what happens at the edges of the board: sounds and returning balls, brick alerts, the
 * shield and the look of the frame. A ball reaches a bound through OnHitByBall, where the return
 * bound decides between ending the ball and letting it fly on. GameBounds joins the four sides and
 * measures the free board from their inner edges.
 */
#include "match/board/bounds.h"
#include <cmath>
#include "base/register.h"
#include "core/sound/play_sound.h"
#include "engine/motion/animator.h"
#include "engine/objects/object.h"
#include "engine/physics/collider.h"
#include "match/aiming/pointer.h"
#include "match/balls/ball.h"
#include "match/objects/brick.h"
#include "match/objects/shield_wall.h"
#include "match/player_controller.h"

Ref<GameBounds> GameBounds::instance;

Bounds GameBound::Size() const { return Get<BoxCollider>()->WorldBounds(); }

void SideBound::OnHitByBall(Ball*) { PlaySound(SoundId::gameplay_ball_hit_wall); }

void ReturnBound::OnHitByBall(Ball* ball) {
    PlayerController* owner = ball->player;
    bool isHome = owner->Type == playerType;
    // With the shield up, the owner's ball survives its own edge, and no wall sound is played
    // here.
    if (isHome && !owner->ShieldActivated()) {
        // The flag holds for one volley: BallsContainer clears it when the last ball is gone.
        // Later balls therefore leave the pointer where the first one put it.
        if (!firstBallReturnedToPointer) {
            firstBallReturnedToPointer = true;
            owner->pointer->MovePointerToBall(ball);
        }
        ball->DestroyBall(true);
    }
    if (!isHome) PlaySound(SoundId::gameplay_ball_hit_wall);
    // Raised for every touch, whether the ball ended here or not.
    onHit();
}

void GameAlertBound::OnEnable() { Physics::onTriggerEnter.Add(this, &GameAlertBound::OnTriggerEnter); }
void GameAlertBound::OnDisable() { Physics::onTriggerEnter.Remove(this, &GameAlertBound::OnTriggerEnter); }

void GameAlertBound::OnTriggerEnter(Collider* area, Collider* other) {
    // The event reports every trigger area, so entries into other areas are dropped first.
    if (area->object != object || other->object->tag != "Brick") return;
    if (auto* brick = other->object->Get<Brick>()) brick->ShowAlert();
}

// The frame that awoke last is the one that others reach through instance.
void GameBounds::Awake() { instance = this; }

void GameBounds::ActivateShieldForPlayer(PlayerType current) {
    // The inner edge of the player's own side: the top of the lower bound or the bottom of the
    // upper one.
    float edge = current == PlayerType::Bottom ? bottomBoundSize().Max().y : upperBoundSize().Min().y;
    _shieldWall->object->SetPosition({0, edge});
    _shieldWall->CloseShieldWall();
}

// The current player's own edge is hidden and the opposite one is shown; any type but Bottom
// counts as the upper side.
void GameBounds::SetLinesToCurrentPlayer(PlayerType current) {
    bottomBound->spriteRenderer->SetEnabled(current != PlayerType::Bottom);
    uppderBound->spriteRenderer->SetEnabled(current == PlayerType::Bottom);
}

void GameBounds::SetBoundsColor(Color color) {
    for (GameBound* bound : {bottomBound.Get(), uppderBound.Get(), rightBound.Get(), leftBound.Get()})
        bound->spriteRenderer->SetColor(color);
    for (LineRenderer* line : {bottomLine.Get(), upperLine.Get()}) line->SetColor(color);
    // Colouring also sets the edges back to the view of the Bottom player, so another view must be
    // set after it.
    SetLinesToCurrentPlayer(PlayerType::Bottom);
}

Vector2 GameBounds::topLeftCorner() const { return {leftBoundSize().Max().x, upperBoundSize().Min().y}; }

Vector2 GameBounds::centerLeftCorner() const {
    // Halfway between the inner edges: with 5 above and -3 below, the height is 1.
    return {leftBoundSize().Max().x, (upperBoundSize().Min().y + bottomBoundSize().Max().y) / 2};
}

// Inner edges at -3 and 3 give a width of 6; the thickness of the walls is left out.
float GameBounds::GetWidth() const { return std::abs(leftBoundSize().Max().x - rightBoundSize().Min().x); }

void GameBounds::PlayerIsAlerted(PlayerController* player, bool on) {
    LineRenderer* line = player->Type == PlayerType::Bottom ? bottomLine : upperLine;
    line->Get<Animator>()->SetFlag("Danger", on);
}

REGISTER(GameBound);
REGISTER(SideBound);
REGISTER(ReturnBound);
REGISTER(GameAlertBound);
REGISTER(GameOverBound);
REGISTER(GameBounds);
