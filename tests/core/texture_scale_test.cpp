/*
 * Scales small textures whose colours tell where a pixel came from, and compares the outcome with
 * positions worked out by hand. Point and Bilinear are checked for exact values, ThreadedScale
 * over many shapes for size, opacity and bounds.
 */
#include "core/extensions/texture_scale.h"
#include <gmock/gmock.h>
#include "engine/draw/texture.h"
#include "tests/engine/engine_test.h"

using testing::ElementsAre;

namespace {
class Scaling : public EngineTest {
protected:
    // The red channel counts along the rows, the green one down the columns.
    static Texture* Make(int width, int height) {
        // A byte holds x * 10 up to x = 25, so neither side may be longer than 26 pixels.
        Texture* texture = Texture::Create(width, height);
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x)
                texture->Write()[size_t(y * width + x)] = {uint8_t(x * 10), uint8_t(y * 10), 0, 255};
        return texture;
    }
    static std::vector<int> Reds(const Texture* texture) {
        std::vector<int> reds;
        for (Pixel pixel : texture->Pixels()) reds.push_back(pixel.r);
        return reds;
    }
};
}  // namespace

TEST_F(Scaling, TakesSinglePixelsOrBlends) {
    Texture* source = Make(4, 4);
    Texture* point = TextureScale::Point(source, 2, 2);
    // 4 / 2 gives a step of 2, so columns and rows 0 and 2 are taken, with the values 0 and 20.
    EXPECT_THAT(point->Pixels(), ElementsAre(Pixel{0, 0, 0, 255}, Pixel{20, 0, 0, 255}, Pixel{0, 20, 0, 255},
                                             Pixel{20, 20, 0, 255}));
    // Positions 0, 0.75, 1.5 and 2.25 blend to 0, 7.5, 15 and 22.5, and the halves go up.
    EXPECT_THAT(Reds(TextureScale::Bilinear(source, 4, 1)), ElementsAre(0, 8, 15, 23)) << "steps of 3/4";
}

TEST_F(Scaling, WorksForEveryShape) {
    for (auto [width, height] : {std::pair{1, 1}, {1, 7}, {7, 1}, {2, 2}, {25, 25}})
        for (auto [newWidth, newHeight] : {std::pair{1, 1}, {3, 1}, {1, 3}, {25, 17}, {128, 128}})
            for (bool bilinear : {false, true}) {
                Texture* result =
                    TextureScale::ThreadedScale(Make(width, height), newWidth, newHeight, bilinear);
                ASSERT_EQ(result->Pixels().size(), size_t(newWidth * newHeight));
                for (Pixel pixel : result->Pixels()) ASSERT_EQ(pixel.a, 255);
                EXPECT_EQ(result->Pixels()[0], (Pixel{0, 0, 0, 255}));
                // A blend lies between its source rows, so green can't pass that of the last row,
                // (height - 1) * 10.
                EXPECT_LE(result->Pixels().back().g, (height - 1) * 10);
            }
    // A side of zero yields null and one error instead of an empty texture.
    EXPECT_EQ(TextureScale::Point(Make(2, 2), 0, 5), nullptr);
    EXPECT_EQ(TakeErrors().size(), 1u);
}
