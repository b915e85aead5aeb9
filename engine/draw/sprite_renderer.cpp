/*
 * Draws a sprite through the batch, in its own size or a given one.
 */
#include "engine/draw/sprite_renderer.h"
#include "base/register.h"
#include "engine/draw/batch.h"
#include "engine/objects/object.h"

void SpriteRenderer::Draw(Batch& batch) {
    if (!sprite) return;
    bool hasSize = size != Vector2{};
    Vector2 drawn = hasSize ? size : sprite->size / 100;
    if (flipX) drawn.x = -drawn.x;
    if (flipY) drawn.y = -drawn.y;
    // Comes after the flips, to mirror about the pivot: pivot 0.5 and width 2 start at -1, flipped
    // at 1.
    Vector2 corner = -(sprite->pivot * drawn);
    batch.AddSprite(*sprite, object->ToWorld(), {corner.x, corner.y, drawn.x, drawn.y}, _color, material,
                    hasSize);
}

REGISTER(SpriteRenderer);
