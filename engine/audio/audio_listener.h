#pragma once
#include "engine/behaviour.h"
#include "engine/describe.h"

// The ears, for sounds that come from a place. One for each scene, usually on its camera.
class AudioListener : public Behaviour {
public:
    void LateUpdate() override;

    BOOST_DESCRIBE_CLASS(AudioListener, (Behaviour), (), (), ())
};
