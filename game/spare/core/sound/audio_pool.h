#pragma once
#include <deque>
#include <limits>
#include <map>
#include <set>
#include <vector>
#include "core/singleton.h"
#include "spare/core/sound/audio_emitter_managed.h"

namespace TamsoTools::Tools::Audio {

// Lends out emitters for sounds that have no place of their own. The fuller its use, the more important a
// sound must be to get one.
class AudioPool : public Singleton<AudioPool> {
public:
    static constexpr float forever = std::numeric_limits<float>::infinity();

    void Awake() override;

    // The emitter that plays, or none when it was refused.
    AudioEmitterManaged* PlayEvent(AudioEvent* event, Vector3 position, float time = forever,
                                   bool isLocalSound = false);
    AudioEmitterManaged* PlayEvent(AudioEvent* event, Object* target, float time = forever,
                                   bool isLocalSound = false);

    int CalcEmissionPoolPriority(AudioEmissionCategory category, bool isLocalEmission,
                                 Vector3 predictedPosition) const;
    AudioEmitterManaged* DequeueAudioEmitterFromPool(AudioEmissionCategory category, bool isLocalEmission,
                                                     Vector3 predictedPosition);
    void EnqueueAudioEmitterToPool(AudioEmitterManaged* emitter);

    void SetCategoryVolume(AudioCategoryType type, float volume);
    float GetCategoryVolume(AudioCategoryType type) const;  // 0 without such a category
    // Both hold for what plays and for what is played later, until they are switched off again.
    void MuteMusic(bool mute);
    void MuteSfx(bool mute);  // of the interface too
    bool IsMuted(AudioCategoryType type) const { return _muted.contains(type); }

    const std::vector<Ref<AudioEmitterManaged>>& AudioEmitterList() const { return _audioEmitterList; }
    const std::deque<Ref<AudioEmitterManaged>>& AudioEmitterPool() const { return _audioEmitterPool; }

private:
    int _sizeOfPool = 20;
    std::vector<Ref<AudioCategory>> _audioCategories;

    std::vector<Ref<AudioEmitterManaged>> _audioEmitterList;  // all
    std::deque<Ref<AudioEmitterManaged>> _audioEmitterPool;   // the free ones
    std::map<AudioCategoryType, Ref<AudioCategory>> _audioCategoryType2Category;
    std::set<AudioCategoryType> _muted;

    AudioEmitterManaged* Play(AudioEmitterManaged* emitter, AudioEvent* event, float time);
    void Mute(AudioCategoryType type, bool mute);

    BOOST_DESCRIBE_CLASS(AudioPool, (Singleton<AudioPool>), (), (), (_sizeOfPool, _audioCategories))
};

}  // namespace TamsoTools::Tools::Audio
