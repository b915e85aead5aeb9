/*
 * Registers SoundCue, whose behaviour is defined entirely in its header.
 */
#include "skills/sound_cue.h"
#include "base/register.h"

REGISTER(SoundCue);
