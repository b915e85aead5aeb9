/*
 * Moves a ball from hit to hit in fixed steps, while its picture glides between them. Shoot finds
 * the first target and starts Fly; StepTo moves the object, and Arrive counts the hit, lets the
 * target react and looks for the next one. Fly, Arrive and OnAnyDestroyed share the target held in
 * _ballPhysics, so whoever changes it must do so before Fly reads it again. Every way off the
 * board shown here ends in Vanish, which stops the flight.
 */
#include "match/balls/ball.h"
#include "base/log.h"
#include "base/register.h"
#include "core/sound/play_sound.h"
#include "engine/app/time.h"
#include "engine/motion/tween.h"
#include "engine/objects/object.h"
#include "engine/physics/collider.h"
#include "engine/scenes/resources.h"
#include "match/balls/ball_trail.h"
#include "match/balls/balls_container.h"
#include "match/objects/arena_object.h"
#include "match/player_controller.h"

namespace {
constexpr float faintest = 0.1f;  // opacity with no life left
constexpr float pulsationSize = 1.15f;
constexpr float pulsationTime = 1;  // seconds

bool WearsABallOut(const Object* object) {
    return object->tag == "Brick" || (object->Parent() && object->Parent()->tag == "GameBounds");
}
}  // namespace

void Ball::Awake() {
    // Shoot starts the flight from this position, so a copied ball must be put in place before
    // this runs.
    _currentPosition = Vector2d(object->Position());
    if (!_spriteRenderer) _spriteRenderer = FindInChildren<SpriteRenderer>(true);
    ability = FindInChildren<BallAbility>(true);
    abilityType = ability ? ability->type : BallAbilityType::none;
}

void Ball::Shoot(Vector3 direction, int launchNumber) {
    PlaySound(SoundId::gameplay_ball_shoot);
    _launchNumber = launchNumber;
    _volley = FindInParents<BallsContainer>();
    // A velocity of 10 means 30 units a second, or 0.6 a step if a fixed step lasts 0.02 seconds.
    _speedPerFrame = double(_velocity) * 3 * double(Time::FixedStep());
    _lastPosition = Vector2(_currentPosition);
    _ballPhysics.emplace(Vector3(_currentPosition), direction, RadiusForCollisions());
    _ballPhysics->GetNextHitInfo();
    ArenaObject::onAnyDestroyed.Add(this, &Ball::OnAnyDestroyed);
    StartRoutine(Fly(), _launchNumber + 1);  // the volley's own routine comes before its balls
}

// From hit to hit. What lies nearer than half a step is met at once, without a step.
Routine Ball::Fly() {
    while (!_isBeingDestroyed) {
        if (!_ballPhysics->Target.targetCollider) {
            LogError("A ball has nothing ahead of it, and is taken off the board: ", object->Path());
            DestroyBall(false);
            co_return;
        }
        Vector2d start = _currentPosition, way = _ballPhysics->Target.position - start;
        int moves = BallPhysics::TruncateToInt(way.Length() / _speedPerFrame);
        // The step is stretched to land exactly on the target: a way of 6.1 at 0.6 a step gives 10
        // moves of 0.61. With no moves the loop is skipped and this quotient goes unused.
        Vector2d perStep = way / moves;
        for (int i = 1; i <= moves; ++i) {
            do co_await NextFixedStep{};
            while (_volley && _volley->IsResting());
            // Each place is worked out from the start rather than from the previous place, so
            // rounding errors don't add up along the way.
            StepTo(BallPhysics::Truncated(start + perStep * i));
        }
        Arrive();
    }
}

void Ball::StepTo(Vector2d position) {
    _lastPosition = Vector2(_currentPosition);
    _steppedAt = Time::Now();
    _currentPosition = position;
    object->SetPosition(Vector3(position));
    // The trail gets the place just left, because the picture is still on its way from there to
    // the new position.
    if (_trail) _trail->AddCorner(_lastPosition);
}

void Ball::Arrive() {
    const BallHitInfo& target = _ballPhysics->Target;
    // The hit may destroy the target, and OnAnyDestroyed must then not restart the flight: the
    // search for the next hit follows below.
    _isArriving = true;
    // Counted first, but a ball that spends its last life here still hits its target.
    CountHit(target.targetCollider);
    target.HitByBall(this, _ballPhysics->GetCurrentHitInfo());
    _isArriving = false;
    if (!_isBeingDestroyed) _ballPhysics->GetNextHitInfo();
}

void Ball::CountHit(const Collider* collider) {
    if (!collider || !WearsABallOut(collider->object)) return;
    ++_bricksHits;
    if (_bricksHits >= Life)
        DestroyBall(false);
    else
        _spriteRenderer->SetAlpha(float(Life - _bricksHits) * (1 - faintest) / float(Life) + faintest);
}

void Ball::SetNextDirection(Vector3 direction) { _ballPhysics->Target.nextDirection = Vector2d(direction); }

// Something else took away what this ball was heading for: it goes on from where it is.
void Ball::OnAnyDestroyed(ArenaObject* destroyed) {
    // Shoot subscribes only after building _ballPhysics, so it is set by the time this is called.
    if (_isArriving || _isBeingDestroyed || _ballPhysics->Target.targetElement != destroyed) return;
    // The old routine would go on stepping toward a target that is gone, so it must end before a
    // new one starts.
    StopRoutines();
    _ballPhysics->RecomputeCurrentHitInfoFrom(_currentPosition);
    StartRoutine(Fly(), _launchNumber + 1);
}

void Ball::DestroyBall(bool) {
    // Checked here as well as in Vanish, so that the sound plays only once.
    if (_isBeingDestroyed) return;
    PlaySound(SoundId::gameplay_ball_destroyed);
    Vanish();
}

// The object lives on to the end of the frame, but the flight ends here: a slow frame has several steps.
void Ball::Vanish() {
    if (_isBeingDestroyed) return;
    _isBeingDestroyed = true;
    StopRoutines();
    // The trail hangs below the ball's picture and has to be detached before the object is
    // destroyed. A ball that was never shot has no way to run out.
    if (_trail && _ballPhysics) _trail->RunOut(Vector2(_currentPosition));
    object->Destroy();
}

// There are fewer steps than frames: the eye follows the way between the last two. The rules never look at
// the picture.
void Ball::LateUpdate() {
    if (!_ballPhysics) return;
    // 0.01 seconds after a step of 0.02 the picture is halfway. The cap holds it at the current
    // position when no new step comes, as while the volley rests.
    float share = std::min(float(Time::Now() - _steppedAt) / Time::FixedStep(), 1.0f);
    _spriteRenderer->object->SetPosition(Lerp(_lastPosition, Vector2(_currentPosition), share));
}

void Ball::SetSize(float size) {
    // Shoot hands the collision radius to the physics, so the size must be set before it.
    _size = size;
    _spriteRenderer->object->SetLocalScale(FinalScale());
}

void Ball::LoadTrail(const std::string& trailId) {
    // The old trail goes first, so two never hang on one picture. An unknown id leaves none, which
    // StepTo and Vanish allow for.
    if (_trail) _trail->object->DestroyNow();
    Object* found = Resources::Template("Trails/" + trailId);
    _trail = found ? found->Copy(_spriteRenderer->object)->Get<BallTrail>() : nullptr;
}

void Ball::EndPulsation() {
    if (!_isPulsating) return;
    _isPulsating = false;
    Tweens::CancelAll(_spriteRenderer->object);
    // The tween may have been stopped at any point of a pulse, so the plain scale is put back.
    _spriteRenderer->object->SetLocalScale(FinalScale());
}

Routine Ball::DestoyBallDelay(float seconds) {
    co_await Seconds{seconds};
    // If the ball was already destroyed by then, this does nothing.
    DestroyBall(false);
}

void Ball::StartPulsation() {
    if (_isPulsating) return;
    _isPulsating = true;
    // At size 1 a base scale of 0.4 aims for 0.46. Only the picture's object is scaled, so
    // collisions keep their radius.
    ScaleTo(_spriteRenderer->object, FinalScale() * pulsationSize, pulsationTime)
        .WithCurve(_pulsationCurve)
        .Repeat();
}

REGISTER(Ball);
