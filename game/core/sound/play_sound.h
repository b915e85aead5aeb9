#pragma once
#include "core/sound/sound_id.h"

// Through the SoundManager; silent in a scene that has none.
void PlaySound(SoundId id);
