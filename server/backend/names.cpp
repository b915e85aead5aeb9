#include "server/backend/names.h"
#include <algorithm>
#include <boost/locale/encoding_utf.hpp>

namespace {
constexpr size_t shortestName = 3, longestName = 16;  // characters

bool IsBlank(char32_t c) {
    return c == ' ' || (c >= '\t' && c <= '\r') || c == 0xa0 || (c >= 0x2000 && c <= 0x200b) || c == 0x3000;
}

// With those that break the line, or turn the direction of the text around the name.
bool IsControl(char32_t c) {
    return c < 0x20 || (c >= 0x7f && c < 0xa0) || (c >= 0x2028 && c <= 0x202e) ||
           (c >= 0x2066 && c <= 0x2069);
}
}  // namespace

std::optional<std::string> CheckedName(std::string_view text) {
    using boost::locale::conv::utf_to_utf;
    std::u32string name = utf_to_utf<char32_t>(text.data(), text.data() + text.size());
    if (utf_to_utf<char>(name) != text) return {};  // what is no UTF-8 was skipped
    while (!name.empty() && IsBlank(name.back())) name.pop_back();
    name.erase(name.begin(), std::ranges::find_if_not(name, IsBlank));
    if (name.size() < shortestName || name.size() > longestName || std::ranges::any_of(name, IsControl))
        return {};
    return utf_to_utf<char>(name);
}
