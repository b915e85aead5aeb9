#pragma once
#include <concepts>
#include <string>
#include <string_view>

// Text forms of values, the same on every machine and in every language: "True", 1.5, 0.3333333.
std::string ToText(bool value);
std::string ToText(float value);   // 7 significant digits
std::string ToText(double value);  // 15 significant digits
template <std::integral T>
std::string ToText(T value) {
    return std::to_string(value);
}
inline std::string ToText(char value) { return std::string(1, value); }
inline std::string_view ToText(std::string_view value) { return value; }
inline std::string_view ToText(const std::string& value) { return value; }
inline std::string_view ToText(const char* value) { return value ? value : ""; }

// Joins the text forms of all parts: Concat("wave ", 3).
template <class... Parts>
std::string Concat(const Parts&... parts) {
    std::string text;
    ((text += ToText(parts)), ...);
    return text;
}
