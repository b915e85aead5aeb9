#pragma once
#include <string_view>
#include <vector>
#include "spare/core/sound/audio_event.h"
#include "spare/core/sound/timer.h"

namespace TamsoTools::Tools::Audio {

// Plays audio events, with fades, from the place of its object.
class AudioEmitter : public Behaviour {
public:
    enum class PlayMode {
        Interrupt,   // ends what plays
        Stack,       // waits for its end
        Breadcrumb,  // sounds beside it and stays where it began
    };
    enum class FadeState { None, In, Out };

    float startPlayPoint = 0;                                        // seconds into the clip
    AudioCategoryType audioCategoryType = AudioCategoryType::Music;  // of the last Play(event)

    void Awake() override;
    void Start() override;
    void Update() override;
    void OnDestroy() override;

    AudioEvent* M_AudioEvent() const { return _audioEvent; }  // to be played by Play()
    void SetM_AudioEvent(AudioEvent* event);
    AudioEvent* LastPlayedAudioEvent() const { return _lastPlayedAudioEvent; }
    Object* TransToFollow() const { return _transToFollow; }
    void SetTransToFollow(Object* target);

    void SetVolumeScalar(float volume);  // heard from the next update
    void SetVolumeDB(float decibels);
    void SetPitchScalar(float pitch);  // heard from the next play
    void SetPitchST(float semitones);

    // True when a clip has begun. An emitter that was never active has no source, and begins none.
    bool Play() { return Play(_playMode); }
    bool Play(AudioEvent* event);
    bool Play(AudioEvent* event, PlayMode mode);

    bool Stop() { return Stop(false); }
    bool Stop(bool onlyLoops, bool allowNativeFadeOut = true);
    bool FadeIn(float time);
    bool FadeOut(float time);
    void TimedStop(AudioEvent* expectedAudioEvent, float time);
    bool GetIsPlaying(const AudioEvent* event = nullptr) const;
    void Mute(bool mute);
    void UpdateNow(float delta);

private:
    // A volume factor that goes from 0 to 1 or back.
    struct Fade {
        Timer timer{0, true};
        FadeState state = FadeState::None;

        void Set(FadeState next, float time);  // goes on from its present level
        float Factor() const;
        bool IsOver() const { return state == FadeState::Out && timer.Remaining() == 0; }
    };
    struct AudioSourceTracker {
        Ref<AudioSource> source;
        Ref<AudioEvent> event;
        float nativeVolume = 1, nativePitch = 1;  // as the event made them
        Fade fade;
    };

    bool _playAtStart = false;
    Ref<AudioEvent> _audioEvent;
    PlayMode _playMode = PlayMode::Interrupt;
    float _initialVolumeDB = 0, _initialPitchST = 0;

    Ref<AudioEvent> _lastPlayedAudioEvent;
    Ref<Object> _transToFollow;
    bool _isFollowingTrans = false;
    float _volumeScalar = 1, _pitchScalar = 1;
    std::vector<AudioSourceTracker> _trackers;  // its own source, then the breadcrumbs
    Fade _fade;
    bool _isMuted = false;
    bool _isWaiting = false;  // the next event, for the end of this one

    bool Play(PlayMode mode);
    bool PlayOwn();
    bool PlayBreadcrumb();
    bool StartPrimed(AudioSourceTracker& tracker);
    float Volume(const AudioSourceTracker& tracker) const;
    void LogPrimeError() const;
    void DropSilentBreadcrumbs();
    Routine StopAfter(Ref<AudioEvent> expectedAudioEvent, float time);

    BOOST_DESCRIBE_NESTED_ENUM(PlayMode, Interrupt, Stack, Breadcrumb)
    BOOST_DESCRIBE_CLASS(AudioEmitter, (Behaviour),
                         (startPlayPoint, audioCategoryType, (bool())Play, (bool())Stop, FadeIn, FadeOut,
                          Mute, SetVolumeScalar, SetVolumeDB, SetPitchScalar, SetPitchST),
                         (), (_playAtStart, _audioEvent, _playMode, _initialVolumeDB, _initialPitchST))
};

}  // namespace TamsoTools::Tools::Audio
