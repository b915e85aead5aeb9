/*
 * Plays clips through a shared pool of audio sources and scales their volume by layer.
 * Audio2DSource and the static Play both take an idle source from GetNext, which adds one to the
 * pool when all are busy. They read the layer's volume once, as the clip starts. Only an
 * AudioRegulator follows later changes, through onVolumeChanged.
 */
#include "spare/ui/binding/audio_2d.h"
#include "base/register.h"
#include "engine/audio/audio_listener.h"
#include "engine/scenes/scene.h"

using Foundation::Databinding::AudioManager;

float AudioManager::GetVolume(AudioLayer layer) {
    auto at = _volumes.find(layer);
    return at == _volumes.end() ? 1 : at->second;
}

void AudioManager::SetVolume(AudioLayer layer, float volume) {
    _volumes[layer] = volume;
    onVolumeChanged(layer, volume);
}

// ---- The pool

Audio2DListener* Audio2DListener::GetInstance() {
    if (_instance) return _instance;
    auto* ears = Scenes::FindFirst<AudioListener>();
    if (ears)
        _instance = ears->object->Add<Audio2DListener>();
    else
        LogError("No AudioListener found !");
    return _instance;
}

void Audio2DListener::OnDisable() {
    // Only the current instance clears the pointer, so one that is switched off after another took
    // over leaves the newer one in place.
    if (_instance == this) _instance = nullptr;
}

// The source isn't reserved: until the caller starts it, another call can return the same one.
AudioSource* Audio2DListener::GetNext() {
    Audio2DListener* listener = GetInstance();
    if (!listener) return nullptr;
    auto& pool = listener->_children;
    // Destroyed sources go first, because the loop below calls IsPlaying on each one without
    // testing it.
    std::erase_if(pool, [](const Ref<AudioSource>& source) { return !source; });
    for (AudioSource* source : pool)
        if (!source->IsPlaying()) return source;
    return pool.emplace_back(Object::Create("_Audio2d", listener->object)->Add<AudioSource>());
}

AudioSource* Audio2DListener::Play(const AudioClip* clip, float volume, float pitch, AudioLayer layer) {
    AudioSource* source = GetNext();
    if (!source) return nullptr;
    source->clip = clip;
    source->pitch = pitch;
    source->loop = false;
    source->volume = AudioManager::GetVolume(layer) * volume;
    source->Play();
    return source;
}

// ---- One clip

void Audio2DSource::OnEnable() {
    if (PlayOnEnable) Play();
}

void Audio2DSource::Play(float delay) {
    Stop();
    StartRoutine(PlayAfter(delay));
}

void Audio2DSource::Stop() {
    // A stopped routine doesn't reach its last lines, so the state is reset here by hand.
    StopRoutines();
    if (_source) _source->Stop();
    _source = nullptr;
    _isPlaying = false;
}

Routine Audio2DSource::PlayAfter(float delay) {
    _isPlaying = true;
    if (delay > 0) co_await Seconds{delay};
    _source = Audio2DListener::GetNext();
    if (_source) {
        _source->clip = Clip;
        _source->loop = Loop;
        _source->pitch = Pitch;
        _source->volume = Volume * AudioManager::GetVolume(Layer);
        _source->Play();
        co_await Until{[this] { return !_source || !_source->IsPlaying(); }};
    }
    // The source is idle again and GetNext may give it to someone else. If it were kept here, a
    // later Stop would silence that other sound.
    _source = nullptr;
    _isPlaying = false;
}

// ---- The volume of others

void AudioRegulator::Awake() {
    // Must be read before the first OnVolumeChanged overwrites it. Each change starts from this
    // value: 0.8 becomes 0.4 at a layer volume of 0.5, and 0.8 again at 1.
    _localVolume = Get<AudioSource>()->volume;
    OnVolumeChanged(Layer, AudioManager::GetVolume(Layer));
    AudioManager::onVolumeChanged.Add(this, &AudioRegulator::OnVolumeChanged);
}

void AudioRegulator::OnVolumeChanged(AudioLayer layer, float volume) {
    if (layer == Layer) Get<AudioSource>()->volume = _localVolume * volume;
}

REGISTER(Audio2DListener);
REGISTER(Audio2DSource);
REGISTER(AudioRegulator);
