#pragma once
#include "base/describe.h"
#include "engine/objects/behaviour.h"
#include "spare/core/sound/audio_lerper.h"

namespace TamsoTools::Tools::Audio {

enum class AudioCategoryType { Music, FX, GUI, VoiceOver };
BOOST_DESCRIBE_ENUM(AudioCategoryType, Music, FX, GUI, VoiceOver)

// Sounds whose volume is set together.
class AudioCategory : public Behaviour {
public:
    AudioCategoryType categoryType = AudioCategoryType::Music;

    void SetUp();     // once; every use does it
    void ShutDown();  // the next use begins with the volume of the scene again
    float GetVolumeScalar();
    void SetVolumeScalar(float volume, float transitionTime = 0);
    void UpdateLerpers(float delta);  // transitions go on only by this

private:
    float _volumeDB = 0;
    bool _isSetUp = false;
    AudioLerper _volume;

    BOOST_DESCRIBE_CLASS(AudioCategory, (Behaviour), (categoryType), (), (_volumeDB))
};

}  // namespace TamsoTools::Tools::Audio
