#include "engine/audio/audio_listener.h"
#include "engine/audio/audio.h"
#include "engine/objects/object.h"
#include "base/register.h"

void AudioListener::LateUpdate() { Audio::PlaceListener(object->Position()); }

REGISTER(AudioListener);
