#include "pvp/lineup.h"
#include <algorithm>
#include <cstdlib>
#include "base/log.h"
#include "config/init_data.h"
#include "profile/player_props.h"

namespace {
Lineup Read(const std::string& text) {
    size_t colon = text.find(':');
    int level = colon == text.npos ? 1 : std::atoi(text.c_str() + colon + 1);
    return {text.substr(0, colon), std::max(level, 1) - 1};
}
}  // namespace

std::optional<Lineup> Lineup::local, Lineup::opponent;

bool Lineup::Pick(const std::string& both) {
    size_t comma = both.find(',');
    if (comma == both.npos) return false;
    local = Read(both.substr(0, comma));
    opponent = Read(both.substr(comma + 1));
    return true;
}

void Lineup::ApplyTo(PlayerProps& props, const InitData& data) const {
    const auto& avatars = data.AvatarStats.AvatarStats;
    const auto& balls = data.BallStats.BallStats;
    auto avatar = std::ranges::find(avatars, avatarId, &AvatarStat::Id);
    auto ball = std::ranges::find(balls, ballId.empty() ? props.BallId : ballId, &BallStat::Id);
    if (avatar == avatars.end()) return LogError("There is no avatar ", avatarId);
    if (ball == balls.end()) return LogError("There is no ball ", ballId);
    const size_t at = std::min(size_t(level), avatar->HPPerLevel.size() - 1);
    props.AvatarId = avatarId;
    props.AvatarLevel = int(at);
    props.SkillId = avatar->SkillId;
    props.Health = avatar->HPPerLevel[at];
    props.Luck = avatar->LuckPerLevel[at];
    props.BallId = ball->Id;
    props.BallCount = ball->InitialCount + avatar->BonusBallsPerLevel[at];
}
