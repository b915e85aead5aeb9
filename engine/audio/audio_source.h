#pragma once
#include <vector>
#include "base/describe.h"
#include "engine/audio/audio.h"
#include "engine/audio/audio_clip.h"
#include "engine/objects/behaviour.h"

enum class AudioRolloff { Logarithmic, Linear };
BOOST_DESCRIBE_ENUM(AudioRolloff, Logarithmic, Linear)

// Plays sounds: a clip of its own, and one-shots that sound over it and over each other. All end when its
// object is switched off. Members may be changed while it plays.
class AudioSource : public Behaviour {
public:
    static constexpr int stepOrder = -1;  // the others see in their step what has ended by now

    const AudioClip* clip = nullptr;
    bool playOnEnable = false;
    bool loop = false;  // the clip; one-shots never do
    bool mute = false;
    float volume = 1;
    float pitch = 1;
    int priority = 128;  // 0 is the most important, for devices that can't play everything

    bool spatial = false;  // heard from the object's place, else the same everywhere
    AudioRolloff rolloff = AudioRolloff::Logarithmic;
    float minDistance = 1;    // full volume up to here
    float maxDistance = 500;  // no quieter from here on; silent with a linear roll-off
    float dopplerLevel = 1;

    void Play();  // from the beginning
    void PlayOneShot(const AudioClip* clip, float volume = 1);
    void Stop();
    bool IsPlaying() const { return !_voices.empty(); }
    float PlayPosition() const;  // seconds into the clip
    void SetPlayPosition(float seconds);

    void OnEnable() override;
    void Update() override;
    void LateUpdate() override;
    void OnDisable() override { Stop(); }

private:
    struct Voice {
        const AudioClip* clip;
        float volume;
        bool oneShot;
        double start = 0;     // seconds; the device begins here, though a fixed step asked a frame ago
        double position = 0;  // seconds; follows the frames, so that all goes alike without a device
        bool heard = false;   // the device has begun
        Audio::Output output = {};
    };
    std::vector<Voice> _voices;
    Vector3 _lastPosition;

    void StopWhere(bool oneShots);
    Voice* OwnVoice();

    BOOST_DESCRIBE_CLASS(AudioSource, (Behaviour),
                         (clip, playOnEnable, loop, mute, volume, pitch, priority, spatial, rolloff,
                          minDistance, maxDistance, dopplerLevel),
                         (), ())
};
