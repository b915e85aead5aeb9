/*
 * Turns the settings of a sound into the state of one AudioSource for one play. PrimeAudioSource
 * checks that there are clips and a category, rolls for silence, lets SelectClip choose, then
 * writes volume and pitch with fresh random offsets. The index of the chosen clip is the only
 * state carried from play to play.
 */
#include "spare/core/sound/audio_event.h"
#include "base/log.h"
#include "base/random.h"
#include "base/register.h"
#include "engine/objects/object.h"
#include "spare/core/sound/audio_units.h"

namespace TamsoTools::Tools::Audio {

namespace {
float Spread(float delta) { return SharedRandom::Range(-std::abs(delta), std::abs(delta)); }
}  // namespace

float AudioEvent::GetAudioCategoryVolumeScalar() const {
    return audioCategory ? audioCategory->GetVolumeScalar() : 1;
}

bool AudioEvent::PrimeAudioSource(AudioSource* source) {
    if (!GetHasAudioClips()) {
        LogError(object->name, ": No AudioClips to play!");
        return false;
    }
    if (!audioCategory) {
        LogError(object->name, ": No AudioCategory assigned!");
        return false;
    }
    source->clip = nullptr;
    // Returning before SelectClip leaves the last index as it was, so a silent turn doesn't skip a
    // clip in Sequential mode.
    if (chanceToNotPlay != 0 && SharedRandom::Range(1, 100) <= chanceToNotPlay) return true;

    int index = SelectClip();
    if (index < 0) {
        LogError(object->name, ": Invalid SelectMode ", int(selectMode), " !");
        return false;
    }
    source->clip = audioClips[index];
    _lastPlayedAudioClipIndex = index;

    // The sum is clamped at 0 dB: with volumeDB 0 and a delta of 3, offsets above 0 all give full
    // volume.
    source->volume = VolumeDecibelsToScalar(volumeDB + Spread(volumeDBRandomDelta));
    source->pitch = PitchSemitonesToScalar(pitchST + Spread(pitchSTRandomDelta));
    source->loop = loop;
    source->priority = priority;
    source->dopplerLevel = dopplerLevel;
    source->rolloff = rolloffMode;
    source->minDistance = minDistance;
    source->maxDistance = std::max(maxDistance, minDistance * 1.01f);
    source->spatial = is3DSound;
    return true;
}

int AudioEvent::SelectClip() const {
    int count = int(audioClips.size());
    // Needs at least one clip, which PrimeAudioSource has checked. The initial -1 makes clip 0 the
    // first.
    if (count < 2 || selectMode == SelectMode::Sequential) return (_lastPlayedAudioClipIndex + 1) % count;
    if (selectMode == SelectMode::Random) return SharedRandom::Range(0, count);
    if (selectMode != SelectMode::RandomNoRepeat) return -1;
    // The last clip stands in for the one that has just been played.
    int index = SharedRandom::Range(0, count - 1);
    // With 4 clips and 1 played last, the draw is 0, 1 or 2, and a 1 becomes 3.
    return index == _lastPlayedAudioClipIndex ? count - 1 : index;
}

}  // namespace TamsoTools::Tools::Audio

REGISTER(TamsoTools::Tools::Audio::AudioEvent);
