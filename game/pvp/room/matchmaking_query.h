#pragma once
#include <string>
#include <vector>
#include "protocol/config/match_records.h"

namespace rooms {
struct RoomOptions;
}

// Which avatar levels a player may meet: it depends on his own, and on his wins in this session.
class MatchMakingQueryByAvatarLevelStrategy {
public:
    struct Range {
        int min, max;
        bool operator==(const Range&) const = default;
    };

    void AddRuleToStrategy(const MatchMakingRule& rule) { _rulesSetup.push_back(rule); }
    Range GetMinMaxValues(int avatarLevel) const;  // after a streak of defeats it cuts the stored wins back

    // Each of the two must lie in the other's range.
    void UpdateQuerrySearch(std::string& filter, int avatarLevel) const;
    void UpdateRoomOptions(rooms::RoomOptions& options, int avatarLevel) const;

private:
    std::vector<MatchMakingRule> _rulesSetup;

    static int GetWinningStreakIndex(const MatchMakingRule& rule);
};

// Adds the rules of matchmaking to a search and to a new room. Every query may begin a new session.
class MatchMakingQueryController {
public:
    MatchMakingQueryController(const std::vector<MatchMakingRule>& rules, int sessionLenght);

    void UpdateQuerrySearch(std::string& filter, int avatarLevel) const;
    void UpdateRoomOptions(rooms::RoomOptions& options, int avatarLevel) const;
    void CheckIsNewSession() const;

private:
    int _matchMakingSessionLenght;  // seconds
    MatchMakingQueryByAvatarLevelStrategy _byAvatarLevel;
};
