#pragma once
#include <string>
#include <utility>
#include "protocol/config/sections.h"

// What no match can do without, on a server or alone: the section that lacks it, and why. Empty when all is
// there.
inline std::pair<const char*, std::string> MatchFault(const Sections& config) {
    const auto& avatars = config.AvatarStats.AvatarStats;
    const auto& balls = config.BallStats.BallStats;
    if (config.ArenaConfig.ArenaData.empty()) return {"ArenaConfig", "there is no arena"};
    if (avatars.empty()) return {"AvatarStats", "there is no avatar"};
    if (balls.empty()) return {"BallStats", "there is no ball"};
    for (const AvatarStat& avatar : avatars)
        if (const size_t levels = avatar.HPPerLevel.size();
            levels == 0 || avatar.BonusBallsPerLevel.size() < levels || avatar.LuckPerLevel.size() < levels)
            return {"AvatarStats", avatar.Id + " needs health, balls and luck for each level"};
    for (const BallStat& ball : balls)
        if (ball.Size <= 0 || ball.BounceCount < 1 || ball.InitialCount < 1)
            return {"BallStats", ball.Id + " needs a Size, a BounceCount and an InitialCount above 0"};
    for (const SkillDataPVP& skill : config.SkillsPVP.SkillsPVP)
        if (skill.DamageRequired < 1)  // it would also fire when a turn's time is up, and keep it from ending
            return {"SkillsPVP", skill.Id + " needs a DamageRequired above 0"};
    return {};
}
