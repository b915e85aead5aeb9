#pragma once
#include <string>
#include "base/event.h"
#include "spare/core/sound/audio_emitter.h"

namespace TamsoTools::Tools::Audio {

enum class AudioEmissionCategory { VoiceOver, SFX };

// An emitter that the pool lends out. It goes back when it falls silent: its object is then switched off.
class AudioEmitterManaged : public Behaviour {
public:
    Event<AudioEmitterManaged*> onPlayingStop;  // at the next return; its handlers are then dropped

    static AudioEmitterManaged* CreateNew();
    // None when the pool keeps the rest for more important sounds.
    static AudioEmitterManaged* TryGetFromPool(AudioEmissionCategory category, bool isLocalEmission,
                                               Vector3 predictedPosition);

    void Awake() override;
    void Update() override;
    void OnDisable() override;

    void SetTarget(Object* target, bool playAfterLoseTarget = false);
    void SetPosition(Vector3 position);

    void Play(AudioEvent* event);
    void StopPlaying();
    void StopPlaying(const AudioEvent* event);  // only when it is this one
    void TimedStop(float time);
    bool IsPlaying(const AudioEvent* event = nullptr) const { return _audioEmitter->GetIsPlaying(event); }

    AudioEvent* LastAudioEvent() const;
    AudioEmitter* Emitter() const { return _audioEmitter; }
    bool PlayAfterLoseTarget() const { return _playAfterLoseTarget; }
    void SetPlayAfterLoseTarget(bool play) { _playAfterLoseTarget = play; }
    bool IsEnqueued() const { return _isEnqueued; }
    void SetIsEnqueued(bool isEnqueued);

private:
    static int _poolCounter;

    Ref<AudioEmitter> _audioEmitter;
    Ref<Object> _target;
    bool _hadTarget = false, _playAfterLoseTarget = false;
    bool _isEnqueued = false;

    Routine StopAfter(float time);

    BOOST_DESCRIBE_CLASS(AudioEmitterManaged, (Behaviour), (), (), ())
};

}  // namespace TamsoTools::Tools::Audio
