/*
 * Turns numbers into grouped text, and colours into hex digits, scalars or a one-pixel texture.
 * Fractions pass through Grouped, which joins the grouped whole part to the decimals of a second
 * formatting.
 */
#include "spare/core/extensions/text_format.h"
#include <algorithm>
#include <boost/algorithm/string/replace.hpp>
#include <cmath>
#include "base/format.h"
#include "base/log.h"
#include "engine/draw/texture.h"

namespace {
// The whole part grouped, and the decimals as the number's text has them.
template <class T>
std::string Grouped(T number) {
    // Written as a negation so that NaN is caught too; the cast to int64_t below would be
    // undefined for it and for larger numbers.
    if (!(std::fabs(number) < T(9e18))) return ToText(number);  // beyond whole numbers, or none at all
    std::string text = Format("{0:0.###############}", number);
    std::string whole = TextFormat::Number(int64_t(number));
    // The cast turns -0.5 into 0 and loses the sign.
    if (text[0] == '-' && whole == "0") whole = "-0";
    size_t point = text.find(decimalSeparator);
    return point == std::string::npos ? whole : whole + "." + text.substr(point + decimalSeparator.size());
}
}  // namespace

std::string TextFormat::Number(int64_t number) {
    return boost::replace_all_copy(Format("{0:n0}", number), thousandsSeparator, " ");
}
std::string TextFormat::Number(double number) { return Grouped(number); }
std::string TextFormat::Number(float number) { return Grouped(number); }

std::string ToHexColor(Color color) {
    std::string text;
    for (float channel : {color.r, color.g, color.b}) {
        // Cuts off instead of rounding: 0.5 gives 127, written "7F", while ToTex2D makes 128 of
        // it. Channels must lie within 0 to 1, since a digit above 15 makes IntToHex throw.
        int value = int(channel * 255);
        text += IntToHex(value / 16) + IntToHex(value % 16);
    }
    return text;
}

Color FromHexToColor(std::string_view hex) {
    auto channel = [&](size_t at) {
        // Text shorter than six digits makes at() throw; what follows the sixth is ignored.
        return float(HexToInt(hex.at(at)) * 16 + HexToInt(hex.at(at + 1))) / 255;
    };
    return {channel(0), channel(2), channel(4)};
}

int HexToInt(char hex) {
    if (hex >= '0' && hex <= '9') return hex - '0';
    if (hex >= 'A' && hex <= 'F') return hex - 'A' + 10;
    // Small letters end here too and count as 0.
    LogError("Unable to parse hex: ", hex);
    return 0;
}

std::string IntToHex(int value) {
    return std::string(1, std::string_view("0123456789ABCDEF").at(size_t(value)));
}

float ColorRGBAToScalar(int value) { return float(std::clamp(value, 0, 255)) / 255; }
float ColorScalarToRGBA(float value) { return std::clamp(value, 0.0f, 1.0f) * 255; }

Texture* ToTex2D(Color color) {
    Texture* texture = Texture::Create(1, 1);
    auto channel = [](float value) { return uint8_t(std::lround(std::clamp(value, 0.0f, 1.0f) * 255)); };
    texture->Write()[0] = {channel(color.r), channel(color.g), channel(color.b), channel(color.a)};
    texture->Upload();
    return texture;
}
