/*
 * Fills the numbered places of a pattern with values. Format hands the pattern to Fill, which
 * copies plain text and sends each place to ChooseForm for word forms or to Write for the rest.
 * Numbers become a Decimal, a string of digits with the position of the point, so that rounding
 * and grouping work on text and not on binary fractions. An empty optional from a step means a bad
 * pattern: Fill then gives up the whole text, and Format logs the pattern and returns it.
 */
#include "base/format.h"
#include <algorithm>
#include <boost/algorithm/string/replace.hpp>
#include <charconv>
#include <cmath>
#include <optional>
#include "base/log.h"

namespace {
// A number as it is written: its digits, and how many of them stand before the decimal point.
struct Decimal {
    bool negative = false;
    std::string digits;
    int whole = 0;

    explicit Decimal(int64_t number) : negative(number < 0), digits(std::to_string(number)) {
        // Taking the sign off the text also works for the smallest int64_t, which has no positive
        // counterpart.
        if (negative) digits.erase(0, 1);
        whole = int(digits.size());
    }
    // As many digits as the kind of number holds for sure, so that 0.15 is rounded as it reads.
    Decimal(double number, int precision) : negative(std::signbit(number)) {
        char text[32];
        char* end = std::to_chars(text, text + sizeof text, std::fabs(number), std::chars_format::scientific,
                                  precision - 1)
                        .ptr;
        std::string_view written(text, size_t(end - text));
        size_t exponent = written.find('e');
        for (char c : written.substr(0, exponent))
            if (c != '.') digits += c;
        // Scientific form has one digit before the point, so the exponent plus one is the count of
        // whole digits: 1.5e-01 gives 0, and 1.23e-03 gives -2.
        whole = std::atoi(std::string(written.substr(exponent + 1)).c_str()) + 1;
    }

    void Round(int decimals) {
        // A negative count means zeros between the point and the first digit: 0.00123 has whole
        // -2, becomes 00123 with whole 0, and can then be cut like other numbers.
        if (whole < 0) digits.insert(0, size_t(-whole), '0'), whole = 0;
        size_t kept = size_t(whole + decimals);
        if (kept >= digits.size()) return digits.resize(kept, '0');
        bool up = digits[kept] >= '5';
        digits.resize(kept);
        // The carry runs left through nines: 9.995 to two decimals keeps 999, turns it into 000
        // and puts a 1 in front, which makes 10.00 with one more whole digit.
        for (size_t i = kept; up && i-- > 0;) {
            up = digits[i] == '9';
            digits[i] = up ? '0' : char(digits[i] + 1);
        }
        if (up) digits.insert(0, "1"), ++whole;
    }
};

struct Picture {
    int minWhole = 1, minDecimals = 0, maxDecimals = 0;
    bool groups = false;
};

std::string Write(Decimal number, const Picture& picture) {
    number.Round(picture.maxDecimals);
    std::string whole = number.digits.substr(0, size_t(number.whole));
    std::string decimals = number.digits.substr(size_t(number.whole));
    // Leading zeros go first and come back only as far as the picture asks: 0.5 is written 0.5
    // with 0.0 but .5 with #.0.
    whole.erase(0, whole.find_first_not_of('0'));
    if (int(whole.size()) < picture.minWhole) whole.insert(0, size_t(picture.minWhole) - whole.size(), '0');
    while (int(decimals.size()) > picture.minDecimals && decimals.back() == '0') decimals.pop_back();
    // Checked after the rounding, so that -0.001 with two decimals reads 0.00 and has no minus.
    bool isZero = (whole + decimals).find_first_not_of('0') == std::string::npos;
    // From the right, so that an insertion doesn't shift the places still to come: 1234567 gets
    // its separators at 4, then at 1.
    if (picture.groups)
        for (int i = int(whole.size()) - 3; i > 0; i -= 3) whole.insert(size_t(i), thousandsSeparator);
    return (number.negative && !isZero ? "-" : "") + whole +
           (decimals.empty() ? "" : decimalSeparator + decimals);
}

// None for a specification that means nothing.
std::optional<std::string> WriteNumber(const Decimal& number, std::string_view how) {
    // Makes the letter lower case, so N2 and n2 mean the same. The specification must not be empty
    // here, which Write sees to.
    char letter = char(how[0] | 32);
    if (letter == 'n' || letter == 'f') {
        int decimals = 2;
        // A lone letter leaves the decimals at 2, for from_chars doesn't touch the number when
        // there is nothing to read.
        auto [end, error] = std::from_chars(how.data() + 1, how.data() + how.size(), decimals);
        if ((how.size() > 1 && error != std::errc()) || end != how.data() + how.size() || decimals > 99)
            return {};
        return Write(number, {1, decimals, decimals, letter == 'n'});
    }
    // A picture, perhaps with other text around it.
    size_t begin = how.find_first_of("0#");
    if (begin == std::string_view::npos) return {};
    size_t end = how.find_first_not_of("0#,.", begin);
    // For #,##0.0# the whole part is #,##0 and the decimals are 0#: grouped, at least one whole
    // digit, one to two decimals, so 1234.5 reads 1,234.5.
    std::string_view digits = how.substr(begin, end - begin);
    std::string_view whole = digits.substr(0, digits.find('.'));
    std::string_view decimals = digits.substr(std::min(digits.size(), whole.size() + 1));
    if (decimals.find('.') != std::string_view::npos) return {};
    Picture picture{0, 0, int(decimals.size()), whole.find(',') != std::string_view::npos};
    if (size_t first = whole.find('0'); first != std::string_view::npos)
        for (char c : whole.substr(first)) picture.minWhole += c != ',';
    if (size_t last = decimals.rfind('0'); last != std::string_view::npos)
        picture.minDecimals = int(last) + 1;
    std::string text(how.substr(0, begin));
    text += Write(number, picture);
    if (end != std::string_view::npos) text += how.substr(end);
    return text;
}

std::optional<std::string> Write(const FormatValue& value, std::string_view how) {
    return std::visit(
        [&](const auto& v) -> std::optional<std::string> {
            using T = std::decay_t<decltype(v)>;
            if constexpr (std::is_same_v<T, std::string>) {
                return v;
            } else {
                if (how.empty()) {
                    std::string text = ToText(v);
                    if constexpr (std::is_floating_point_v<T>)
                        boost::replace_first(text, ".", decimalSeparator);
                    return text;
                }
                if constexpr (std::is_same_v<T, DateTime>) {
                    return v.Format(how);
                } else if constexpr (std::is_same_v<T, int64_t>) {
                    return WriteNumber(Decimal(v), how);
                } else {
                    // Infinity and NaN have no digits that a Decimal could hold.
                    if (!std::isfinite(v)) return ToText(v);
                    // At 15 digits the float 0.35 would show its binary rest, 0.349999994, and
                    // round to 0.3; at 7 it is 0.3500000 and gives 0.4.
                    return WriteNumber(Decimal(v, std::is_same_v<T, float> ? 7 : 15), how);
                }
            }
        },
        value.value);
}

// Of two forms the first is for 1, and of three the second for 2 to 4, 22 to 24, 32 to 34 and so on.
std::optional<std::string> ChooseForm(const FormatValue& value, std::string_view forms) {
    const auto* number = std::get_if<int64_t>(&value.value);
    const auto count = std::ranges::count(forms, '|') + 1;
    if (!number || count < 2 || count > 3) return {};
    const int64_t units = *number % 10, tens = *number / 10 % 10;
    const bool isFew = units >= 2 && units <= 4 && tens != 1;
    // With three forms, 1 takes the first, 22 the second, and 12 the last, since its tens digit is
    // 1; 0, 5 and 21 take the last too.
    auto form = *number == 1 ? 0 : count == 3 && isFew ? 1 : count - 1;
    for (; form > 0; --form) forms.remove_prefix(forms.find('|') + 1);
    return std::string(forms.substr(0, forms.find('|')));
}

std::optional<std::string> Fill(std::string_view pattern, const std::vector<FormatValue>& values) {
    std::string text;
    for (size_t i = 0; i < pattern.size(); ++i) {
        char c = pattern[i];
        if (c != '{' && c != '}') {
            text += c;
        } else if (i + 1 < pattern.size() && pattern[i + 1] == c) {  // a doubled brace stands for itself
            text += c;
            ++i;
        } else {
            size_t end = pattern.find('}', i);
            if (c == '}' || end == std::string_view::npos) return {};
            std::string_view place = pattern.substr(i + 1, end - i - 1);
            size_t number = 0;
            // In {1:n0} the number ends at the colon, so `rest` points there and `how` becomes n0.
            // An empty place, a number without a value or another character after the number
            // spoils the pattern.
            auto [rest, error] = std::from_chars(place.data(), place.data() + place.size(), number);
            bool hasHow = rest != place.data() + place.size();
            if (error != std::errc() || number >= values.size() || (hasHow && *rest != ':' && *rest != '|'))
                return {};
            std::string_view how =
                hasHow ? place.substr(size_t(rest - place.data()) + 1) : std::string_view();
            std::optional<std::string> written =
                hasHow && *rest == '|' ? ChooseForm(values[number], how) : Write(values[number], how);
            if (!written) return {};
            text += *written;
            i = end;
        }
    }
    return text;
}
}  // namespace

FormatValue::FormatValue(int64_t number) : value(number) {}
FormatValue::FormatValue(float number) : value(number) {}
FormatValue::FormatValue(double number) : value(number) {}
FormatValue::FormatValue(DateTime date) : value(date) {}
FormatValue::FormatValue(std::string text) : value(std::move(text)) {}

std::string Format(std::string_view pattern, const std::vector<FormatValue>& values) {
    if (std::optional<std::string> text = Fill(pattern, values)) return *text;
    LogError("Can't fill \"", pattern, "\" with ", values.size(), " values");
    return std::string(pattern);
}
