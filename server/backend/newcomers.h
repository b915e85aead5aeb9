#pragma once
#include <string>
#include <utility>
#include "server/allowance.h"
#include "server/wire/origin.h"

// How many accounts, and how many persons, a household may make in a day. Each takes room on the disk for
// good.
class Newcomers {
public:
    explicit Newcomers(size_t mostInADay);
    void Admit(const char* what, const Origin& origin, int64_t now);  // throws a Refusal

private:
    Allowance<std::pair<std::string, std::string>> _allowance;  // by household, and what it made
};
