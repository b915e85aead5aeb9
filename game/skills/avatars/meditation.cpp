/*
 * Heals the user at once, then shows an effect that waits at the origin, glides to the avatar and
 * spawns the healing prop there.
 */
#include "skills/avatars/meditation.h"
#include "base/register.h"
#include "engine/motion/tween.h"
#include "match/player_controller.h"
#include "skills/sound_cue.h"

namespace {
constexpr float breathTime = 1.8f, flightTime = 0.6f, restTime = 2.7f;  // seconds
}

void SkillMeditation::OnUse() {
    CurrentPlayer()->Heal(Value1());
    Show(EffectMeditation::DataModel{});
    PlaySound(SoundId::gameplay_skill_ostrevi);
}

Routine EffectMeditation::Animation() {
    _effectContainer->SetPosition({});
    co_await Seconds{breathTime};
    co_await MoveTo(_effectContainer, GetAvatarPosition(), flightTime).WithEase(Ease::OutQuad);
    Spawn(_healing, GetAvatarPosition());
    // Keeps the effect going for a while after the healing prop appears.
    co_await Seconds{restTime};
}

REGISTER(EffectMeditation);
