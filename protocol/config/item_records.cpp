/*
 * Reads chest contents, a text of entries separated by "/", into ranges of amounts.
 */
#include "protocol/config/item_records.h"
#include "base/parse_number.h"
#include "base/string_extensions.h"

namespace {
std::optional<Lootbox::Entry> ParseEntry(const std::string& text) {
    // A ";" marks a named item, whose number is both bounds: "Ball_Marble;10" gives 10 to 10,
    // "3:5" gives 3 to 5.
    const bool namesItem = text.find(';') != text.npos;
    const auto halves = SplitToList(text, namesItem ? ';' : ':');
    if (halves.size() != 2) return {};
    const auto most = ParseNumber<int>(halves[1]);
    const auto least = namesItem ? most : ParseNumber<int>(halves[0]);
    if (!least || !most || *least < 0 || *least > *most) return {};
    return Lootbox::Entry{*least, *most, namesItem ? halves[0] : ""};
}
}  // namespace

std::vector<std::optional<Lootbox::Entry>> Lootbox::ParseEntries(const std::string& text) {
    std::vector<std::optional<Entry>> entries;
    if (text.empty()) return entries;
    // An unreadable entry stays as none, keeping the others' positions.
    for (const std::string& entry : SplitToList(text, '/')) entries.push_back(ParseEntry(entry));
    return entries;
}
