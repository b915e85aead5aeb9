#pragma once
#include <map>
#include <vector>
#include "base/event.h"
#include "engine/audio/audio_source.h"

// Plays the sounds of controls, which need no source of their own: a pool at the scene's audio listener has
// them. The game's own sounds, by their ids, are the SoundManager's.

namespace Foundation::Databinding {
enum class AudioLayer { Sfx, Music, UISfx };
BOOST_DESCRIBE_ENUM(AudioLayer, Sfx, Music, UISfx)

// How loud each layer is. Kept as long as the program runs.
class AudioManager {
public:
    static float GetVolume(AudioLayer layer);  // 1 unless it was set
    static void SetVolume(AudioLayer layer, float volume);
    static inline Event<AudioLayer, float> onVolumeChanged;

private:
    static inline std::map<AudioLayer, float> _volumes;
};
}  // namespace Foundation::Databinding
using Foundation::Databinding::AudioLayer;

// Comes to the audio listener with the first sound.
class Audio2DListener : public Behaviour {
public:
    static Audio2DListener* GetInstance();
    static AudioSource* GetNext();  // one that doesn't play

    // The source that plays it; none, with an error, when the scenes have no audio listener.
    static AudioSource* Play(const AudioClip* clip, float volume, float pitch, AudioLayer layer);
    static AudioSource* PlayUI(const AudioClip* clip, float volume, float pitch = 1) {
        return Play(clip, volume, pitch, AudioLayer::UISfx);
    }

    const std::vector<Ref<AudioSource>>& Children() const { return _children; }  // the pool

    void OnEnable() override { _instance = this; }
    void OnDisable() override;

private:
    static inline Ref<Audio2DListener> _instance;
    std::vector<Ref<AudioSource>> _children;

    BOOST_DESCRIBE_CLASS(Audio2DListener, (Behaviour), (), (), ())
};

// Plays a clip whenever its object is switched on, or when it is told.
class Audio2DSource : public Behaviour {
public:
    const AudioClip* Clip = nullptr;
    int Delay = 0;  // seconds
    AudioLayer Layer = AudioLayer::UISfx;
    bool Loop = false;  // until it is stopped or switched off
    float Pitch = 1;
    bool PlayOnEnable = true;
    float Volume = 1;

    void Play() { Play(float(Delay)); }
    void Play(float delay);  // in place of the one that plays or waits
    void Stop();
    bool IsPlaying() const { return _isPlaying; }  // also while it waits
    AudioSource* Source() const { return _source; }

    void OnEnable() override;
    void OnDisable() override { Stop(); }

private:
    bool _isPlaying = false;
    Ref<AudioSource> _source;

    Routine PlayAfter(float delay);

    BOOST_DESCRIBE_CLASS(Audio2DSource, (Behaviour),
                         (Clip, Delay, Layer, Loop, Pitch, PlayOnEnable, Volume, Stop), (), ())
};

// Keeps the audio source beside it as loud as its layer.
class AudioRegulator : public Behaviour {
public:
    AudioLayer Layer = AudioLayer::Sfx;

    void Awake() override;

private:
    float _localVolume = 1;  // the source's own

    void OnVolumeChanged(AudioLayer layer, float volume);

    BOOST_DESCRIBE_CLASS(AudioRegulator, (Behaviour), (Layer), (), ())
};
