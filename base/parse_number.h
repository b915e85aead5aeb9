#pragma once
#include <charconv>
#include <cmath>
#include <optional>
#include <string_view>

// The whole text as a number, or none. The same in every language.
template <class Number>
std::optional<Number> ParseNumber(std::string_view text) {
    Number number;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size()) return {};
    if constexpr (std::is_floating_point_v<Number>)
        if (!std::isfinite(number)) return {};
    return number;
}
