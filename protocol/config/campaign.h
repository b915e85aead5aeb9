#pragma once
#include <boost/describe/enum.hpp>
#include <map>
#include <vector>
#include "protocol/player/missions.h"

enum class LevelDifficutly { Easy, Normal, Hard };
BOOST_DESCRIBE_ENUM(LevelDifficutly, Easy, Normal, Hard)

// An entry of content/data/Levels.json, the missions in their order. They are numbered from 1.
struct MissionLevel {
    std::string Id;  // the name of its file
    LevelDifficutly Difficulty = LevelDifficutly::Easy;

    BOOST_DESCRIBE_CLASS(MissionLevel, (), (Id, Difficulty), (), ())
};

// The rules of the campaign by which game and server must agree.
namespace Campaign {
constexpr int mostStars = 3;                                // of one level
using Progress = std::map<std::string, PVEProgressStatus>;  // by the level's id

// The first level is open, and any whose neighbour has a star. None beyond the list is.
bool LevelUnlocked(const std::vector<MissionLevel>& levels, const Progress& progress, int level);
// The coins for the stars above those earned before.
int LevelReward(const std::vector<int>& coinsByStar, int stars, int previousStars);
}  // namespace Campaign
