/*
 * Keeps a list of voices whose positions follow the frames' time, whether or not a device sounds
 * them. Play and PlayOneShot only add to the list; Update moves the positions on and removes what
 * has ended; LateUpdate takes a channel for each new voice and hands over the current settings. A
 * channel can be lost to a more important sound, so IsMine is asked before one is touched.
 */
#include "engine/audio/audio_source.h"
#include <AL/al.h>
#include <algorithm>
#include <cmath>
#include "base/register.h"
#include "engine/app/time.h"
#include "engine/audio/audio_stream.h"
#include "engine/objects/object.h"

namespace {
constexpr float lowestPitch = 0.01f;
}

void AudioSource::OnEnable() {
    _lastPosition = object->Position();
    if (playOnEnable) Play();
}

void AudioSource::Play() {
    // The old voice goes first, so there is never more than one that isn't a one-shot, which
    // OwnVoice relies on.
    StopWhere(false);
    if (clip && IsActiveAndEnabled()) _voices.push_back({clip, 1, false});
}

void AudioSource::PlayOneShot(const AudioClip* shot, float shotVolume) {
    if (shot && IsActiveAndEnabled()) _voices.push_back({shot, shotVolume, true});
}

void AudioSource::Stop() {
    StopWhere(true);
    StopWhere(false);
}

void AudioSource::StopWhere(bool oneShots) {
    std::erase_if(_voices, [&](const Voice& voice) {
        if (voice.oneShot != oneShots) return false;
        if (voice.output.IsMine()) alSourceStop(voice.output.Id());
        return true;
    });
}

AudioSource::Voice* AudioSource::OwnVoice() {
    for (Voice& voice : _voices)
        if (!voice.oneShot) return &voice;
    return nullptr;
}

float AudioSource::PlayPosition() const {
    Voice* voice = const_cast<AudioSource*>(this)->OwnVoice();
    return voice ? float(voice->position) : 0;
}

void AudioSource::SetPlayPosition(float seconds) {
    Voice* voice = OwnVoice();
    if (!voice) return;
    voice->start = voice->position = std::clamp(seconds, 0.0f, voice->clip->length);
    if (voice->output.IsMine()) alSourceStop(voice->output.Id());
    // LateUpdate then takes this voice for a new one and begins again at its start.
    voice->heard = false;
}

// Moves on to this frame's time. What ends here still rings out on the device.
void AudioSource::Update() {
    if (Audio::IsPaused()) return;
    std::erase_if(_voices, [&](Voice& voice) {
        constexpr double rounding = 1e-6;
        voice.position += Time::UnscaledDelta() * std::max(pitch, lowestPitch);
        // In a very long frame, a short sound of a fixed step has not been heard yet.
        if (!voice.heard || voice.position < voice.clip->length - rounding) return false;
        // RingOut gives the channel another half second before StopLateSounds cuts it, though the
        // voice is gone at once.
        if (voice.oneShot || !loop) return voice.output.RingOut(), true;
        // The overshoot is kept: in a clip of 2 seconds, position 2.03 goes on at 0.03.
        voice.position = std::fmod(voice.position, voice.clip->length);
        return false;
    });
}

// Lets the device follow. New sounds begin here, when everything about them has been said.
void AudioSource::LateUpdate() {
    Vector3 position = object->Position();
    for (Voice& voice : _voices) {
        const bool isStreamed = !voice.clip->buffer, loops = loop && !voice.oneShot;
        // Music loses its channel when it runs dry in a very long frame, and all do with their device.
        const bool isNew = !std::exchange(voice.heard, true);
        // A short sound that doesn't loop isn't begun again when it loses its channel; it only
        // runs out in silence.
        const bool begins = isNew || ((isStreamed || loops) && !voice.output.IsMine());
        const double from = isNew ? voice.start : voice.position;
        if (begins) voice.output = Audio::TakeOutput(priority);
        if (!voice.output.IsMine()) continue;
        ALuint output = voice.output.Id();
        alSourcef(output, AL_GAIN, mute ? 0 : std::max(0.0f, volume * voice.volume));
        alSourcef(output, AL_PITCH, std::max(pitch, lowestPitch));
        // Looping a streamed source would repeat the queued pieces; Feed goes back to the file's
        // start instead.
        alSourcei(output, AL_LOOPING, loops && !isStreamed);
        // Relative to the listener, the zero position below puts the sound right at the ears,
        // wherever they are.
        alSourcei(output, AL_SOURCE_RELATIVE, !spatial);
        alSourcef(output, AL_ROLLOFF_FACTOR, spatial ? 1 : 0);
        if (spatial) {
            // In a frame that takes no time the speed is zero, as there is nothing to divide by.
            Vector3 speed =
                Time::UnscaledDelta() > 0 ? (position - _lastPosition) / Time::UnscaledDelta() : Vector3{};
            alSourcei(
                output, AL_DISTANCE_MODEL,
                rolloff == AudioRolloff::Linear ? AL_LINEAR_DISTANCE_CLAMPED : AL_INVERSE_DISTANCE_CLAMPED);
            alSourcef(output, AL_REFERENCE_DISTANCE, minDistance);
            alSourcef(output, AL_MAX_DISTANCE, maxDistance);
            alSourcef(output, AL_DOPPLER_FACTOR, std::clamp(dopplerLevel, 0.0f, 1.0f));
            alSource3f(output, AL_POSITION, position.x, position.y, -position.z);
            alSource3f(output, AL_VELOCITY, speed.x, speed.y, -speed.z);
        } else {
            alSource3f(output, AL_POSITION, 0, 0, 0);
            alSource3f(output, AL_VELOCITY, 0, 0, 0);
        }
        if (isStreamed) {
            if (begins) AudioStream::Start(output, *voice.clip, from);
            AudioStream::Feed(output, loops);
        } else if (begins) {
            alSourcei(output, AL_BUFFER, ALint(voice.clip->buffer));
            alSourcef(output, AL_SEC_OFFSET, float(from));
            alSourcePlay(output);
        }
    }
    _lastPosition = position;
}

REGISTER(AudioSource);
