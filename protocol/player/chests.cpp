/*
 * Reads the price table for opening a chest early and works out the price for the time left. Parse
 * admits only strictly rising minutes, and SecondsToHardCurrency relies on that when it divides by
 * the distance of two breakpoints.
 */
#include "protocol/player/chests.h"
#include <cmath>
#include "base/parse_number.h"
#include "base/string_extensions.h"
#include "protocol/player/currency.h"

std::optional<UnlockPrices> UnlockPrices::Parse(std::string_view breakpoints) {
    UnlockPrices prices;
    // An empty text is a valid table without breakpoints, by which every chest is free.
    if (breakpoints.empty()) return prices;
    int minutesBefore = 0;
    for (const std::string& entry : SplitToList(breakpoints, ',')) {
        auto halves = SplitToList(entry, ':', true);
        if (halves.size() != 2) return {};
        auto minutes = ParseNumber<int>(halves[0]);
        auto bucks = ParseNumber<int>(halves[1]);
        // As minutesBefore starts at 0, the first breakpoint must lie at 1 minute or later.
        if (!minutes || !bucks || *minutes <= minutesBefore || *bucks < 0) return {};
        prices._breakpoints.push_back({60.0f * float(*minutes), float(*bucks)});
        minutesBefore = *minutes;
    }
    return prices;
}

// In single precision throughout: the price shown and the price charged must round alike.
int UnlockPrices::SecondsToHardCurrency(int seconds) const {
    float left = float(seconds);
    if (_breakpoints.empty() || left < _breakpoints.front().seconds) return 0;
    // Finds the first breakpoint beyond the time left, or else the last one.
    size_t last = 0;
    while (last + 1 < _breakpoints.size() && _breakpoints[last].seconds <= left) ++last;
    // A lone breakpoint gets its line from the origin: with "10:20", 1200 seconds cost 1200 / 600
    // * 20 = 40. With "10:20,60:50", 1800 seconds cost 1200 / 3000 * 30 + 20 = 32.
    Breakpoint from = last > 0 ? _breakpoints[last - 1] : Breakpoint{};
    Breakpoint to = _breakpoints[last];
    float price = (left - from.seconds) / (to.seconds - from.seconds) * (to.bucks - from.bucks) + from.bucks;
    // Bucks may fall from one breakpoint to the next, so the last line can sink below zero; the
    // price then stays at 0.
    return std::max(0, AddClamped(0, int64_t(std::floor(price))));
}
