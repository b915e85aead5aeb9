#pragma once

// What tools/pack_art writes for each drawing, and the atlas reads: its levels, each half as wide and high as
// the one before and a Zstandard frame of its own. Pixels are RGBA, multiplied with their alpha, from the
// upper left.
namespace PictureFile {
constexpr float usualScale = 1.5f;  // pixels per canvas unit at level 0, unless a drawing names its own
constexpr int levels = 4;

// Pixels of level 0 that make one of the last level. A margin so wide repeats the outermost pixels, so that
// filtering never reaches a neighbour in the atlas.
constexpr int margin = 1 << (levels - 1);

// The stored width or height of a picture of so many pixels: with margins, and whole at every level.
constexpr int Stored(int pixels) { return (pixels + margin - 1) / margin * margin + 2 * margin; }
}  // namespace PictureFile
