#pragma once
#include "core/sound/play_sound.h"
#include "engine/objects/behaviour.h"

// The sound of a prop: played whenever the prop appears.
class SoundCue : public Behaviour {
public:
    void OnEnable() override { PlaySound(_sound); }

private:
    SoundId _sound = SoundId::generic_explosion;

    BOOST_DESCRIBE_CLASS(SoundCue, (Behaviour), (), (), (_sound))
};
