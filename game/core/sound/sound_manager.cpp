/*
 * Plays one-shot sounds on the main source and a single loop on the other. Awake turns the list of
 * sounds into a dictionary by id, from which PickClip draws a clip at random. The switches are
 * read from Prefs at each play, while the loop follows its own through mute.
 */
#include "core/sound/sound_manager.h"
#include "base/random.h"
#include "base/register.h"
#include "core/store/prefs_keys.h"
#include "engine/app/prefs.h"
#include "engine/audio/audio.h"

namespace {
constexpr int maxSounds = 4;  // of one id at the same time
}

void SoundManager::Awake() {
    Singleton::Awake();
    if (Instance() != this) return;
    // With two entries for one id the first stays, as emplace doesn't replace.
    for (const SoundWithId& sound : _sounds) _soundsDictionary.emplace(sound.Id, sound);
    OnSoundEnabledChanged.Add(this, &SoundManager::OnSoundEnabled);
    // The loop source may begin by itself with the clip of its scene.
    _musicAudioEnabled = Music();
    if (_loopAudioSource) _loopAudioSource->mute = !_musicAudioEnabled;
    FollowSwitches();
}

void SoundManager::PlaySound(SoundId id) {
    if (!_soundEnabled || !Sound()) return;
    int& count = _soundCount[id];
    // A fifth play is dropped, not queued, until WaitForSoundToEnd has counted one down.
    if (count == maxSounds) return;
    const AudioClip* clip = PickClip(id);
    if (!clip) return;
    _mainAudioSource->PlayOneShot(clip, _soundsDictionary[id].Volume);
    ++count;
    StartRoutine(WaitForSoundToEnd(id, clip->length));
}

Routine SoundManager::WaitForSoundToEnd(SoundId id, float length) {
    co_await Seconds{length};
    --_soundCount[id];
}

const AudioClip* SoundManager::PickClip(SoundId id) const {
    auto sound = _soundsDictionary.find(id);
    if (sound == _soundsDictionary.end() || sound->second.AudioClips.empty()) return nullptr;
    const auto& clips = sound->second.AudioClips;
    return clips[SharedRandom::Range(0, int(clips.size()))];
}

void SoundManager::PlayLoop(SoundId id) {
    if (!_soundEnabled || !Music()) return;
    const AudioClip* clip = PickClip(id);
    if (!clip) return;
    _loopAudioSource->clip = clip;
    _loopAudioSource->volume = _soundsDictionary[id].Volume;
    _loopAudioSource->Play();
}

void SoundManager::StopLoop() {
    // Without the clip, a later SetMusic has no old loop to bring back.
    _loopAudioSource->Stop();
    _loopAudioSource->clip = nullptr;
}

bool SoundManager::Sound() const { return Prefs::GetInt(PrefsKeys::Sound, 1) == 1; }
void SoundManager::SetSound(bool on) {
    Prefs::SetInt(PrefsKeys::Sound, on);
    FollowSwitches();
}

bool SoundManager::Music() const { return Prefs::GetInt(PrefsKeys::Music, 1) == 1; }
void SoundManager::SetMusic(bool on) {
    Prefs::SetInt(PrefsKeys::Music, on);
    FollowSwitches();
    // Only a real change goes on, since switching on starts the loop from its beginning.
    if (on != _musicAudioEnabled) SetMusic();
}

// Both switches must be off, for one alone still leaves something to be heard.
void SoundManager::FollowSwitches() { Audio::SetUnheard(!Sound() && !Music()); }

void SoundManager::SetMusic() {
    _musicAudioEnabled = Music();
    _loopAudioSource->mute = !_musicAudioEnabled;
    if (_musicAudioEnabled) _loopAudioSource->Play();
}

void SoundManager::SetSoundEnabled(bool enabled) {
    // An unchanged value raises no event, because each one runs SetMusic and may restart the loop.
    if (_soundEnabled == enabled) return;
    _soundEnabled = enabled;
    OnSoundEnabledChanged(enabled);
}

REGISTER(SoundManager);
