/*
 * Holds a category's volume as a scalar that glides to new values. Setup happens on first use, and
 * UpdateLerpers moves the glide on.
 */
#include "spare/core/sound/audio_category.h"
#include "base/register.h"
#include "spare/core/sound/audio_units.h"

namespace TamsoTools::Tools::Audio {

void AudioCategory::SetUp() {
    // Without this check each call would throw the volume back to _volumeDB.
    if (_isSetUp) return;
    _volume.Lerp(VolumeDecibelsToScalar(_volumeDB), 0);
    _isSetUp = true;
}

void AudioCategory::ShutDown() { _isSetUp = false; }

float AudioCategory::GetVolumeScalar() {
    SetUp();
    return _volume.GetValue();
}

void AudioCategory::SetVolumeScalar(float volume, float transitionTime) {
    // Comes first, or a later setup would overwrite the volume asked for here.
    SetUp();
    _volume.Lerp(std::clamp(volume, 0.0f, 1.0f), transitionTime);
}

void AudioCategory::UpdateLerpers(float delta) {
    SetUp();
    _volume.Update(delta);
}

}  // namespace TamsoTools::Tools::Audio

REGISTER(TamsoTools::Tools::Audio::AudioCategory);
