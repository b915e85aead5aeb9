#pragma once

class Texture;

// Makes resized copies of readable textures, on all of the device's processors at once. None, and an error,
// for a picture or a size that can't be used.
namespace TextureScale {
Texture* Point(const Texture* source, int newWidth, int newHeight);  // takes single pixels, blends none
Texture* ThreadedScale(const Texture* source, int newWidth, int newHeight, bool bilinear);
// Spare from here on: no caller in the game yet.
Texture* Bilinear(const Texture* source, int newWidth, int newHeight);
}  // namespace TextureScale
