/*
 * Plays the show of a skill and settles the board afterwards. Use checks the data model, switches
 * the object on and starts the animation; EffectCompleted clears up, gives the owed objects their
 * final look and only then reports the end. Completion comes when the animation returns, or after
 * a delay that it asked for. Spawned props go with the use, while bursts hang beside the effect
 * and fade on their own. Dismiss drops everything when the match is cleared away.
 */
#include "match/skill_effect.h"
#include <boost/core/demangle.hpp>
#include "base/log.h"
#include "base/register.h"
#include "core/global_manager.h"
#include "engine/draw/camera.h"
#include "engine/draw/particles.h"
#include "engine/motion/tween.h"
#include "match/board/grid_controller.h"
#include "match/gameplay_controller.h"
#include "match/match_mode.h"
#include "match/objects/brick.h"
#include "match/player_controller.h"
#include "match/show/camera_controller.h"

namespace {
constexpr float burstTime = 1.5f;        // seconds in which a burst must have faded
constexpr float usualHalfHeight = 9.6f;  // world units

Vector3 PlaceOf(ArenaObject* object) {
    // The object may be in the middle of a movement, so its cell gives the place; only something
    // without a cell is asked for its own position.
    if (!object->Cell()) return object->object->Position();
    GridController* grid = object->Controller()->Grid();
    return grid->object->ToWorld().Point(grid->GetWorldPosition(object->Cell()));
}

void RestartParticles(Object* figure) {
    for (ParticleSystem* particles : figure->FindAllInChildren<ParticleSystem>()) {
        if (!particles->IsAlive()) continue;
        particles->Clear(false);
        particles->Play(false);
    }
}

void DestroyAll(std::vector<Ref<Object>>& objects) {
    // The list is emptied first, so that nothing set off by the destruction meets it half done.
    for (Object* object : std::exchange(objects, {})) {
        if (!object) continue;
        object->SetActive(false);
        object->Destroy();
    }
}
}  // namespace

HeldBrick::HeldBrick(Brick* brick) : place(PlaceOf(brick)), _brick(brick) {}

// Asked anew each time, since the brick may be gone before the effect ends; the methods below then
// do nothing.
Brick* HeldBrick::Get() const { return static_cast<Brick*>(_brick.Get()); }

void HeldBrick::ShowNextHit() const {
    if (Brick* brick = Get()) brick->UpdateVisuals(nullptr, true);
}

void HeldBrick::ShowLife() const {
    if (Brick* brick = Get()) brick->UpdateVisuals(nullptr, false);
}

void HeldBrick::SetVisible(bool visible) const {
    if (Brick* brick = Get()) brick->object->SetActive(visible);
}

void SkillEffect::Initialize(std::string skillId, GameplayController* controller) {
    _skillId = std::move(skillId);
    _gameplayController = controller;
    if (_effectContainer) _effectContainer->SetActive(contentActiveOnAwake);
    // Without a holder the effect stays where it was copied.
    if (!SkillHolderGame::SkillContenTransform) return;
    object->SetParent(SkillHolderGame::SkillContenTransform);
    object->SetPosition({});
}

void SkillEffect::Owe(ArenaObject* changed) { _owed.emplace_back(changed); }

void SkillEffect::Use(std::any dataModel) {
    _effectDataModel = std::move(dataModel);
    if (_effectDataModel.type() != EffectType()) {
        LogError("Wrong effect data model typew of ", boost::core::demangle(_effectDataModel.type().name()),
                 " passed to ", _skillId);
        // A plain model takes its place and the use ends without an animation, so that the turn
        // does not hang.
        _effectDataModel = EffectDataModel{};
        return EffectCompleted();
    }
    FollowView();
    if (_effectContainer) {
        _effectContainer->SetActive(true);
        _effectContainer->SetAngle(UprightAngle());
    }
    object->SetActive(true);
    if (_windUp) Burst(_windUp, GetAvatarPosition());
    // Cleared before the start, because Play runs at once up to its first wait and may already set
    // it.
    _completesLater = false;
    StartRoutine(Play());
    if (_effectContainer) RestartParticles(_effectContainer);  // only now has the play given it its place
}

// An animation that fails is logged and ends, and the turn goes on.
Routine SkillEffect::Play() {
    co_await Animation();
    if (!_completesLater) EffectCompleted();
}

Routine SkillEffect::Delay(float seconds) {
    co_await Seconds{seconds};
    EffectCompleted();
}

// Sparks fall towards the lower edge of the screen.
void SkillEffect::FollowView() {
    // Flips only when the view has turned since the last use. Systems that fall and systems that
    // rise stay opposed: 2 and -1 become -2 and 1.
    if (std::exchange(_isTurned, MatchMode::isRotated) == MatchMode::isRotated) return;
    for (ParticleSystem* particles : FindAllInChildren<ParticleSystem>(true)) particles->gravity *= -1;
}

void SkillEffect::EffectCompleted() {
    // Lets a use complete once, whether Play or Delay gets here.
    if (!IsPlaying()) return;
    object->SetActive(false);
    Tweens::CancelAllBelow(object);
    DestroyAll(_spawned);
    if (_effectContainer) _effectContainer->SetActive(false);
    // Comes before the reset, so that it can still read the model.
    OnEffectComplete();
    _effectDataModel.reset();
    ShowWhatIsOwed();
    FadeOwnBricksAgain();
    onComplete();
}

void SkillEffect::ShowWhatIsOwed() {
    for (const HeldObject& owed : std::exchange(_owed, {})) {
        ArenaObject* changed = owed.Get();
        if (!changed) continue;
        if (changed->Cell() && _gameplayController->HasEnded()) continue;  // the loser's have fallen
        // A tween still running would move it away from the place set below.
        Tweens::CancelAll(changed->object);
        changed->object->SetActive(true);
        changed->object->SetPosition(PlaceOf(changed));
        changed->object->SetLocalScale({1, 1, 1});
        auto* brick = dynamic_cast<Brick*>(changed);
        if (brick && (!brick->LifeSteps().empty() || brick->Life() <= 0))
            brick->UpdateVisuals(nullptr, false);
        // The rule took it out of its cell, so it is no longer part of the board and has to end
        // here.
        if (!changed->Cell() && !changed->IsDestroyed()) changed->DestroySelf();
    }
}

// The match is being cleared away, so nothing breaks or explodes for the eye any more. Clearing the board
// does not find what a rule has taken out of its cell.
void SkillEffect::Dismiss() {
    bool boardGoesOn = _gameplayController && _gameplayController->object->IsActive();
    for (const HeldObject& owed : std::exchange(_owed, {}))
        if (ArenaObject* changed = owed.Get(); changed && boardGoesOn && !changed->Cell())
            changed->DestroySelf();
    _effectDataModel.reset();
    // Bursts hang under the parent and would outlive this object; spawned props are its children
    // and go with it.
    DestroyAll(_bursts);
    object->SetActive(false);
    object->Destroy();
}

PlayerType SkillEffect::GetPlayerType() const {
    // A mission has no side: Forward is then 1 and Rotate leaves the node alone.
    if (!_gameplayController || _gameplayController->IsMission()) return PlayerType::None;
    return _gameplayController->CurrentPlayer()->Type;
}

float SkillEffect::Forward() const { return GetPlayerType() == PlayerType::Top ? -1 : 1; }

Vector3 SkillEffect::GetAvatarPosition() const {
    // Going through Vector2 drops z.
    return _gameplayController ? Vector2(_gameplayController->GetAvatarPosition()) : Vector2{};
}

float SkillEffect::HalfHeight() const {
    return GlobalManager::CameraController ? GlobalManager::CameraController->Cam()->halfHeight
                                           : usualHalfHeight;
}

float SkillEffect::UprightAngle() { return MatchMode::isRotated ? 180 : 0; }

void SkillEffect::Rotate(Object* node) const {
    if (GetPlayerType() != PlayerType::None) node->SetAngle(Forward() > 0 ? 0 : 180);
}

// A direction straight up gives 0 degrees, one to the right -90.
float SkillEffect::AngleOfTop(Vector2 direction) { return Degrees(std::atan2(-direction.x, direction.y)); }

void SkillEffect::CameraShake(float seconds) { CameraShakeTrigger::ShakeScreen(seconds); }

void SkillEffect::ShowOwnBricks() {
    _showsOwnBricks = true;
    for (Brick* brick : _gameplayController->Grid()->GetObjectsOfType<Brick>(GetPlayerType()))
        brick->SetHidden(false);
}

void SkillEffect::FadeOwnBricksAgain() {
    // Does nothing unless ShowOwnBricks ran in this use; the exchange readies the flag for the
    // next.
    if (!std::exchange(_showsOwnBricks, false) || _gameplayController->HasEnded()) return;
    GameplayState* state = _gameplayController->CurrentState();
    if (!state || !state->HidesOwnBricks()) return;
    for (Brick* brick : _gameplayController->Grid()->GetObjectsOfType<Brick>(GetPlayerType()))
        brick->SetHidden(true);
}

Object* SkillEffect::CopyProp(Object* prop, Vector3 place, Object* parent) {
    // Asleep until it is placed and turned, so that what starts on waking starts from there.
    Object* copy = prop->CopyAsleep(parent, object->GetScene());
    copy->SetPosition(place);
    copy->SetAngle(UprightAngle());
    copy->SetActive(true);
    copy->Wake();
    return copy;
}

Object* SkillEffect::Spawn(Object* prop, Vector3 place) {
    return _spawned.emplace_back(CopyProp(prop, place, object));
}

Object* SkillEffect::Burst(Object* prop, Vector3 place) {
    // Bursts that have destroyed themselves are null by now and would pile up in the list.
    std::erase(_bursts, nullptr);
    Object* burst = _bursts.emplace_back(CopyProp(prop, place, object->Parent()));
    CallAfter(burst, burstTime, [burst] { burst->Destroy(); });
    return burst;
}

// It ends with the use, whose completion switches the object off.
void SkillEffect::CallCompleteAfterDelay(float seconds) {
    // Keeps Play from completing the use when the animation returns; Delay does it instead.
    _completesLater = true;
    StartRoutine(Delay(seconds));
}

Ref<Object> SkillHolderGame::SkillContenTransform;

void SkillHolderGame::Awake() {
    // The first holder stays, and a later one removes itself.
    if (SkillContenTransform) return Object::Destroy(this);
    SkillContenTransform = object;
}

REGISTER(SkillEffect);
REGISTER(SkillHolderGame);
