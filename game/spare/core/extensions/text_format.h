#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include "base/math/vector.h"

class Texture;

namespace TextFormat {
std::string Number(int64_t number);  // 1 234 567
inline std::string Number(int number) { return Number(int64_t(number)); }
std::string Number(double number);  // 1 234.5
std::string Number(float number);
}  // namespace TextFormat

// Colours as RRGGBB: capital letters, and no alpha.
std::string ToHexColor(Color color);
Color FromHexToColor(std::string_view hexColor);
int HexToInt(char hex);
std::string IntToHex(int value);  // one digit, 0 to 15
float ColorRGBAToScalar(int value);
float ColorScalarToRGBA(float value);

Texture* ToTex2D(Color color);  // a single pixel
