/*
 * Spares callers the check for a living SoundManager.
 */
#include "core/sound/play_sound.h"
#include "core/sound/sound_manager.h"

void PlaySound(SoundId id) {
    if (auto* sounds = SoundManager::Instance()) sounds->PlaySound(id);
}
