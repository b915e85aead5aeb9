/*
 * Builds one texture whose four channels each come from a picture of their own. Every output
 * pixel's place becomes a share of the width and height, so the sources may differ in size; each
 * is sampled there, weighted and summed into one byte.
 */
#include "spare/ui/widgets/texture_mixer.h"
#include <algorithm>
#include <cmath>
#include "base/log.h"

namespace TamsoTools::Tools::Rendering {
namespace {
// Limits the upper side alone, so x and y must not be negative. The pixels lie row by row.
Color At(const Texture& texture, int x, int y) {
    x = std::min(x, texture.Width() - 1);
    y = std::min(y, texture.Height() - 1);
    const Pixel& pixel = texture.Pixels()[size_t(y * texture.Width() + x)];
    return {float(pixel.r) / 255, float(pixel.g) / 255, float(pixel.b) / 255, float(pixel.a) / 255};
}

// Between the four pixels around a place, in shares of the picture.
Color Sample(const Texture& texture, float u, float v) {
    // At u = 0.5 a width of 3 gives x = 1.5, halfway between pixels 1 and 2.
    float x = u * float(texture.Width()), y = v * float(texture.Height());
    int left = int(x), top = int(y);
    Color upper = Lerp(At(texture, left, top), At(texture, left + 1, top), x - float(left));
    Color lower = Lerp(At(texture, left, top + 1), At(texture, left + 1, top + 1), x - float(left));
    return Lerp(upper, lower, y - float(top));
}
}  // namespace

float TextureMixer::GetPixelVal(Color color, Color takeColor) {
    Color taken = color * takeColor;
    return taken.r + taken.g + taken.b + taken.a;
}

Texture* TextureMixer::MixTextures() const {
    const Texture* first = textureR.texture ? textureR.texture : textureG.texture;
    if (!first) {
        LogError("There is no texture to mix");
        return nullptr;
    }
    int width = first->Width(), height = first->Height();
    Texture* mixed = Texture::Create(width, height);
    auto pixel = mixed->Write().begin();
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            auto take = [&](const TextureToMix& source) -> uint8_t {
                // A channel without a picture is 0, and that goes for alpha too.
                if (!source.texture) return 0;
                Color seen = Sample(*source.texture, float(x) / float(width), float(y) / float(height));
                // The weighted sum may pass 1, so it is clamped before the cast: 1.5 gives 255,
                // and 0.5 gives 128.
                return uint8_t(
                    std::lround(std::clamp(GetPixelVal(seen, source.takeColor), 0.0f, 1.0f) * 255));
            };
            *pixel++ = {take(textureR), take(textureG), take(textureB), take(textureA)};
        }
    mixed->Upload();
    return mixed;
}
}  // namespace TamsoTools::Tools::Rendering
