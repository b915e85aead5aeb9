/*
 * Turns the compact reward text of a leaderboard into bands of positions with a currency and a
 * value, and gives the texts that show such a band. The display methods use the pieces just as the
 * parser cut them, so spelling in the configuration reaches the screen.
 */
#include "protocol/config/reward_records.h"
#include "base/log.h"
#include "base/parse_number.h"
#include "base/string_extensions.h"
#include "protocol/player/currency.h"

std::string RewardCategories::DisplayString() const { return Concat(Positions, ". ", Value); }

std::string RewardCategories::DisplayCurrency() const {
    if (Currency == CurrencyCode::Coins) return "<sprite=0>";
    if (Currency == CurrencyCode::Bucks) return "<sprite=1>";
    if (Currency == CurrencyCode::Lives) return "<sprite=6>";
    return "";
}

std::vector<RewardCategories> LeaderboardReward::ParseCategories() const {
    std::vector<RewardCategories> categories;
    if (Rewards.empty()) return categories;
    for (const std::string& band : SplitToList(Rewards, ',')) {
        auto pieces = SplitToList(band, ':');
        auto positions = SplitToList(pieces[0], '-');
        // A single place has no dash, so front and back are the same piece: "1" gives 1 to 1,
        // "2-10" gives 2 to 10.
        auto first = ParseNumber<int>(positions.front());
        auto last = ParseNumber<int>(positions.back());
        // The size check also guards pieces[1] below: a band with fewer than three pieces gets no
        // value and is refused before its currency is read.
        auto value = pieces.size() > 2 ? ParseNumber<int>(pieces[2]) : std::nullopt;
        if (!first || !last || !value) {
            LogError("These rewards can't be read: \"", Rewards, "\"");
            // One bad band discards the good ones before it as well, so a caller never sees half a
            // list.
            return {};
        }
        categories.push_back({*first, *last, pieces[0], pieces[1], *value});
    }
    return categories;
}
