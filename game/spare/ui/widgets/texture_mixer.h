#pragma once
#include "base/math/vector.h"
#include "engine/draw/texture.h"

// Packs channels of up to four pictures into one, for shaders.
namespace TamsoTools::Tools::Rendering {
struct TextureMixer {
    struct TextureToMix {
        const Texture* texture = nullptr;  // must be readable
        Color takeColor{0, 0, 0, 0};       // how much of each of its channels
    };
    TextureToMix textureR, textureG, textureB, textureA;  // what becomes red, green, blue and alpha

    // As large as the first or else the second picture; none, with an error, without both.
    Texture* MixTextures() const;
    static float GetPixelVal(Color color, Color takeColor);
};
}  // namespace TamsoTools::Tools::Rendering
