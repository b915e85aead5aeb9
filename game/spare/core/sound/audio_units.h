#pragma once

namespace TamsoTools::Tools::Audio {

// Between the units that an ear thinks in and the factors that a source takes, within AudioConstants.
float VolumeDecibelsToScalar(float decibels);
float VolumeScalarToDecibels(float scalar);
float PitchSemitonesToScalar(float semitones);
float PitchScalarToSemitones(float scalar);

}  // namespace TamsoTools::Tools::Audio
