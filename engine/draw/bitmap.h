#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>
#include "engine/draw/texture.h"

// The pixels of an image file, from the upper left.
struct Bitmap {
    int width = 0, height = 0;
    std::vector<Pixel> pixels;

    // Takes any bytes. None unless they are a sound JPEG or PNG with no side longer than given.
    static std::optional<Bitmap> Read(std::string_view file, int longestSide);
    std::string ToJpeg() const;  // without the alpha; no bytes when it has no pixels
};
