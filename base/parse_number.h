#pragma once
#include <charconv>
#include <cmath>
#include <optional>
#include <string_view>

inline std::string_view Trimmed(std::string_view text) {
    constexpr std::string_view whitespace = " \t\n\v\f\r";
    size_t begin = text.find_first_not_of(whitespace);
    if (begin == std::string_view::npos) return {};
    return text.substr(begin, text.find_last_not_of(whitespace) + 1 - begin);
}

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

// As people write it: blanks around the number and a plus in front are allowed.
template <class Number>
std::optional<Number> ParseWrittenNumber(std::string_view text) {
    text = Trimmed(text);
    if (text.size() > 1 && text[0] == '+' && text[1] != '-') text.remove_prefix(1);
    return ParseNumber<Number>(text);
}
