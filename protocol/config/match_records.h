#pragma once
#include <vector>
#include "protocol/config/config_section.h"

// The bricks that stand when a duel begins, as their owner sees them: the first nine values are the row
// farthest from his edge. A value is a brick's life, 0 a hole.
struct PVPFormation {
    std::string Key;  // "Tutorial" in it keeps it for the first duel
    std::vector<int> Formation;
    std::vector<int> EnemyFormation;  // empty: both sides begin with `Formation`

    BOOST_DESCRIBE_CLASS(PVPFormation, (), (Key, Formation, EnemyFormation), (), ())
};

struct PVPFormationConfig : ConfigSection {
    std::vector<PVPFormation> PVPFormations;

    BOOST_DESCRIBE_CLASS(PVPFormationConfig, (ConfigSection), (PVPFormations), (), ())
};

// Which opponents an avatar of some levels may meet. The ranges are offsets from its own level.
struct MatchMakingRule {
    std::string ID;
    bool IsActive = false;
    int RangeForParameterMin = 0;
    int RangeForParameterMax = 0;  // exclusive
    int OfflineComeBackMin = 0;    // before the first duel of a session
    int OfflineComeBackMax = 0;
    std::vector<int> WinStrikeRangeMin;  // by wins in the session
    std::vector<int> WinStrikeRangeMax;
    int DefeatStrike = 0;  // defeats in a row that make it easier again
    int DropIndex = 0;     // wins that count after them

    BOOST_DESCRIBE_CLASS(MatchMakingRule, (),
                         (ID, IsActive, RangeForParameterMin, RangeForParameterMax, OfflineComeBackMin,
                          OfflineComeBackMax, WinStrikeRangeMin, WinStrikeRangeMax, DefeatStrike, DropIndex),
                         (), ())
};

struct MatchmakingConfig {
    std::vector<MatchMakingRule> MatchMakingRules;

    BOOST_DESCRIBE_CLASS(MatchmakingConfig, (), (MatchMakingRules), (), ())
};
