/*
 * Works out which levels are open and what newly earned stars pay.
 */
#include "protocol/config/campaign.h"
#include "protocol/player/currency.h"

bool Campaign::LevelUnlocked(const std::vector<MissionLevel>& levels, const Progress& progress, int level) {
    if (level < 2) return true;
    if (level > std::ssize(levels)) return false;
    // Numbers start at 1: level 3 opens with a star at levels[1] or levels[3]. The last level has
    // no upper neighbour.
    auto hasStars = [&](int number) {
        if (number > std::ssize(levels)) return false;
        auto found = progress.find(levels[number - 1].Id);
        return found != progress.end() && found->second.StarAmount > 0;
    };
    return hasStars(level - 1) || hasStars(level + 1);
}

int Campaign::LevelReward(const std::vector<int>& coinsByStar, int stars, int previousStars) {
    int coins = 0;
    // From 1 star to 3 with {50, 50, 50}, entries 1 and 2 pay 100.
    for (int star = std::max(previousStars, 0); star < stars && star < std::ssize(coinsByStar); ++star)
        coins = AddClamped(coins, coinsByStar[star]);
    return coins;
}
