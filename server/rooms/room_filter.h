#pragma once
#include <array>
#include <optional>
#include <vector>
#include "protocol/rooms/room_values.h"

namespace rooms {

// What a search can test of a room: its properties "C0" to "C5".
using Columns = std::array<Value, 6>;

// What a searcher asks of a room: C0 = "A" AND C3 >= -1. Nothing but that form is read.
class Filter {
public:
    static std::optional<Filter> Parse(std::string_view text);
    bool Accepts(const Columns& columns) const;  // a missing value, or one of another type, fails its test

private:
    enum class Relation { Equal, AtLeast, AtMost };
    struct Test {
        size_t column;
        Relation relation;
        Value value;
    };
    std::vector<Test> _tests;

    static std::optional<Test> TakeTest(std::string_view& text);
};

}  // namespace rooms
