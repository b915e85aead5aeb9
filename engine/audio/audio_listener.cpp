#include "engine/audio/audio_listener.h"
#include "engine/audio/audio.h"
#include "engine/object.h"
#include "engine/register.h"

void AudioListener::LateUpdate() { Audio::PlaceListener(object->Position()); }

REGISTER(AudioListener);
