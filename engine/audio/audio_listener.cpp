/*
 * Passes its object's position on to the device whenever LateUpdate runs.
 */
#include "engine/audio/audio_listener.h"
#include "base/register.h"
#include "engine/audio/audio.h"
#include "engine/objects/object.h"

void AudioListener::LateUpdate() { Audio::PlaceListener(object->Position()); }

REGISTER(AudioListener);
