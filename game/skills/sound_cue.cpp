#include "skills/sound_cue.h"
#include "base/register.h"
#include "core/sound_manager.h"

void PlaySound(SoundId id) {
    if (auto* sounds = SoundManager::Instance()) sounds->PlaySound(id);
}

REGISTER(SoundCue);
