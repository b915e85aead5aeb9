#pragma once
#include "base/describe.h"
#include "engine/objects/behaviour.h"

// The ears, for sounds that come from a place. One for each scene, usually on its camera.
class AudioListener : public Behaviour {
public:
    void LateUpdate() override;

    BOOST_DESCRIBE_CLASS(AudioListener, (Behaviour), (), (), ())
};
