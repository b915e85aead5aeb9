#pragma once
#include <array>
#include "base/math/vector.h"

// The ways of what flies in effects. Their chance is for the eye only.

Vector3 Scatter(Vector3 place);  // by up to half a unit each way

// Of length 1, across the way, and as much upward as it can be.
Vector3 Sideways(Vector3 start, Vector3 end);

// A smooth way through all four points (Catmull-Rom), a third of the shares for each span.
Vector3 ThroughPoints(const std::array<Vector3, 4>& points, float share);
