#pragma once
#include <optional>
#include <string>
#include "base/type.h"

namespace boost::json {
class value;
}

enum class Strictness {
    Arguments,  // every member but an optional one must be there; texts and lists are short
    DataFile,   // members may be left out, but an unknown one is a slip of the pen
};

struct Misfit {
    std::string place;  // "Items[3].Count"
    std::string what;   // never quotes the value, which may be a secret
};

// Reads what comes from outside. Unlike FromJson it converts nothing: "5" and null are no numbers.
std::optional<Misfit> ReadStrictly(const boost::json::value& from, const Type& type, void* to,
                                   Strictness strictness);
