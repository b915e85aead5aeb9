/*
 * Keeps the player's numbers in two maps: names that MakeStatistic has a class for become shared
 * Statistic objects, and the others stay plain ints. Writes go through SetStatistic, which creates
 * a missing entry, stores the value and raises OnStatisticChanged when the number differs.
 * SetTotalGames, SetTotalWins and SetTrophies also log their figures to analytics, changed or not.
 * The win percentage is worked out from games and wins when it is asked for.
 */
#include "profile/user_profile_statistics.h"
#include "base/date_conversions.h"
#include "services/analytics/analytics_manager.h"

namespace {
// A null result tells the callers that a name has no class: the constructor then files the value
// as plain, and GeneratePlayfabStatistic stores nothing.
std::shared_ptr<Statistic> MakeStatistic(const std::string& name, double value) {
    if (name == PlayerStatisticName::Trophies) return std::make_shared<TrophiesStatistic>(value);
    if (name == PlayerStatisticName::TotalCoinsWon) return std::make_shared<TotalCoinsWonStatistic>(value);
    if (name == PlayerStatisticName::TotalGames) return std::make_shared<TotalGamesPlayedStatistic>(value);
    if (name == PlayerStatisticName::TotalWins) return std::make_shared<TotalGamesWonStatistic>(value);
    if (name == PlayerStatisticName::WinStreak) return std::make_shared<WinStreakStatistic>(value);
    if (name == PlayerStatisticName::BricksDestroyed)
        return std::make_shared<BricksDestroyedStatistic>(value);
    if (name == PlayerStatisticName::MaxRank) return std::make_shared<MaxRankStatistic>(value);
    if (name == PlayerStatisticName::MissionStars) return std::make_shared<MissionStarsStatistic>(value);
    return nullptr;
}

void Tell(AnalyticsUserProperty property, int64_t value) {
    AnalyticsManager::LogUserProperty(property, ToText(value));
}
}  // namespace

UserProfileStatistics::UserProfileStatistics(const std::map<std::string, int>& statistics) {
    for (const auto& [name, value] : statistics)
        if (!GeneratePlayfabStatistic(name, value)) _plainStatistics[name] = value;
}

std::shared_ptr<Statistic> UserProfileStatistics::GeneratePlayfabStatistic(const std::string& name,
                                                                           double value) {
    std::shared_ptr<Statistic> statistic = MakeStatistic(name, value);
    // Replaces an entry already under this name, so whoever holds the old pointer misses later
    // changes. No event is raised.
    if (statistic) _statisticDictionary[name] = statistic;
    return statistic;
}

std::shared_ptr<Statistic> UserProfileStatistics::GetStatistic(const std::string& name) const {
    auto none = _statisticDictionary.end();
    if (auto known = _statisticDictionary.find(name); known != none) return known->second;
    if (name != PlayerStatisticName::WinPercentage) {
        LogInfo("Cant find statistic with given uid :", name, ".");
        return nullptr;
    }
    auto played = _statisticDictionary.find(PlayerStatisticName::TotalGames);
    auto won = _statisticDictionary.find(PlayerStatisticName::TotalWins);
    if (played == none || won == none) {
        LogInfo("Cant generate statistic with uid :", name,
                " becouse it depends on other not setted statistics.");
        return nullptr;
    }
    double games = played->second->Value();
    // 10 wins in 40 games give 10 * 100 / 40 = 25, and zero games give NaN. The object is new on
    // each call, so it does not follow later games.
    return std::make_shared<WinPercentageStatistic>(games > 0 ? won->second->Value() * 100 / games : NAN);
}

std::shared_ptr<Statistic> UserProfileStatistics::TryGetStatistic(const std::string& name,
                                                                  double defaultValue) {
    std::shared_ptr<Statistic> statistic = GetStatistic(name);
    return statistic ? statistic : GeneratePlayfabStatistic(name, defaultValue);
}

std::shared_ptr<Statistic> UserProfileStatistics::SetStatistic(const std::string& name, double value) {
    // A missing statistic is first created at 0. Setting it to 5 then raises the event, while
    // setting it to 0 raises none.
    std::shared_ptr<Statistic> statistic = TryGetStatistic(name);
    if (statistic && statistic->Value() != value) {
        statistic->SetValue(value);
        OnStatisticChanged(statistic.get());
    }
    return statistic;
}

void UserProfileStatistics::SetTotalGames(int games) {
    SetStatistic(PlayerStatisticName::TotalGames, games);
    Tell(AnalyticsUserProperty::TotalGames, games);
    // Counts with the wins stored at this moment: 30 games and 12 wins log 18 losses. SetTotalWins
    // logs no losses, so after a won game the wins have to be set first.
    Tell(AnalyticsUserProperty::Losses, int64_t(games) - TotalWins());
}

void UserProfileStatistics::SetTotalWins(int wins) {
    SetStatistic(PlayerStatisticName::TotalWins, wins);
    Tell(AnalyticsUserProperty::Wins, wins);
    Tell(AnalyticsUserProperty::TotalGames, TotalGames());
}

void UserProfileStatistics::SetTrophies(int trophies) {
    SetStatistic(PlayerStatisticName::Trophies, trophies);
    Tell(AnalyticsUserProperty::Trophies, trophies);
}

DateTime UserProfileStatistics::LastLogin() const {
    // Looked up among the plain numbers, as MakeStatistic has no class for it. The value counts
    // minutes since the Unix epoch.
    auto minutes = _plainStatistics.find(PlayerStatisticName::LastLogin);
    if (minutes == _plainStatistics.end()) return DateTime::UtcNow().AddYears(-1);
    return DataConverters::FromUnixTimeMinutes(minutes->second);
}

float UserProfileStatistics::WinPercentage() const {
    std::shared_ptr<Statistic> percentage = GetStatistic(PlayerStatisticName::WinPercentage);
    return percentage ? float(percentage->Value()) : 0;
}
