/*
 * Resizes a picture by computing each target pixel from the source, either from one pixel or from
 * a blend of four. ThreadedScale checks the input, creates the result and divides its rows into
 * bands, one for each thread including the calling one. The threads share the source, which they
 * just read, and the target, where no two bands overlap, so no lock is needed. The upload has to
 * wait until all of them are done.
 */
#include "core/extensions/texture_scale.h"
#include <algorithm>
#include <cmath>
#include <thread>
#include <vector>
#include "base/log.h"
#include "engine/draw/texture.h"

namespace {
// Each thread gets a copy of this, but the spans own nothing: all copies look at the same pixels,
// which must outlive the threads.
struct Scaling {
    std::span<const Pixel> from;
    std::span<Pixel> to;
    int width, height;  // of the source
    int newWidth, newHeight;

    // Writes the rows from `start` to before `end`; other threads write the others meanwhile.
    void PointScale(int start, int end) const {
        // From 4 pixels to 2 the ratio is 2, so targets 0 and 1 take sources 0 and 2.
        float ratioX = float(width) / float(newWidth), ratioY = float(height) / float(newHeight);
        for (int y = start; y < end; ++y)
            for (int x = 0; x < newWidth; ++x)
                To(x, y) = From(int(float(x) * ratioX), int(float(y) * ratioY));
    }

    void BilinearScale(int start, int end) const {
        // One less than the source size, so that a next pixel remains to blend with: from 3 to 4
        // the ratio is 0.5, and the last target, at 1.5, takes half each of columns 1 and 2.
        float ratioX = float(width - 1) / float(newWidth), ratioY = float(height - 1) / float(newHeight);
        for (int y = start; y < end; ++y) {
            float sourceY = float(y) * ratioY;
            int row = int(sourceY);
            for (int x = 0; x < newWidth; ++x) {
                float sourceX = float(x) * ratioX;
                int column = int(sourceX);
                float shareX = sourceX - float(column);
                // Blends along the upper and the lower row first, then between the two results.
                To(x, y) =
                    Mix(Mix(From(column, row), From(column + 1, row), shareX),
                        Mix(From(column, row + 1), From(column + 1, row + 1), shareX), sourceY - float(row));
            }
        }
    }

private:
    // Widened before multiplying, so large pictures don't overflow an int.
    Pixel& To(int x, int y) const { return to[size_t(y) * size_t(newWidth) + size_t(x)]; }
    // Pictures may be a single pixel wide or high: the last one is its own neighbour.
    Pixel From(int x, int y) const {
        return from[size_t(std::min(y, height - 1)) * size_t(width) + size_t(std::min(x, width - 1))];
    }
    static Pixel Mix(Pixel a, Pixel b, float share) {
        auto mix = [share](uint8_t a, uint8_t b) {
            // The difference is an int and may be negative: 200 to 100 at 0.25 gives 175. Rounding
            // keeps the blend from drifting darker, as cutting off would.
            return uint8_t(std::lround(float(a) + float(b - a) * share));
        };
        return {mix(a.r, b.r), mix(a.g, b.g), mix(a.b, b.b), mix(a.a, b.a)};
    }
};
}  // namespace

Texture* TextureScale::ThreadedScale(const Texture* source, int newWidth, int newHeight, bool bilinear) {
    // Sizes below 1 must stop here: the ratios divide by them, and the clamp below needs an upper
    // bound of at least 1.
    if (source->Pixels().empty() || newWidth < 1 || newHeight < 1) {
        LogError("Can't scale a texture of ", source->Width(), " x ", source->Height(), " to ", newWidth,
                 " x ", newHeight);
        return nullptr;
    }
    Texture* result = Texture::Create(newWidth, newHeight);
    Scaling scaling{source->Pixels(), result->Write(), source->Width(),
                    source->Height(), newWidth,        newHeight};
    auto work = bilinear ? &Scaling::BilinearScale : &Scaling::PointScale;
    // The processor count may be reported as 0, which becomes 1. No more parts than rows, so each
    // has at least one.
    int parts = std::clamp(int(std::thread::hardware_concurrency()), 1, newHeight);
    int slice = newHeight / parts;
    {
        std::vector<std::jthread> threads;  // joined at the end of this block
        // The calling thread takes the last band with the remainder: 10 rows in 4 parts make bands
        // of 2, 2, 2 and 4.
        for (int i = 0; i < parts - 1; ++i) threads.emplace_back(work, scaling, slice * i, slice * (i + 1));
        (scaling.*work)(slice * (parts - 1), newHeight);
    }
    // Must stay after the block, whose end waits for the threads; earlier, rows could still be
    // unwritten.
    result->Upload();
    return result;
}

Texture* TextureScale::Bilinear(const Texture* source, int newWidth, int newHeight) {
    return ThreadedScale(source, newWidth, newHeight, true);
}
Texture* TextureScale::Point(const Texture* source, int newWidth, int newHeight) {
    return ThreadedScale(source, newWidth, newHeight, false);
}
