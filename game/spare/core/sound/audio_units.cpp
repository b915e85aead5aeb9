/*
 * Converts volume and pitch between logarithmic units and linear factors, clamping the input
 * first.
 */
#include "spare/core/sound/audio_units.h"
#include <algorithm>
#include <cmath>
#include "spare/core/sound/audio_constants.h"

namespace TamsoTools::Tools::Audio {

using Limits = AudioConstants;

// -20 dB gives 0.1.
float VolumeDecibelsToScalar(float decibels) {
    return std::pow(10.0f, std::clamp(decibels, Limits::minVolumeDB, Limits::maxVolumeDB) / 20);
}
// Zero passes the clamp and gives minus infinity, which VolumeDecibelsToScalar takes as -80 dB.
float VolumeScalarToDecibels(float scalar) {
    return 20 * std::log10(std::clamp(scalar, Limits::minVolumeScalar, Limits::maxVolumeScalar));
}
// 12 semitones, an octave, give 2.
float PitchSemitonesToScalar(float semitones) {
    return std::pow(2.0f, std::clamp(semitones, Limits::minPitchST, Limits::maxPitchST) / 12);
}
float PitchScalarToSemitones(float scalar) {
    return 12 * std::log2(std::clamp(scalar, Limits::minPitchScalar, Limits::maxPitchScalar));
}

}  // namespace TamsoTools::Tools::Audio
