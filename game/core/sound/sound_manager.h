#pragma once
#include <map>
#include <vector>
#include "base/event.h"
#include "core/singleton.h"
#include "core/sound/play_sound.h"
#include "core/sound/sound_id.h"
#include "engine/audio/audio_source.h"

struct SoundWithId {
    SoundId Id = SoundId::menu_click;
    float Volume = 1;
    std::vector<const AudioClip*> AudioClips;  // each play takes one of them
};
BOOST_DESCRIBE_STRUCT(SoundWithId, (), (Id, Volume, AudioClips))

// Plays the game's sounds by their ids, and one loop, as far as the player's two switches allow:
//
//     PlaySound(SoundId::menu_click);
class SoundManager : public Singleton<SoundManager> {
public:
    static inline Event<bool> OnSoundEnabledChanged;

    void Awake() override;

    void PlaySound(SoundId id);
    void PlayLoop(SoundId id);  // in place of the loop that plays
    void StopLoop();

    // The player's switches are preferences, on unless they were switched off.
    bool Sound() const;
    void SetSound(bool on);  // from the next sound on
    bool Music() const;
    void SetMusic(bool on);
    void SetMusic();                     // lets the loop follow its switch; switched on, it begins anew
    void SetSoundEnabled(bool enabled);  // stands above both switches

    AudioSource* LoopAudioSource() const { return _loopAudioSource; }
    const std::vector<SoundWithId>& Sounds() const { return _sounds; }

    Routine WaitForSoundToEnd(SoundId id, float length);
    // Spare from here on: no caller in the game yet.
    AudioSource* MainAudioSource() const { return _mainAudioSource; }
    void SetMainAudioSource(AudioSource* source) { _mainAudioSource = source; }
    void SetLoopAudioSource(AudioSource* source) { _loopAudioSource = source; }
    void SetSounds(std::vector<SoundWithId> sounds) { _sounds = std::move(sounds); }  // before it wakes
    bool SoundEnabled() const { return _soundEnabled; }

private:
    Ref<AudioSource> _mainAudioSource, _loopAudioSource;
    std::vector<SoundWithId> _sounds;

    std::map<SoundId, int> _soundCount;  // plays that still run
    std::map<SoundId, SoundWithId> _soundsDictionary;
    bool _soundEnabled = true;
    bool _musicAudioEnabled = true;  // the switch as the loop knows it

    const AudioClip* PickClip(SoundId id) const;
    void OnSoundEnabled(bool) { SetMusic(); }
    void FollowSwitches();

    BOOST_DESCRIBE_CLASS(SoundManager, (Singleton<SoundManager>), (), (),
                         (_mainAudioSource, _loopAudioSource, _sounds))
};
