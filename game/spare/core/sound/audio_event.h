#pragma once
#include <vector>
#include "engine/audio/audio_source.h"
#include "spare/core/sound/audio_category.h"
#include "spare/core/sound/audio_constants.h"

namespace TamsoTools::Tools::Audio {

// Describes one sound: its clips, and how each play differs from the one before.
class AudioEvent : public Behaviour {
public:
    enum class SelectMode { Sequential, Random, RandomNoRepeat };

    std::vector<const AudioClip*> audioClips;
    SelectMode selectMode = SelectMode::RandomNoRepeat;
    Ref<AudioCategory> audioCategory;  // it can't be played without one
    int chanceToNotPlay = 0;           // percent
    float volumeDB = 0, volumeDBRandomDelta = 0;
    float fadeInTime = 0, fadeOutTime = 0;      // seconds
    float pitchST = 0, pitchSTRandomDelta = 0;  // semitones
    bool loop = false;
    int priority = AudioConstants::defaultPriority;
    float dopplerLevel = AudioConstants::defaultDopplerLevel;
    float minDistance = AudioConstants::defaultMinDistance;
    float maxDistance = AudioConstants::defaultMaxDistance;
    AudioRolloff rolloffMode = AudioRolloff::Linear;
    bool is3DSound = false;
    bool debugLogUse = false;

    bool GetHasAudioClips() const { return !audioClips.empty(); }
    float GetAudioCategoryVolumeScalar() const;

    // Makes the source ready for one play of this sound. True without a clip means: this time stay silent.
    bool PrimeAudioSource(AudioSource* source);

private:
    int _lastPlayedAudioClipIndex = -1;

    int SelectClip() const;

    BOOST_DESCRIBE_NESTED_ENUM(SelectMode, Sequential, Random, RandomNoRepeat)
    BOOST_DESCRIBE_CLASS(AudioEvent, (Behaviour),
                         (audioClips, selectMode, audioCategory, chanceToNotPlay, volumeDB,
                          volumeDBRandomDelta, fadeInTime, fadeOutTime, pitchST, pitchSTRandomDelta, loop,
                          priority, dopplerLevel, minDistance, maxDistance, rolloffMode, is3DSound,
                          debugLogUse),
                         (), ())
};

}  // namespace TamsoTools::Tools::Audio
