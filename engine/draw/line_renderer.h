#pragma once
#include <vector>
#include "engine/draw/drawable.h"

// A line through points, in local space.
class LineRenderer : public Drawable {
public:
    std::vector<Vector2> points;
    float width = 0.1f;          // world units
    Color startColor, endColor;  // multiplied with the drawable's own colour

    void Draw(Batch& batch) override;

    BOOST_DESCRIBE_CLASS(LineRenderer, (Drawable), (points, width, startColor, endColor), (), ())
};
