/*
 * Checks rounding, angles, rays, polygons and the layers of objects. The maths works on plain
 * values, while the layer helpers change a small tree of objects and keep the former layers in an
 * OldLayers that the caller owns and passes along.
 */
#include <gmock/gmock.h>
#include "spare/core/extensions/transform_extensions.h"
#include "spare/core/extensions/vector_extensions.h"
#include "spare/core/sound/utilities.h"
#include "tests/engine/engine_test.h"

using testing::ElementsAre;

namespace {
using Vectors = EngineTest;
}

TEST_F(Vectors, RoundAndMeasure) {
    EXPECT_FLOAT_EQ(MathSupport::FloatFloor(2.26f, 1), 2.3f) << "to the nearest";
    // 2.25 is exact in binary, so 22.5 is a true half and goes to 22.
    EXPECT_FLOAT_EQ(MathSupport::FloatFloor(2.25f, 1), 2.2f) << "a half to the even digit";
    EXPECT_FLOAT_EQ(MathSupport::FloatCeil(2.341f, 2), 2.35f);
    // A negative precision returns the value as it came and reports an error.
    EXPECT_EQ(MathSupport::FloatFloor(1.5f, -1), 1.5f);
    EXPECT_THAT(TakeErrors(), ElementsAre("Precision in FloatFloor can't be less than 0!"));

    // Clockwise turns are positive, so going from x to y, against the clock, gives -90.
    EXPECT_FLOAT_EQ(MathSupport::AngleBeetweenVectors({1, 0}, {0, 1}), -90);
    EXPECT_FLOAT_EQ(MathSupport::AngleBeetweenVectors({0, 1}, {1, 0}), 90);
    EXPECT_FLOAT_EQ(MathSupport::AngleBeetweenVectors({1, 0}, {-1, 0}), 180);
    EXPECT_FLOAT_EQ(AngleFromZero({0, -2}), -pi / 2);
    Vector3 right = Right({0, 5, 1}), left = Left({0, 5, 1});
    EXPECT_NEAR(right.x, 1, 1e-6);
    EXPECT_NEAR(left.x, -1, 1e-6);
    EXPECT_EQ(right.y, 5);
    // The ray falls from 4 to the ground at 1, three units, and moves as far along x.
    EXPECT_EQ(MathSupport::CalcHitPointWithGround({{0, 4, 0}, {1, -1, 0}}, 1), Vector3(3, 1, 0));
}

TEST_F(Vectors, TellWhatLiesInsideAPolygon) {
    Vector2 square[] = {{0, 0}, {2, 0}, {2, 2}, {0, 2}};
    EXPECT_TRUE(MathSupport::IsInPoly(square, {1, 1}));
    EXPECT_FALSE(MathSupport::IsInPoly(square, {3, 1}));
    EXPECT_FALSE(MathSupport::IsInPoly(square, {1, -1}));
    // Two corners enclose nothing, so even a point on their line is outside.
    EXPECT_FALSE(MathSupport::IsInPoly(std::span(square, 2), {1, 0}));
    // The width of 2 is shared by both sides, so the edge lies at x = 1.
    std::vector<Vector2> line = MathSupport::ThickLine({0, 0}, {0, 10}, 2);
    EXPECT_TRUE(MathSupport::IsInPoly(line, {0.9f, 5}));
    EXPECT_FALSE(MathSupport::IsInPoly(line, {1.1f, 5}));
}

TEST_F(Vectors, MoveObjectsBetweenLayers) {
    Object* root = Object::Create("Root");
    Object* child = Object::Create("Child", root);
    root->layer = 3;
    child->layer = 4;
    OldLayers old;
    // The second call must not overwrite what the first one stored: child goes 4, 7, 8, and one
    // step back is 7.
    SetNewLayer(root, 7, old);
    SetNewLayer(root, 8, old);
    EXPECT_EQ(child->layer, 8);
    SetLayer(child, old);
    EXPECT_EQ(child->layer, 7) << "the layer before the last change";
    EXPECT_EQ(root->layer, 8);

    Object* stranger = Object::Create("Stranger");
    SetLayer(stranger, old);
    // An object that old doesn't know lands on layer 0, with an error.
    EXPECT_EQ(stranger->layer, 0);
    EXPECT_THAT(TakeErrors(), ElementsAre("SetLayerRec layer for Stranger not found"));

    using TamsoTools::Tools::Audio::Utilities::AssignHierarchyLayer;
    AssignHierarchyLayer(root, "");
    EXPECT_EQ(child->layer, 7);
    AssignHierarchyLayer(root, "Default");
    EXPECT_EQ(child->layer, 0);
}
