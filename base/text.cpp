/*
 * Gives truth values and floating-point numbers text forms that no locale changes.
 */
#include "base/text.h"
#include <charconv>
#include <cmath>

namespace {
// Rounding to digits hides float noise: 0.1f, widened to 0.10000000149, still prints as 0.1 at 7
// digits.
std::string Shortest(double value, int digits) {
    if (std::isnan(value)) return "NaN";
    if (std::isinf(value)) return value > 0 ? "Infinity" : "-Infinity";
    char buffer[64];
    auto end = std::to_chars(buffer, buffer + sizeof buffer, value, std::chars_format::general, digits).ptr;
    return {buffer, end};
}
}  // namespace

std::string ToText(bool value) { return value ? "True" : "False"; }
std::string ToText(float value) { return Shortest(value, 7); }
std::string ToText(double value) { return Shortest(value, 15); }
