/*
 * Picks one sprite of a row by a number. BrickAnimation moves that number along a curve, frame by
 * frame, and first plays a second after Start. BrickAnimation2 has no clock: Initialize picks a
 * row, and UpdateSprite then shows the sprite for the health it is given.
 */
#include "spare/match/objects/brick_animation.h"
#include "base/random.h"
#include "base/register.h"
#include "engine/app/time.h"
#include "engine/objects/object.h"

namespace {
// Rounds to the nearest place and clamps to the row's ends. The row must not be empty, so callers
// check first.
const Sprite* SpriteAt(const std::vector<const Sprite*>& sprites, float place) {
    int index = int(std::nearbyint(place));
    return sprites[size_t(std::clamp(index, 0, int(sprites.size()) - 1))];
}
}  // namespace

void BrickAnimation::Start() { StartRoutine(PlayLater()); }

Routine BrickAnimation::PlayLater() {
    co_await Seconds{1};
    Play(_desiredTime);
}

void BrickAnimation::Update() {
    if (!_playing) return;
    _animationProgress = std::min(_animationProgress + Time::Delta() * _playbackSpeed, 1.0f);
    _playing = _animationProgress < 1;
    _currentTime = Lerp(_animationStartTime, _animationEndTime, _animationCurve.At(_animationProgress));
    ShowSprite();
}

void BrickAnimation::Play(float end) {
    // Starts from where the last run stands, so a Play in the middle of another doesn't jump.
    _animationStartTime = _currentTime;
    _animationEndTime = end;
    _animationProgress = 0;
    _playing = true;
}

void BrickAnimation::Reset() {
    _playing = false;
    _currentTime = 0;
    ShowSprite();
}

void BrickAnimation::ShowSprite() {
    // With 4 sprites, 0.5 gives place 1 and 1 gives place 3; 0 gives -1, which is clamped to the
    // first.
    if (!_sprites.empty()) _spriteRenderer->sprite = SpriteAt(_sprites, _currentTime * _sprites.size() - 1);
}

void BrickAnimation2::Initialize() {
    if (_animations.empty()) return;
    // Points into _animations, so that list must not change afterwards.
    _animation = &_animations[size_t(SharedRandom::Range(0, int(_animations.size())))];
    _spriteRenderer->object->SetLocalAngle(float(SharedRandom::Range(0, 4) * 90));
}

void BrickAnimation2::UpdateSprite(float health) {
    if (!_animation || _animation->sprites.empty()) return;
    _spriteRenderer->sprite = SpriteAt(_animation->sprites, (1 - health) * (_animation->sprites.size() - 1));
}

REGISTER(BrickAnimation);
REGISTER(BrickAnimation2);
