/*
 * Turns the text of a search into a list of tests and holds a room's columns against them. Each
 * Take function moves the view past what it has read, so the next one goes on from there. A piece
 * that can't be read, or text left at the end, gives no filter at all, never a partial one.
 */
#include "server/rooms/room_filter.h"
#include <algorithm>
#include <charconv>

namespace rooms {
namespace {
constexpr size_t mostTests = 16;

bool Take(std::string_view& text, std::string_view start) {
    if (!text.starts_with(start)) return false;
    text.remove_prefix(start.size());
    return true;
}

std::optional<Value> TakeValue(std::string_view& text) {
    if (Take(text, "\"")) {
        // There is no escape: the next quote ends the value.
        size_t end = text.find('"');
        if (end == text.npos) return {};
        std::string words(text.substr(0, end));
        text.remove_prefix(end + 1);
        return words;
    }
    int32_t number = 0;
    // A minus sign is read, a plus sign or a blank is not. 2147483648 is out of range and fails.
    auto [end, problem] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (problem != std::errc()) return {};
    text.remove_prefix(size_t(end - text.data()));
    return number;
}
}  // namespace

std::optional<Filter> Filter::Parse(std::string_view text) {
    Filter filter;
    do {
        std::optional<Test> test = TakeTest(text);
        // At least one test is needed, and a seventeenth makes the whole text fail.
        if (!test || filter._tests.size() == mostTests) return {};
        filter._tests.push_back(std::move(*test));
    } while (Take(text, " AND "));
    if (!text.empty()) return {};
    // Numbers first: they are tested without a look into other memory.
    std::ranges::stable_partition(
        filter._tests, [](const Test& test) { return std::holds_alternative<int32_t>(test.value); });
    return filter;
}

std::optional<Filter::Test> Filter::TakeTest(std::string_view& text) {
    // Only one digit is taken, so C12 fails at its 2. The range keeps the index within Columns.
    if (!Take(text, "C") || text.empty() || text[0] < '0' || text[0] > '5') return {};
    Test test{size_t(text[0] - '0')};
    text.remove_prefix(1);
    if (Take(text, " = "))
        test.relation = Relation::Equal;
    else if (Take(text, " >= "))
        test.relation = Relation::AtLeast;
    else if (Take(text, " <= "))
        test.relation = Relation::AtMost;
    else
        return {};
    std::optional<Value> value = TakeValue(text);
    if (!value) return {};
    test.value = std::move(*value);
    return test;
}

bool Filter::Accepts(const Columns& columns) const {
    return std::ranges::all_of(_tests, [&](const Test& test) {
        const Value& value = columns[test.column];
        if (value.index() != test.value.index()) return false;
        const int32_t* number = std::get_if<int32_t>(&value);
        auto order = number ? *number <=> std::get<int32_t>(test.value)
                            : std::get<std::string>(value) <=> std::get<std::string>(test.value);
        // Equal values pass all three relations. For C3 >= -1, a 5 is greater and passes as
        // AtLeast, while -2 would need AtMost. Strings compare character by character, so "10"
        // comes before "9".
        return order == 0 || test.relation == (order > 0 ? Relation::AtLeast : Relation::AtMost);
    });
}

}  // namespace rooms
