#pragma once
#include "engine/draw/drawable.h"
#include "engine/draw/material.h"
#include "engine/draw/sprite.h"

// A picture in the world.
class SpriteRenderer : public Drawable {
public:
    const Sprite* sprite = nullptr;
    bool flipX = false, flipY = false;
    Vector2 size;  // drawn size in world units, nine-sliced; 0 takes the sprite's own
    Ref<Material> material;

    void Draw(Batch& batch) override;

    BOOST_DESCRIBE_CLASS(SpriteRenderer, (Drawable), (sprite, flipX, flipY, size, material), (), ())
};
