#pragma once
#include "base/describe.h"
#include "base/event.h"
#include "engine/objects/behaviour.h"

class ParticleSystem;

// The player's avatar on the mission map, which floats up and down beside the present level.
class FloatingAvatar : public Behaviour {
public:
    Event<> FloatingLoopEnded;

    BOOST_DESCRIBE_CLASS(FloatingAvatar, (Behaviour), (), (), ())
};

class IParticleToBeSynchronized {
public:
    virtual ~IParticleToBeSynchronized() = default;
    virtual ParticleSystem* GetParticleSystem() = 0;
};

// Lets a level's glow play once for each of the avatar's floating loops.
class GlowAvatarSynchronizer : public Behaviour {
public:
    void Synchronize(IParticleToBeSynchronized* emitter);
    void StopSynchronizing();

private:
    Ref<FloatingAvatar> _avatarMover;
    Ref<IParticleToBeSynchronized> _currentParticleEmiter;

    void OnFloatingLoopEnded();

    BOOST_DESCRIBE_CLASS(GlowAvatarSynchronizer, (Behaviour), (), (), (_avatarMover))
};
