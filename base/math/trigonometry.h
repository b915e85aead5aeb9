#pragma once

// Sine and cosine of an angle in degrees with the same bits on every machine: matches are replayed by both
// sides.
double SinDegrees(double degrees);
double CosDegrees(double degrees);
// The angle of (x, y) in degrees, from -180 to 180 and 0 for (0, 0), also with the same bits everywhere.
double AngleOf(double x, double y);
