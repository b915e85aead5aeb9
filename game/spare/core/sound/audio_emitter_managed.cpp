/*
 * Wraps an AudioEmitter for lending, with the activity of its object marking the loan. Dequeuing
 * switches the object on; when the sound ends or its target is lost, Update switches it off, and
 * OnDisable then clears the target, stops the emitter, hands it back to AudioPool and tells the
 * listeners.
 */
#include "spare/core/sound/audio_emitter_managed.h"
#include "base/log.h"
#include "base/register.h"
#include "spare/core/sound/audio_pool.h"

namespace TamsoTools::Tools::Audio {

int AudioEmitterManaged::_poolCounter = 0;

AudioEmitterManaged* AudioEmitterManaged::CreateNew() {
    return Object::Create(Concat("AudioEmitterManaged", _poolCounter++))->Add<AudioEmitterManaged>();
}

AudioEmitterManaged* AudioEmitterManaged::TryGetFromPool(AudioEmissionCategory category, bool isLocalEmission,
                                                         Vector3 predictedPosition) {
    return AudioPool::Instance()->DequeueAudioEmitterFromPool(category, isLocalEmission, predictedPosition);
}

void AudioEmitterManaged::Awake() {
    _audioEmitter = object->Add<AudioEmitter>();
    if (AudioPool::Instance()) object->SetParent(AudioPool::Instance()->object);
}

void AudioEmitterManaged::Update() {
    bool hasTarget = _target && _target->IsActive();
    // _hadTarget separates an emitter whose target has gone from one that was merely placed with
    // SetPosition, which may play on.
    bool mayGoOn = hasTarget || !_hadTarget || _playAfterLoseTarget;
    // This also returns an emitter that was lent but has nothing playing, as when the event's
    // chance fell on silence.
    if (!mayGoOn || !IsPlaying()) return StopPlaying();
    if (hasTarget) object->SetPosition(_target->Position());
}

void AudioEmitterManaged::OnDisable() {
    SetTarget(nullptr);
    if (_audioEmitter) _audioEmitter->Stop();
    if (AudioPool::Instance()) AudioPool::Instance()->EnqueueAudioEmitterToPool(this);
    onPlayingStop(this);
    onPlayingStop.Clear();
}

void AudioEmitterManaged::SetTarget(Object* target, bool playAfterLoseTarget) {
    _target = target;
    _hadTarget = target;
    _playAfterLoseTarget = playAfterLoseTarget;
}

void AudioEmitterManaged::SetPosition(Vector3 position) {
    object->SetPosition(position);
    _hadTarget = false;
}

void AudioEmitterManaged::Play(AudioEvent* event) {
    if (_isEnqueued) LogWarning("First you should dequeue emitter from pool ", object->name);
    if (event->debugLogUse) LogInfo("Use AudioEvent: ", event->object->name);
    object->SetActive(true);
    // Set both ways, since the emitter may still carry the mute of an earlier loan.
    if (event->audioCategory && AudioPool::Instance())
        _audioEmitter->Mute(AudioPool::Instance()->IsMuted(event->audioCategory->categoryType));
    _audioEmitter->Play(event);
}

void AudioEmitterManaged::StopPlaying() { object->SetActive(false); }

void AudioEmitterManaged::StopPlaying(const AudioEvent* event) {
    if (IsPlaying(event)) StopPlaying();
}

// Infinite times are held back by AudioPool::Play, not here.
void AudioEmitterManaged::TimedStop(float time) { StartRoutine(StopAfter(time)); }

Routine AudioEmitterManaged::StopAfter(float time) {
    co_await Seconds{time};
    StopPlaying();
}

AudioEvent* AudioEmitterManaged::LastAudioEvent() const {
    return _audioEmitter ? _audioEmitter->LastPlayedAudioEvent() : nullptr;
}

void AudioEmitterManaged::SetIsEnqueued(bool isEnqueued) {
    _isEnqueued = isEnqueued;
    // Enqueuing leaves the activity alone: OnDisable comes here with the object already off, and a
    // new emitter goes off at its first silent Update.
    if (!isEnqueued) object->SetActive(true);
}

}  // namespace TamsoTools::Tools::Audio

REGISTER(TamsoTools::Tools::Audio::AudioEmitterManaged);
