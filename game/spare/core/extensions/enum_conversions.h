#pragma once
#include <algorithm>
#include <stdexcept>
#include <string>
#include <string_view>
#include "base/reflect/describe_type.h"
#include "base/text.h"

// The value of a described enumeration that has this name. Throws when none has.
template <class T>
T ToEnum(std::string_view text, bool ignoreCase = false) {
    auto same = [&](char a, char b) {
        return a == b || (ignoreCase && (a ^ b) == 32 && (a | 32) >= 'a' && (a | 32) <= 'z');
    };
    for (const auto& [name, number] : static_cast<const EnumerationType&>(TypeOf<T>()).values)
        if (std::equal(name.begin(), name.end(), text.begin(), text.end(), same)) return T(number);
    throw std::invalid_argument(Concat("no ", TypeOf<T>().name, " is called ", text));
}
