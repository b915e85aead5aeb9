/*
 * Plays audio events through a list of trackers: entry 0 holds the emitter's own source, later
 * entries hold sources on separate breadcrumb objects. A play primes a source from the pending
 * event, then StartPrimed notes the volume and pitch the event gave it and starts it. After that
 * UpdateNow does the work: it advances the fades, rewrites the volumes, ends what has faded out
 * and starts an event left waiting by Stack mode. Awake has to come first, since no play begins
 * without the own source.
 */
#include "spare/core/sound/audio_emitter.h"
#include <cmath>
#include "base/log.h"
#include "base/register.h"
#include "engine/app/time.h"
#include "spare/core/sound/audio_pool.h"
#include "spare/core/sound/audio_units.h"

namespace TamsoTools::Tools::Audio {

namespace {
constexpr std::string_view breadcrumbSuffix = "_AudioEmitter";
constexpr float timedStopFade = 0.5f;  // seconds

AudioSource* AddSource(Object* object) {
    auto* source = object->Add<AudioSource>();
    source->dopplerLevel = 0;
    return source;
}
}  // namespace

void AudioEmitter::Fade::Set(FadeState next, float time) {
    // Keeps the length above zero, because both ratios divide by it.
    time = std::max(time, smallDelta);
    float remaining = 0;
    if (next != FadeState::None) {
        remaining = time;
        if (state == next)
            remaining *= timer.GetRemainingRatio();
        else if (state != FadeState::None)
            remaining *= timer.GetElapsedRatio();
        // Must follow the ratios above, which still need the old length.
        timer.SetLength(time);
    }
    timer.SetRemaining(remaining);
    state = next;
}

float AudioEmitter::Fade::Factor() const {
    if (state == FadeState::None) return 1;
    return state == FadeState::In ? timer.GetElapsedRatio() : timer.GetRemainingRatio();
}

void AudioEmitter::Awake() {
    _trackers.emplace_back().source = AddSource(object);
    SetVolumeDB(_initialVolumeDB);
    SetPitchST(_initialPitchST);
    if (!object->Parent() && AudioPool::Instance()) object->SetParent(AudioPool::Instance()->object);
}

void AudioEmitter::Start() {
    if (_playAtStart) Play();
}

void AudioEmitter::OnDestroy() {
    // Breadcrumbs live on objects of their own and would outlast this one. Entry 0 sits on the
    // emitter's object, so it is skipped.
    for (size_t i = 1; i < _trackers.size(); ++i)
        if (_trackers[i].source) _trackers[i].source->object->Destroy();
    _trackers.clear();
}

void AudioEmitter::SetM_AudioEvent(AudioEvent* event) {
    _audioEvent = event;
    // A started play clears _audioEvent, so the event is kept here as well.
    if (event) _lastPlayedAudioEvent = event;
}

void AudioEmitter::SetTransToFollow(Object* target) {
    _transToFollow = target;
    // Kept apart from the reference so that Update can tell a target that has gone from one that
    // was never set.
    _isFollowingTrans = target;
}

void AudioEmitter::SetVolumeScalar(float volume) { _volumeScalar = std::clamp(volume, 0.0f, 1.0f); }
void AudioEmitter::SetVolumeDB(float decibels) { SetVolumeScalar(VolumeDecibelsToScalar(decibels)); }
void AudioEmitter::SetPitchScalar(float pitch) {
    _pitchScalar = std::clamp(pitch, AudioConstants::minPitchScalar, AudioConstants::maxPitchScalar);
}
void AudioEmitter::SetPitchST(float semitones) { SetPitchScalar(PitchSemitonesToScalar(semitones)); }

bool AudioEmitter::Play(AudioEvent* event) {
    // AudioPool::Mute picks emitters by this type.
    if (event && event->audioCategory) audioCategoryType = event->audioCategory->categoryType;
    return Play(event, _playMode);
}

bool AudioEmitter::Play(AudioEvent* event, PlayMode mode) {
    SetM_AudioEvent(event);
    return Play(mode);
}

bool AudioEmitter::Play(PlayMode mode) {
    if (_trackers.empty() || !_audioEvent || !_audioEvent->GetHasAudioClips()) return false;
    switch (mode) {
        case PlayMode::Interrupt: return PlayOwn();
        case PlayMode::Stack: {
            // While the own source is busy the event stays in _audioEvent for UpdateNow to start,
            // and the call returns false. There is one slot, so another event set meanwhile
            // replaces the waiting one.
            _isWaiting = _trackers[0].source->IsPlaying();
            if (_isWaiting) return false;
            bool played = PlayOwn();
            _audioEvent = nullptr;
            return played;
        }
        case PlayMode::Breadcrumb: return PlayBreadcrumb();
    }
    LogError("Invalid SourceMode ", int(mode), " !");
    return false;
}

// With the emitter's own source, whatever that was doing.
bool AudioEmitter::PlayOwn() {
    AudioSourceTracker& own = _trackers[0];
    _isWaiting = false;
    own.source->Stop();
    own.fade.Set(FadeState::None, 0);
    if (_audioEvent->PrimeAudioSource(own.source)) return StartPrimed(own);
    LogPrimeError();
    return false;
}

bool AudioEmitter::PlayBreadcrumb() {
    Object* breadcrumb = Object::Create(object->name + std::string(breadcrumbSuffix));
    AudioSource* source = AddSource(breadcrumb);
    bool primed = _audioEvent->PrimeAudioSource(source);
    if (!primed) LogPrimeError();
    // Priming can succeed and still leave no clip, when the event's chance fell on silence. The
    // object isn't in _trackers yet, so it has to be destroyed here.
    if (!primed || !source->clip) {
        breadcrumb->Destroy();
        return false;
    }
    breadcrumb->SetPosition(object->Position());
    AudioSourceTracker& tracker = _trackers.emplace_back();
    tracker.source = source;
    return StartPrimed(tracker);
}

bool AudioEmitter::StartPrimed(AudioSourceTracker& tracker) {
    AudioSource* source = tracker.source;
    bool plays = source->clip;  // none when the event's chance fell on silence
    if (plays) {
        tracker.event = _audioEvent;
        // Saved before the source's values are overwritten: Volume() multiplies from this base at
        // every update, and reading the source back would compound the factors.
        tracker.nativeVolume = source->volume;
        tracker.nativePitch = source->pitch;
        float fadeIn = _audioEvent->fadeInTime;
        tracker.fade.Set(fadeIn > 0 ? FadeState::In : FadeState::None, fadeIn);
        source->volume = Volume(tracker);
        source->pitch = _pitchScalar * tracker.nativePitch;
        source->mute = _isMuted;
        source->rolloff = AudioRolloff::Linear;
        source->Play();
        if (startPlayPoint > 0) source->SetPlayPosition(startPlayPoint);
    }
    _audioEvent = nullptr;
    return plays;
}

// For example, a fade-in half done (0.5), no emitter fade (1), emitter volume 0.8, native volume
// 0.5 and category 1 give 0.2.
float AudioEmitter::Volume(const AudioSourceTracker& tracker) const {
    float category = tracker.event ? tracker.event->GetAudioCategoryVolumeScalar() : 1;
    return tracker.fade.Factor() * _fade.Factor() * _volumeScalar * tracker.nativeVolume * category;
}

void AudioEmitter::LogPrimeError() const {
    LogError(object->name, ":  Failed to prime AudioSource using AudioEvent ", _audioEvent->object->name);
}

bool AudioEmitter::Stop(bool onlyLoops, bool allowNativeFadeOut) {
    for (AudioSourceTracker& tracker : _trackers) {
        if (!tracker.source || (onlyLoops && !tracker.source->loop)) continue;
        if (allowNativeFadeOut && tracker.event && tracker.event->fadeOutTime > 0) {
            // Only begins the fade; UpdateNow stops the source when it has run down.
            tracker.fade.Set(FadeState::Out, tracker.event->fadeOutTime);
        } else {
            tracker.source->Stop();
            tracker.source->clip = nullptr;
        }
    }
    // Also keeps Update from calling Stop again each frame once a target is lost.
    SetTransToFollow(nullptr);
    return true;
}

bool AudioEmitter::FadeIn(float time) {
    _fade.Set(FadeState::In, time);
    UpdateNow(Time::Delta());
    return true;
}

bool AudioEmitter::FadeOut(float time) {
    _fade.Set(FadeState::Out, time);
    UpdateNow(Time::Delta());
    return true;
}

void AudioEmitter::TimedStop(AudioEvent* expectedAudioEvent, float time) {
    if (!std::isinf(time)) StartRoutine(StopAfter(expectedAudioEvent, time));
}

Routine AudioEmitter::StopAfter(Ref<AudioEvent> expectedAudioEvent, float time) {
    co_await Seconds{time};
    // Does nothing if the expected event has ended or given way to another; a null event matches
    // whatever plays. The fade is the emitter's, so breadcrumbs go down with it.
    if (GetIsPlaying(expectedAudioEvent)) FadeOut(timedStopFade);
}

bool AudioEmitter::GetIsPlaying(const AudioEvent* event) const {
    for (const AudioSourceTracker& tracker : _trackers) {
        if (!tracker.source || (event && tracker.event != event)) continue;
        // Paused audio counts as playing, so a pause doesn't send an AudioEmitterManaged back to
        // its pool.
        if (tracker.source->IsPlaying() || ::Audio::IsPaused()) return true;
    }
    return false;
}

void AudioEmitter::Mute(bool mute) {
    _isMuted = mute;
    for (AudioSourceTracker& tracker : _trackers)
        if (tracker.source) tracker.source->mute = mute;
}

void AudioEmitter::Update() {
    if (_isFollowingTrans) {
        if (_transToFollow && _transToFollow->IsActive())
            object->SetPosition(_transToFollow->Position());
        else
            Stop();
    }
    UpdateNow(Time::Delta());
}

void AudioEmitter::UpdateNow(float delta) {
    DropSilentBreadcrumbs();
    _fade.timer.Update(delta);
    for (AudioSourceTracker& tracker : _trackers) {
        if (!tracker.source) continue;
        tracker.fade.timer.Update(delta);
        tracker.source->volume = Volume(tracker);
        tracker.source->mute = _isMuted;
        if (tracker.fade.IsOver()) {
            tracker.source->Stop();
            tracker.fade.Set(FadeState::None, 0);
        }
    }
    if (_fade.IsOver()) {
        // The events' own fade-outs are refused here: _fade goes back to factor 1 next, and a
        // source still fading by itself would be heard again.
        Stop(false, false);
        _fade.Set(FadeState::None, 0);
    }
    if (_isWaiting && _audioEvent && !_trackers[0].source->IsPlaying()) {
        PlayOwn();
        _audioEvent = nullptr;
    }
}

void AudioEmitter::DropSilentBreadcrumbs() {
    // Runs backwards so that erasing doesn't shift entries still to be visited, and ends at 1
    // because entry 0 must stay for later plays.
    for (size_t i = _trackers.size(); i-- > 1;) {
        AudioSource* source = _trackers[i].source;
        if (source && (source->IsPlaying() || ::Audio::IsPaused())) continue;
        if (source) source->object->Destroy();
        _trackers.erase(_trackers.begin() + long(i));
    }
}

}  // namespace TamsoTools::Tools::Audio

REGISTER(TamsoTools::Tools::Audio::AudioEmitter);
