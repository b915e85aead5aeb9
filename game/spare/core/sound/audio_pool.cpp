/*
 * Keeps a fixed set of emitters and a queue of the free ones. PlayEvent dequeues an emitter, gives
 * it a place or a target, starts the event and, for a finite time, schedules its end; the emitter
 * queues itself again when it is switched off. Category volumes and mutes are also set here, and
 * the mutes are remembered for later plays.
 */
#include "spare/core/sound/audio_pool.h"
#include <cmath>
#include "base/log.h"
#include "base/register.h"

namespace TamsoTools::Tools::Audio {

namespace {
// One above the highest value of CalcEmissionPoolPriority, so that (priority + 1) /
// maxPoolPriority is the share of the pool open to a sound.
constexpr int maxPoolPriority = 4;
}

void AudioPool::Awake() {
    Singleton::Awake();
    // A second pool makes no emitters of its own.
    if (Instance() != this) return;
    for (int i = 0; i < _sizeOfPool; ++i) {
        AudioEmitterManaged* emitter = AudioEmitterManaged::CreateNew();
        _audioEmitterList.push_back(emitter);
        EnqueueAudioEmitterToPool(emitter);
    }
    // If two categories share a type, the later one is used.
    for (AudioCategory* category : _audioCategories)
        _audioCategoryType2Category[category->categoryType] = category;
}

AudioEmitterManaged* AudioPool::PlayEvent(AudioEvent* event, Vector3 position, float time,
                                          bool isLocalSound) {
    auto* emitter = AudioEmitterManaged::TryGetFromPool(AudioEmissionCategory::SFX, isLocalSound, position);
    if (emitter) emitter->SetPosition(position);
    return Play(emitter, event, time);
}

AudioEmitterManaged* AudioPool::PlayEvent(AudioEvent* event, Object* target, float time, bool isLocalSound) {
    auto* emitter =
        AudioEmitterManaged::TryGetFromPool(AudioEmissionCategory::SFX, isLocalSound, target->Position());
    if (emitter) emitter->SetTarget(target);
    return Play(emitter, event, time);
}

AudioEmitterManaged* AudioPool::Play(AudioEmitterManaged* emitter, AudioEvent* event, float time) {
    if (!emitter) return nullptr;
    emitter->Play(event);
    if (!std::isinf(time)) emitter->TimedStop(time);
    return emitter;
}

// Gives 0 for a voice-over, 1 for an effect, 2 for a local voice-over and 3 for a local effect.
int AudioPool::CalcEmissionPoolPriority(AudioEmissionCategory category, bool isLocalEmission, Vector3) const {
    return (isLocalEmission ? 2 : 0) + (category == AudioEmissionCategory::SFX ? 1 : 0);
}

AudioEmitterManaged* AudioPool::DequeueAudioEmitterFromPool(AudioEmissionCategory category,
                                                            bool isLocalEmission, Vector3 predictedPosition) {
    int priority = CalcEmissionPoolPriority(category, isLocalEmission, predictedPosition);
    int inUse = _sizeOfPool - int(_audioEmitterPool.size());
    // With 20 emitters, priority 1 is refused once 11 are in use, as 44 > 40. Priority 3 is
    // refused only when none is free.
    if (inUse * maxPoolPriority > (priority + 1) * _sizeOfPool || _audioEmitterPool.empty()) return nullptr;
    AudioEmitterManaged* emitter = _audioEmitterPool.front();
    _audioEmitterPool.pop_front();
    emitter->SetIsEnqueued(false);
    return emitter;
}

void AudioPool::EnqueueAudioEmitterToPool(AudioEmitterManaged* emitter) {
    // A new emitter is queued by Awake and comes here again when it first switches itself off;
    // without this check it would be queued twice.
    if (emitter->IsEnqueued()) return;
    _audioEmitterPool.push_back(emitter);
    emitter->SetIsEnqueued(true);
    if (int(_audioEmitterPool.size()) > _sizeOfPool) LogError("Too many objects in pool");
}

void AudioPool::SetCategoryVolume(AudioCategoryType type, float volume) {
    auto category = _audioCategoryType2Category.find(type);
    if (category != _audioCategoryType2Category.end()) category->second->SetVolumeScalar(volume);
}

float AudioPool::GetCategoryVolume(AudioCategoryType type) const {
    auto category = _audioCategoryType2Category.find(type);
    return category == _audioCategoryType2Category.end() ? 0 : category->second->GetVolumeScalar();
}

void AudioPool::MuteMusic(bool mute) { Mute(AudioCategoryType::Music, mute); }
void AudioPool::MuteSfx(bool mute) {
    Mute(AudioCategoryType::FX, mute);
    Mute(AudioCategoryType::GUI, mute);
}

void AudioPool::Mute(AudioCategoryType type, bool mute) {
    if (mute)
        _muted.insert(type);
    else
        _muted.erase(type);
    // Free emitters are reached too, by the type they last played; AudioEmitterManaged::Play sets
    // their mute afresh from _muted.
    for (AudioEmitterManaged* emitter : _audioEmitterList)
        if (emitter->Emitter()->audioCategoryType == type) emitter->Emitter()->Mute(mute);
}

}  // namespace TamsoTools::Tools::Audio

REGISTER(TamsoTools::Tools::Audio::AudioPool);
