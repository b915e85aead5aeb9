#pragma once
#include <map>
#include <memory>
#include "base/date_time.h"
#include "base/event.h"
#include "profile/statistic.h"

// The player's statistics as the backend keeps them. Changes made here are sent nowhere.
class UserProfileStatistics {
public:
    static inline Event<Statistic*> OnStatisticChanged;

    explicit UserProfileStatistics(const std::map<std::string, int>& statistics = {});

    // All give none for a name without a class in statistic.h.
    std::shared_ptr<Statistic> GetStatistic(const std::string& name) const;  // also when the player has none
    std::shared_ptr<Statistic> TryGetStatistic(const std::string& name, double defaultValue = 0);
    std::shared_ptr<Statistic> SetStatistic(const std::string& name, double value);
    std::shared_ptr<Statistic> GeneratePlayfabStatistic(const std::string& name, double value);

    int TotalGames() { return Read(PlayerStatisticName::TotalGames); }
    void SetTotalGames(int games);
    int TotalWins() { return Read(PlayerStatisticName::TotalWins); }
    void SetTotalWins(int wins);
    int Trophies() { return Read(PlayerStatisticName::Trophies); }
    void SetTrophies(int trophies);
    int Ranking() { return Read(PlayerStatisticName::Ranking); }
    int MaxRank() { return Read(PlayerStatisticName::MaxRank); }
    void SetMaxRank(int value) { SetStatistic(PlayerStatisticName::MaxRank, value); }
    int WinStreak() { return Read(PlayerStatisticName::WinStreak); }
    void SetWinStreak(int value) { SetStatistic(PlayerStatisticName::WinStreak, value); }
    int TotalCoinsWon() { return Read(PlayerStatisticName::TotalCoinsWon); }
    void SetTotalCoinsWon(int value) { SetStatistic(PlayerStatisticName::TotalCoinsWon, value); }
    int BricksDestroyed() { return Read(PlayerStatisticName::BricksDestroyed); }
    void SetBricksDestroyed(int value) { SetStatistic(PlayerStatisticName::BricksDestroyed, value); }
    int MissionStars() { return Read(PlayerStatisticName::MissionStars); }
    void SetMissionStars(int value) { SetStatistic(PlayerStatisticName::MissionStars, value); }
    DateTime LastLogin() const;  // a year ago when it is unknown
    // Spare from here on: no caller in the game yet.
    void SetRanking(int value) { SetStatistic(PlayerStatisticName::Ranking, value); }
    float WinPercentage() const;

private:
    std::map<std::string, std::shared_ptr<Statistic>> _statisticDictionary;
    std::map<std::string, int> _plainStatistics;

    int Read(const char* name) { return int(TryGetStatistic(name)->Value()); }
};
