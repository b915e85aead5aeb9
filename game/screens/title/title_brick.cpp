/*
 * Counts a brick down from _life with each Hit. While something is left, the look swells and
 * settles; at zero the burst plays and ComeBack hides the brick, waits for a random time and
 * restores it. The collider is off for that whole routine, so no hit can count meanwhile.
 */
#include "screens/title/title_brick.h"
#include "base/random.h"
#include "base/register.h"
#include "core/sound/sound_manager.h"
#include "engine/draw/particles.h"
#include "engine/motion/tween.h"
#include "engine/objects/object.h"
#include "engine/physics/collider.h"
#include "engine/ui/text.h"

namespace {
constexpr float swelling = 1.15f;    // size just after a hit
constexpr float settleTime = 0.25f;  // seconds back to normal
constexpr float returnTime = 0.5f;
constexpr float shortestAbsence = 2, longestAbsence = 5;
}  // namespace

void TitleBrick::Start() {
    _left = _life;
    _label->SetText(ToText(_left));
}

void TitleBrick::Hit() {
    --_left;
    _label->SetText(ToText(_left));
    SoundManager* sounds = SoundManager::Instance();
    if (sounds)
        sounds->PlaySound(_left > 0 ? SoundId::gameplay_ball_hit_block : SoundId::gameplay_block_destroyed);
    if (_left > 0) {
        // Jumps to the larger size at once; only the way back is animated.
        _look->SetLocalScale({swelling, swelling, 1});
        ScaleTo(_look, {1, 1, 1}, settleTime).WithEase(Ease::OutBack);
        return;
    }
    _burst->Play();
    StartRoutine(ComeBack());
}

Routine TitleBrick::ComeBack() {
    _collider->SetEnabled(false);
    _look->SetActive(false);
    co_await Seconds{SharedRandom::Range(shortestAbsence, longestAbsence)};
    // Called again to refill the count and the label while the look is still hidden.
    Start();
    _look->SetActive(true);
    _look->SetLocalScale({0, 0, 1});
    co_await ScaleTo(_look, {1, 1, 1}, returnTime).WithEase(Ease::OutBack);
    // Comes last, so that the ball meets the brick again only at full size.
    _collider->SetEnabled(true);
}

REGISTER(TitleBrick);
