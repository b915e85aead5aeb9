#pragma once
#include "engine/audio/audio.h"
#include "engine/behaviour.h"
#include "engine/object.h"

// The ears, for sounds that come from a place. One for each scene, usually on its camera.
class AudioListener : public Behaviour {
public:
    void LateUpdate() override { Audio::PlaceListener(object->Position()); }

    BOOST_DESCRIBE_CLASS(AudioListener, (Behaviour), (), (), ())
};
