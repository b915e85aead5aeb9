/*
 * Limits and defaults that the unit conversions, AudioEmitter and AudioEvent take their ranges and
 * starting values from.
 */
#pragma once

namespace TamsoTools::Tools::Audio {

// Ranges and defaults of the settings of a sound.
struct AudioConstants {
    static constexpr float minVolumeScalar = 0, maxVolumeScalar = 1, defaultVolumeScalar = 1;
    // The lowest decibel value is a factor of 0.0001, not 0.
    static constexpr float minVolumeDB = -80, maxVolumeDB = 0, defaultVolumeDB = 0;
    // These match the semitone limits below: 2^(-48/12) is 0.0625 and 2^(48/12) is 16, so change
    // both pairs together.
    static constexpr float minPitchScalar = 0.0625f, maxPitchScalar = 16, defaultPitchScalar = 1;
    static constexpr float minPitchST = -48, maxPitchST = 48, defaultPitchST = 0;  // semitones
    static constexpr int minPriority = 0, maxPriority = 255, defaultPriority = 128;
    static constexpr float minDopplerLevel = 0, maxDopplerLevel = 2, defaultDopplerLevel = 0;
    static constexpr float minDistance = 0, maxDistance = 1000;
    static constexpr float defaultMinDistance = 1, defaultMaxDistance = 50;
    static constexpr float minFadeTime = 0, maxFadeTime = 30;  // seconds
};

}  // namespace TamsoTools::Tools::Audio
