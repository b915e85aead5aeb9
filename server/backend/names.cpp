#include "server/backend/names.h"
#include <algorithm>
#include <boost/locale/encoding_utf.hpp>

namespace {
constexpr size_t shortestName = 3, longestName = 16;  // characters

// Spaces, and characters that only join, fill or modify others.
constexpr std::pair<char32_t, char32_t> blanks[] = {
    {'\t', '\r'},       {' ', ' '},         {0xa0, 0xa0},      {0xad, 0xad},     {0x34f, 0x34f},
    {0x61c, 0x61c},     {0x115f, 0x1160},   {0x1680, 0x1680},  {0x17b4, 0x17b5}, {0x180b, 0x180f},
    {0x2000, 0x200f},   {0x2028, 0x202f},   {0x205f, 0x206f},  {0x2800, 0x2800}, {0x3000, 0x3000},
    {0x3164, 0x3164},   {0xfe00, 0xfe0f},   {0xfeff, 0xfeff},  {0xffa0, 0xffa0}, {0xfff0, 0xfffb},
    {0x1bca0, 0x1bca3}, {0x1d173, 0x1d17a}, {0xe0000, 0xe0fff}};

bool IsBlank(char32_t c) {
    return std::ranges::any_of(blanks, [c](auto range) { return range.first <= c && c <= range.second; });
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
