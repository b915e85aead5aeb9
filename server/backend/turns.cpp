#include "server/backend/turns.h"
#include <utility>

namespace {
// Calls of a household. They share a commit, and hold up others for its length.
constexpr int mostUnderWay = 8;
}  // namespace

void Turns::Await(const std::string& household, std::function<void()> begin) {
    if (household.empty()) return begin();
    Household& own = _households[household];
    if (own.underWay == mostUnderWay) return own.waiting.push_back(std::move(begin));
    ++own.underWay;
    begin();
}

void Turns::End(const std::string& household) {
    auto own = _households.find(household);
    if (own == _households.end()) return;
    if (own->second.waiting.empty()) {
        if (--own->second.underWay == 0) _households.erase(own);
        return;
    }
    auto begin = std::move(own->second.waiting.front());
    own->second.waiting.pop_front();
    begin();
}
