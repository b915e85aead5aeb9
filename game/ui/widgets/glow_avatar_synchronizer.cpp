/*
 * Plays an emitter's particles anew each time the avatar ends a floating loop. Synchronize holds
 * one emitter and listens to the avatar, and StopSynchronizing undoes both.
 */
#include "ui/widgets/glow_avatar_synchronizer.h"
#include "base/register.h"
#include "engine/draw/particles.h"

void GlowAvatarSynchronizer::Synchronize(IParticleToBeSynchronized* emitter) {
    // Lets go of the former emitter first; otherwise its glow would stay and the handler would be
    // added a second time.
    StopSynchronizing();
    _currentParticleEmiter = emitter;
    _avatarMover->FloatingLoopEnded.Add(this, &GlowAvatarSynchronizer::OnFloatingLoopEnded);
}

void GlowAvatarSynchronizer::StopSynchronizing() {
    if (_avatarMover)
        _avatarMover->FloatingLoopEnded.Remove(this, &GlowAvatarSynchronizer::OnFloatingLoopEnded);
    if (_currentParticleEmiter) {
        ParticleSystem* glow = _currentParticleEmiter->GetParticleSystem();
        glow->Stop();
        glow->Clear();
    }
    _currentParticleEmiter = nullptr;
}

void GlowAvatarSynchronizer::OnFloatingLoopEnded() {
    if (_currentParticleEmiter)
        _currentParticleEmiter->GetParticleSystem()->Play();
    else
        LogError("We have unnassigned event");
}

REGISTER(FloatingAvatar);
REGISTER(GlowAvatarSynchronizer);
