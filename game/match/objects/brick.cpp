/*
 * Keeps a brick's life in its model and handles damage, healing, freezing and breaking. Changing
 * the life and showing it are separate: TakeDamage and AddLife change it, while UpdateVisuals
 * shows it and destroys the brick once the shown life is gone. Changes made without showing leave
 * values in _lifeSteps, which later calls by step take out one at a time. Model, owner and
 * controller must be set before OnCreated, which already reads them for the colour.
 */
#include "match/objects/brick.h"
#include "base/register.h"
#include "config/colors.h"
#include "core/sound/play_sound.h"
#include "engine/app/time.h"
#include "engine/motion/tween.h"
#include "engine/physics/collider.h"
#include "match/balls/ball.h"
#include "match/board/grid_controller.h"
#include "match/gameplay_controller.h"
#include "match/match_mode.h"
#include "match/player_controller.h"
#include "match/show/shakeable.h"

namespace {
constexpr float fadeTime = 0.3f;                                          // seconds
constexpr float flashTime = 0.1f;                                         // seconds
constexpr float hiddenBody = 0.3f, hiddenText = 0.8f, hiddenRest = 0.1f;  // opacities
constexpr Color frozenTextColor{0, 1, 1, 1};

// Starts from the opposite look, so the fade plays in full even if the drawable was already in the
// wanted state.
void Fade(Drawable* drawable, bool hidden, float hiddenAlpha) {
    if (!drawable) return;
    drawable->SetAlpha(hidden ? 1 : hiddenAlpha);
    AlphaTo(drawable, hidden ? hiddenAlpha : 1, fadeTime);
}
}  // namespace

void Brick::OnCreated() {
    ArenaObject::OnCreated();
    GameplayState* state = Controller()->CurrentState();
    // Comes after the base call, which has just made the brick visible.
    if (state && state->HidesOwnBricks() && Owner() == Controller()->CurrentPlayer()->Type) SetHidden(true);
    // With a rotation container the base class has already turned the text along with it.
    if (!_rotationContainer && _lifeText) _lifeText->object->SetLocalAngle(MatchMode::isRotated ? 180 : 0);
    PaintText(ColorsManager::instance->lifeTextColor);
    SetColorBasedOnLife({});
    _lastVisibleLife = 0;  // what it showed before it went to the pool is no damage
    // For a new brick of life 5 listeners get a loss of -5. Without a ball this charges no skill.
    // A brick that starts with no life breaks right here.
    UpdateVisuals(nullptr, false);
}

// During a shot the shooter's own bricks fade out, and balls fly through them.
void Brick::SetHidden(bool hidden) {
    // Set first, because SetColorBasedOnLife does nothing while the brick is hidden.
    _hidden = hidden;
    // An effect may have yet to show what its skill has done.
    if (!hidden) SetColorBasedOnLife(_lifeSteps.empty() ? Life() : _lastVisibleLife);
    if (Collider2D()) Collider2D()->SetEnabled(!hidden);
    Fade(_spriteRenderer, hidden, hiddenBody);
    Fade(_lifeText, hidden, hiddenText);
    for (SpriteRenderer* sprite : _additionalSpriteRenderers) Fade(sprite, hidden, hiddenRest);
}

void Brick::OnHitByBall(Ball* ball) {
    ArenaObject::OnHitByBall(ball);
    CheckTakeDamage(ball);
    // After the last hit the brick has already gone back to the pool, but its model still tells
    // the life.
    if (Life() != 0) PlaySound(SoundId::gameplay_ball_hit_block);
}

void Brick::CheckTakeDamage(Ball* ball) {
    bool hitByOwner = ball->player->Type == Owner();
    if (!hitByOwner) TakeDamage(1, ball, true);
    // Raised after the damage, so the brick may already be destroyed when listeners get it.
    onBrickHitByBall(this, ball, hitByOwner);
}

void Brick::TakeDamage(int damage, Ball* ball, bool updateVisuals) {
    // Damage applied without showing can leave a brick standing with no life. Another hit then
    // changes nothing.
    if (Life() == 0) return LogError("Brick wants to be destroyed twice");
    SetLife(Life() - damage);
    onAnyDamaged(this, ball, Life(), damage);
    // From life 5, two such hits of 1 queue 4 and 3. Life() is then 3 at once, while two updates
    // by step show 4 and then 3.
    if (!updateVisuals) _lifeSteps.push_back(Life());
    if (ball) {
        // One point for a hit, however large the damage.
        ball->player->SetScore(ball->player->Score() + 1);
        Vector2 push = object->Position() - ball->object->Position();
        if (_shakeable) _shakeable->ShakeWithDir(push.Normalized(), -1);
    }
    if (Life() > 0) {
        if (updateVisuals) AnimateDamageColorEffect();
        PaintText(ColorsManager::instance->lifeTextColor);
    } else if (ball) {
        // Explosions pass no ball and so don't raise this; onBrickDestroyed follows for them too,
        // once the loss is shown.
        onBrickDestroyedByBall(this);
    }
    // Comes last, as it may send the brick back to the pool.
    if (updateVisuals) UpdateVisuals(ball, false);
}

void Brick::AddLife(int life, bool limitLife, bool updateVisuals) {
    if (!updateVisuals) _lifeSteps.push_back(Life());
    // With life 8 and cap 10, adding 5 gives 10 if limited, else 13. A brick already above its cap
    // is not cut down.
    if (limitLife && Life() >= MaxLife()) return;
    SetLife(limitLife ? std::min(Life() + life, MaxLife()) : Life() + life);
    if (updateVisuals) UpdateVisuals(nullptr, false);
}

void Brick::UpdateVisuals(Ball* ball, bool byStep) {
    int shown = Life();
    // With no steps left, an update by step shows the present life.
    if (byStep && !_lifeSteps.empty()) {
        shown = _lifeSteps.front();
        _lifeSteps.erase(_lifeSteps.begin());
        AnimateDamageColorEffect();
    }
    // Negative when the brick has gained life.
    int lost = _lastVisibleLife - shown;
    // Only what balls take charges a skill.
    if (ball && ball->player->CurrentSkill()) ball->player->SetDamageDone(ball->player->DamageDone() + lost);
    if (_lifeText) _lifeText->SetText(ToText(shown));
    onAnyVisualDamaged(this, ball, shown, lost);
    _lastVisibleLife = shown;
    SetColorBasedOnLife(shown);
    if (shown <= 0 && !_destroyed) {
        onBrickDestroyed(this);
        // Ends a running flash, which would otherwise go on painting after the brick is back in
        // the pool. The hook below must run before DestroySelf, since explosions need the cell.
        StopRoutines();
        if (_lifeText) _lifeText->SetText("");
        OnDestroyedByLifeLoss(ball);
        DestroySelf();
    }
    // SetColorBasedOnLife may just have painted the text in its normal colour.
    if (_model->Frozen > 0) PaintText(frozenTextColor);
    // The present life is on show now, so older steps would only lead backwards.
    if (!byStep) _lifeSteps.clear();
}

void Brick::SetLife(int life) {
    _model->Value = life;
    // Keeps the count as it is and only repaints the text to match it.
    Freeze(_model->Frozen);
    NotifyProperty("Text", Text());
}

void Brick::SetColor(Color color) {
    _color = color;
    NotifyProperty("Color", color);
}

// An explosion fills up the attacker's own bricks to their cap and takes all life from the others.
void Brick::CheckDestroy(PlayerType attackingPlayer) {
    if (Owner() == attackingPlayer)
        AddLife(MaxLife(), true, true);
    else
        TakeDamage(Life(), nullptr, true);
}

void Brick::DestroyBricks(const std::vector<GridCell*>& cells) {
    PlayerType attacker = Controller()->CurrentPlayer()->Type;
    GridExtenstions::ForEach<Brick>(cells, [&](Brick* brick) {
        // Life drops to zero before a brick explodes, so neither its own blast nor that of a
        // neighbour strikes it again. This ends chains of explosions.
        if (brick->Life() > 0) brick->CheckDestroy(attacker);
    });
}

void Brick::Freeze(int turns) {
    if (turns <= 0) return Unfreeze();
    // Replaces the turns left instead of adding to them.
    _model->Frozen = turns;
    PaintText(frozenTextColor);
}

void Brick::Unfreeze() {
    _model->Frozen = 0;
    PaintText(ColorsManager::instance->lifeTextColor);
}

// Each call uses up one frozen turn, so ask only once per move. With Frozen at 2 the answers are
// false, false, true.
bool Brick::CanMove() {
    if (_model->Frozen <= 0) return true;
    if (--_model->Frozen == 0) Unfreeze();
    return false;
}

Color Brick::GetTargetColorBasedOnLife(std::optional<int> life) const {
    // Life 4 of 10 gives 0.4; life above the cap counts as 1.
    float share = std::clamp(float(life.value_or(Life())) / float(MaxLife()), 0.0f, 1.0f);
    bool isLocal = Owner() == Controller()->LocalPlayerController()->Type;
    const ColorsManager& colors = *ColorsManager::instance;
    return (isLocal ? colors.bottomBrickColor : colors.topBrickColor).At(share);
}

void Brick::SetColorBasedOnLife(std::optional<int> life) {
    // A hidden brick keeps its old colour until SetHidden(false) paints it anew.
    if (_hidden || !IsPaintedByLife() || !_lifeText) return;
    PaintText(ColorsManager::instance->lifeTextColor);
    SetColor(GetTargetColorBasedOnLife(life));
    _spriteRenderer->SetColor(GetColor());
}

void Brick::PaintText(Color color) {
    if (_lifeText) _lifeText->SetColor(color);
}

void Brick::AnimateDamageColorEffect() {
    if (IsPaintedByLife()) StartRoutine(DamageColorEffect());
}

// A white flash that fades into the brick's colour. It begins in the next frame: in this one the hit still
// changes the colour.
Routine Brick::DamageColorEffect() {
    if (_hidden) co_return;
    co_await NextFrame{};
    for (float progress = 0; progress < 1; progress += Time::Delta() / flashTime) {
        // Reads _color in every frame, so a change during the flash is followed.
        _spriteRenderer->SetColor(Lerp(Color{1, 1, 1, 1}, _color, progress));
        co_await NextFrame{};
    }
    // The loop ends before progress 1 is painted, so the exact colour is set here.
    _spriteRenderer->SetColor(_color);
}

void Brick::ChangeLifeValues(int life, int maxLife, bool updateVisuals) {
    SetLife(life);
    // The cap never ends up below the life: life 12 with cap 10 makes the cap 12.
    SetMaxLife(std::max(life, maxLife));
    if (updateVisuals) UpdateVisuals(nullptr, false);
}

void Brick::Charm() {
    SetOwner(Opponent(Owner()));
    // The colour depends on the owner's side, so it has to be chosen again.
    SetColorBasedOnLife({});
}

REGISTER(Brick);
REGISTER_ALIAS(Brick, Color, GetColor);
