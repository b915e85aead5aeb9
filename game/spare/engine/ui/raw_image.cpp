/*
 * Draws its texture as a single quad, tinted with one colour, and reports a change when the
 * texture or the source differs from the last check.
 */
#include "spare/engine/ui/raw_image.h"
#include <utility>
#include "base/register.h"
#include "engine/draw/batch.h"
#include "engine/ui/rect_transform.h"

void RawImage::SetNativeSize() {
    if (!texture || !GetRectTransform()) return;
    // With half of a 512 wide texture as source, the width becomes 256.
    GetRectTransform()->SetSize(
        {float(texture->Width()) * source.width, float(texture->Height()) * source.height});
}

bool RawImage::HasChanged(const View&) {
    // Kept apart from the return, as a short-circuited exchange would leave an old value behind
    // and report the change again.
    bool isOther = std::exchange(_drawnTexture, texture) != texture;
    return std::exchange(_drawnSource, source) != source || isOther;
}

void RawImage::Populate(Quads& quads, Color color, const View&) {
    if (!texture || !GetRectTransform()) return;
    Rect rect = GetRectTransform()->GetRect();
    Pixel packed = PackColor(color, material);
    Quads::Vertex* v = quads.Add(texture);
    for (int i = 0; i < 4; ++i) {
        // Gives the corners (0,0), (1,0), (0,1), (1,1). The source's y is turned over because it
        // counts from the top.
        float x = float(i % 2), y = float(i / 2);
        v[i] = {{rect.x + rect.width * x, rect.y + rect.height * y},
                {source.x + source.width * x, source.y + source.height * (1 - y)},
                packed};
    }
}

REGISTER(RawImage);
