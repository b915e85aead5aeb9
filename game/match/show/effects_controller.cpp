/*
 * Turns brick and bonus events into particles, sound, rising numbers and a camera shake.
 * Short-lived figures come from a pool and go back to it, so what their last use changed has to be
 * set again when they are taken. The hit sparks are different: one particle system is moved and
 * recoloured for each hit. Angles and gravity follow the rotation of the view, so that up and down
 * fit the screen.
 */
#include "match/show/effects_controller.h"
#include "base/register.h"
#include "base/text.h"
#include "core/sound/play_sound.h"
#include "engine/app/time.h"
#include "match/balls/ball.h"
#include "match/board/grid_controller.h"
#include "match/gameplay_controller.h"
#include "match/match_mode.h"
#include "match/objects/bonuses.h"
#include "match/objects/brick.h"
#include "match/player_controller.h"
#include "match/show/camera_controller.h"

namespace {
constexpr int hitSparks = 7;
constexpr float breakTime = 1;                                    // seconds until the last shard is gone
constexpr float lossWidth = 2.5f * GridController::CellSize;      // of one number, with some air
constexpr float outermostLoss = 3.4f * GridController::CellSize;  // from the board's middle

float UprightAngle() { return MatchMode::isRotated ? 180 : 0; }

void LetFallDownTheScreen(ParticleSystem* particles) {
    // The absolute value lets the same system pass here many times: a gravity of 2 becomes -2 on a
    // rotated view and is still -2 after the next call.
    particles->gravity = std::abs(particles->gravity) * (MatchMode::isRotated ? -1.0f : 1.0f);
}
}  // namespace

void EffectsController::Awake() {
    Brick::onBrickHitByBall.Add(this, &EffectsController::OnBrickHit);
    Brick::onBrickDestroyed.Add(this, &EffectsController::OnBrickDestroyed);
    Brick::onAnyArrived.Add(this, &EffectsController::OnBrickArrived);
    PlusBonus::OnPlusBonusCollected.Add(this, &EffectsController::OnPlusBonusCollected);
}

// Sparks in the brick's colour fly back to where the ball came from.
void EffectsController::OnBrickHit(Brick* brick, Ball* ball, bool) {
    Vector2 at = ball->object->Position();
    Vector2 toBrick = (Vector2(brick->object->Position()) - at).Normalized();
    Object* sparks = _brickHitParticle->object;
    sparks->SetPosition(at + toBrick * (ball->RadiusForCollisions() * 1.5f));
    // Turns the top of the sparks away from the brick; a brick straight above the ball gives 180
    // degrees.
    sparks->SetAngle(Degrees(std::atan2(toBrick.x, -toBrick.y)));
    _brickHitParticle->SetColor(brick->GetColor());
    LetFallDownTheScreen(_brickHitParticle);
    _brickHitParticle->Emit(hitSparks);
}

void EffectsController::OnBrickDestroyed(Brick* brick) {
    Burst(brick->object->Position(), brick->Owner() == brick->Controller()->LocalPlayerController()->Type);
    PlaySound(SoundId::gameplay_block_destroyed);
}

void EffectsController::Burst(Vector2 at, bool isAlly) {
    Object* shards = Pool::Take(isAlly ? _allyBrickBreak : _enemyBrickBreak, at, UprightAngle());
    LetFallDownTheScreen(shards->Get<ParticleSystem>());
    Pool::Return(shards, breakTime);
}

// The one who lost health feels the blow.
void EffectsController::OnBrickArrived(Brick* brick, int lostHealth) {
    if (brick->Life() > 0) OnBrickDestroyed(brick);  // the life of others runs out by itself
    if (lostHealth == 0) return;                     // there was none left
    ShowLoss(brick->object->Position(), lostHealth);
    if (brick->Owner() != brick->Controller()->LocalPlayerController()->Type)
        CameraShakeTrigger::ShakeScreen(-1);
}

// It rises from where it was struck. Blows so close that their numbers would cover each other add up to one.
void EffectsController::ShowLoss(Vector2 at, int health) {
    auto& [label, sum, first, last] = _latestLoss;
    // A label that is back in the pool has had its time and no longer counts. Blows of 1, 2 and 3
    // at x 0, 2 and 4 cells each lie within 2.5 cells of the one before, so they end as a single
    // -6 at x 2.
    if (label && !Pool::IsInPool(label) && (at - last).Length() < lossWidth) {
        Pool::Return(label);
        sum += health;
    } else {
        sum = health;
        first = at;
    }
    last = at;
    Vector2 middle = (first + last) / 2;
    middle.x = std::clamp(middle.x, -outermostLoss, outermostLoss);
    label = Pool::Take(_lostHealth, middle);
    label->Get<Text>()->SetText(Concat("-", sum));
}

void EffectsController::OnPlusBonusCollected(PlusBonus* bonus, Ball*) {
    Pool::Take(_ballPlus1, bonus->object->Position());
}

void Plus1Base::OnTaken() {
    // The last fade has left the pooled text nearly clear, so it gets back the colour kept in
    // Awake.
    textMesh->SetColor(_startingColor);
    object->SetAngle(UprightAngle());
    Pool::Return(object, destroyTime);
}

void Plus1Base::Update() {
    object->SetPosition(object->Position() + object->Up() * (moveUpVelocity * Time::Delta()));
    // With a fadeVelocity of 2, a frame of 0.02 seconds leaves 96 percent of the alpha. The cap at
    // 1 keeps a frame longer than half a second from making it negative.
    textMesh->SetAlpha(textMesh->Alpha() * (1 - std::min(Time::Delta() * fadeVelocity, 1.0f)));
}

REGISTER(EffectsController);
REGISTER(Plus1Base);
REGISTER(CoinPlus1);
REGISTER(BallPlus1);
