/*
 * Sine and cosine of angles in degrees, computed in radians.
 */
#include "engine/math/trigonometry.h"
#include <cmath>

double SinDegrees(double degrees) { return std::sin(degrees * 0.017453292519943295); }
double CosDegrees(double degrees) { return std::cos(degrees * 0.017453292519943295); }
