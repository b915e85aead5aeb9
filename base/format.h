#pragma once
#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>
#include <variant>
#include <vector>
#include "base/date_time.h"
#include "base/text.h"

// A value to be put into a pattern: a number, a date, or anything else by its text form.
struct FormatValue {
    std::variant<int64_t, float, double, DateTime, std::string> value;

    FormatValue(int64_t number);
    FormatValue(float number);
    FormatValue(double number);
    FormatValue(DateTime date);
    FormatValue(std::string text);
    template <std::integral T>
    FormatValue(T number) : FormatValue(int64_t(number)) {}
    template <class T>
    requires(!std::integral<T>) FormatValue(const T& other) : FormatValue(std::string(ToText(other))) {}
    FormatValue(bool flag) : FormatValue(ToText(flag)) {}
};

// Between the thousands and before the decimals, as the player's language has them.
inline std::string thousandsSeparator = ",", decimalSeparator = ".";

// Fills the numbered places of a pattern: Format("{0} of {1:n0}", 5, 1200) gives "5 of 1,200". After the
// colon stand n or f with a number of decimals, or a picture such as 0.## or #,0; for a date, its pattern. A
// bad pattern is logged and given back as it is.
// {0|row|rows} is the form of a word that goes with the number. Polish has three: {0|rząd|rzędy|rzędów}.
std::string Format(std::string_view pattern, const std::vector<FormatValue>& values);
template <class... Values>
std::string Format(std::string_view pattern, const Values&... values) {
    return Format(pattern, std::vector<FormatValue>{FormatValue(values)...});
}
