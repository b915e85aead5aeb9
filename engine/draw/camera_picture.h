#pragma once
#include <cstdint>
#include <vector>
#include "engine/draw/batch.h"
#include "engine/draw/batch_sender.h"
#include "engine/draw/material.h"

class IImageEffect;

// What a camera shows, as values. It is drawn from nothing else, so equal ones give equal pixels, as long as
// no effect changes them: a new member is compared by itself.
struct CameraPicture {
    PixelBox box;  // the part of the screen that it fills
    Color background;
    bool clears = false;
    std::vector<IImageEffect*> effects;
    Batch batch;
    std::vector<uint64_t> textures;  // versions of those that the batch names
    std::vector<Material::Look> materials;

    void Take(const Camera& camera);
    bool operator==(const CameraPicture&) const = default;
};
