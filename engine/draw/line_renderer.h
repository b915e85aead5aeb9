#pragma once
#include <vector>
#include "engine/draw/drawable.h"

// A line through points, in local space. Its corners are round.
class LineRenderer : public Drawable {
public:
    std::vector<Vector2> points;
    float width = 0.1f;          // world units; a line never gets too thin to be seen
    Color startColor, endColor;  // multiplied with the drawable's own colour
    bool roundEnds = false;      // reach beyond the points by half the width

    void Draw(Batch& batch) override;

    BOOST_DESCRIBE_CLASS(LineRenderer, (Drawable), (points, width, startColor, endColor, roundEnds), (), ())
};
