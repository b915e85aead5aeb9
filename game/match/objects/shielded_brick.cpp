/*
 * Shows the shield on the face toward the enemy and lets a ball that hits this face bounce off
 * with only a sound, while other hits go on to SpecialBrick.
 */
#include "match/objects/shielded_brick.h"
#include <cmath>
#include "base/register.h"
#include "core/sound/play_sound.h"

void ShieldedBrick::OnCreated() {
    SpecialBrick::OnCreated();
    _frontShield->SetActive(!BelongsToLocalPlayer());
    _rearShield->SetActive(BelongsToLocalPlayer());
}

void ShieldedBrick::OnHitByBall(Ball* ball) {
    if (!CollideWithShield(Vector2(HitInfo.HitNormal))) return SpecialBrick::OnHitByBall(ball);
    PlaySound(SoundId::gameplay_ball_hit_shielded_block);
}

bool ShieldedBrick::CollideWithShield(Vector2 normal) const {
    if (std::abs(normal.y) <= std::abs(normal.x)) return false;  // a side, or just a corner
    // A normal of (0, -1) is the lower face, which is shielded on a brick of the Top side only.
    return Owner() == (normal.y < 0 ? PlayerType::Top : PlayerType::Bottom);
}

REGISTER(ShieldedBrick);
