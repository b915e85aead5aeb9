#pragma once
#include <string>
#include <string_view>
#include "base/reflect/describe_type.h"

namespace json_detail {
bool Read(std::string_view text, const Type& type, void* target, std::string* error);
std::string Write(const Type& type, const void* value);
}  // namespace json_detail

// Reads public members by their exact names. Unknown members are ignored, missing ones keep their values, a
// list replaces the list. A text that is no JSON, or doesn't fit, leaves the target as it was and answers
// false; `error` tells why.
template <class T>
bool FromJson(std::string_view text, T& target, std::string* error = nullptr) {
    return json_detail::Read(text, TypeOf<T>(), &target, error);
}

// Public members and readable properties, inherited ones first, in declared order, without blanks.
template <class T>
std::string ToJson(const T& value) {
    return json_detail::Write(TypeOf<T>(), &value);
}
