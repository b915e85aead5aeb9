/*
 * Holds the figures a player's profile can list, each as a number tied to a statistic id and the
 * key of its label. The base class does the work; the derived types only fix the id and the label
 * key, and the win percentage also writes its text in its own way. A screen can treat them alike
 * through the base.
 */
#pragma once
#include <cmath>
#include <string>
#include "base/format.h"
#include "protocol/player/record_keys.h"

// A figure of the player that screens list, with its label.
class Statistic {
public:
    virtual ~Statistic() = default;

    const std::string& StatisticUid() const { return _uid; }  // its PlayerStatisticName
    const std::string& LocalizationKey() const { return _localizationKey; }
    // Guards against a value that is not finite, which the constructor lets in: NaN or infinity
    // reads as 0 here. The fraction is cut, not rounded, so 12.9 gives 12 and -12.9 gives -12.
    double Value() const { return std::isfinite(_value) ? std::trunc(_value) : 0; }  // a whole number
    // Unlike the constructor, this drops the fraction for good, so String() can't show it later
    // either.
    void SetValue(double value) { _value = std::trunc(value); }
    virtual std::string String() const { return Format("{0:n0}", _value); }

protected:
    // Kept as the constructor got it, fraction and all; derived types read it directly when
    // Value() would lose too much.
    double _value;

    Statistic(const char* uid, const char* localizationKey, double value)
        : _value(value), _uid(uid), _localizationKey(localizationKey) {}

private:
    std::string _uid, _localizationKey;
};

struct TrophiesStatistic : Statistic {
    explicit TrophiesStatistic(double value)
        : Statistic(PlayerStatisticName::Trophies, "POPUP_PLAYERINFO_TROPHIES", value) {}
};

struct TotalCoinsWonStatistic : Statistic {
    explicit TotalCoinsWonStatistic(double value)
        : Statistic(PlayerStatisticName::TotalCoinsWon, "POPUP_PLAYERINFO_TOTALEARNED", value) {}
};

struct TotalGamesPlayedStatistic : Statistic {
    explicit TotalGamesPlayedStatistic(double value)
        : Statistic(PlayerStatisticName::TotalGames, "POPUP_PLAYERINFO_TOTALGAMES", value) {}
};

struct TotalGamesWonStatistic : Statistic {
    explicit TotalGamesWonStatistic(double value)
        : Statistic(PlayerStatisticName::TotalWins, "POPUP_PLAYERINFO_GAMESWON", value) {}
};

struct WinStreakStatistic : Statistic {
    explicit WinStreakStatistic(double value)
        : Statistic(PlayerStatisticName::WinStreak, "POPUP_PLAYERINFO_WINSTREAK", value) {}
};

struct BricksDestroyedStatistic : Statistic {
    explicit BricksDestroyedStatistic(double value)
        : Statistic(PlayerStatisticName::BricksDestroyed, "POPUP_PLAYERINFO_BRICKSDESTROYED", value) {}
};

struct MaxRankStatistic : Statistic {
    explicit MaxRankStatistic(double value)
        : Statistic(PlayerStatisticName::MaxRank, "POPUP_PLAYERINFO_MAXRANK", value) {}
};

struct MissionStarsStatistic : Statistic {
    explicit MissionStarsStatistic(double value)
        : Statistic(PlayerStatisticName::MissionStars, "POPUP_PLAYERINFO_MISSIONSTARS", value) {}
};

// No number for a player without games.
struct WinPercentageStatistic : Statistic {
    explicit WinPercentageStatistic(double value)
        : Statistic(PlayerStatisticName::WinPercentage, "POPUP_PLAYERINFO_WINPERCENTAGE", value) {}
    // Rounds the raw value to the nearest whole number, with halves going away from zero: built
    // with 56.7 it gives "57%", while Value() gives 56.
    std::string String() const override {
        return std::isfinite(_value) ? Concat(std::llround(_value), "%") : "-";
    }
};
