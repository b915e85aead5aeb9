/*
 * Reads a text that names both sides' avatars and keeps the result in a shared pair, which can
 * later be written over a player's properties. The pair changes only when both halves can be read,
 * so a bad text leaves the former choice standing.
 */
#include "pvp/lineup.h"
#include <algorithm>
#include "base/log.h"
#include "base/parse_number.h"
#include "config/init_data.h"
#include "profile/player_props.h"

namespace {
// "kovemi" or "kovemi:5"
std::optional<Lineup> Read(const std::string& text) {
    const size_t colon = text.find(':');
    // Without a colon the level is 1. Levels count from 1 in the text and from 0 in the struct, so
    // "orvex:5" is kept as 4.
    const std::optional<int> level = colon == text.npos ? 1 : ParseNumber<int>(text.substr(colon + 1));
    if (!level || *level < 1) return {};
    return Lineup{text.substr(0, colon), *level - 1};
}
}  // namespace

std::optional<Lineup> Lineup::local, Lineup::opponent;

bool Lineup::Pick(const std::string& both) {
    size_t comma = both.find(',');
    if (comma == both.npos) return false;
    const std::optional<Lineup> first = Read(both.substr(0, comma)), second = Read(both.substr(comma + 1));
    if (!first || !second) return false;
    local = first;
    opponent = second;
    return true;
}

void Lineup::ApplyTo(PlayerProps& props, const InitData& data) const {
    const auto& avatars = data.AvatarStats.AvatarStats;
    const auto& balls = data.BallStats.BallStats;
    auto avatar = std::ranges::find(avatars, avatarId, &AvatarStat::Id);
    auto ball = std::ranges::find(balls, ballId.empty() ? props.BallId : ballId, &BallStat::Id);
    if (avatar == avatars.end()) return LogError("There is no avatar ", avatarId);
    if (ball == balls.end()) return LogError("There is no ball ", ballId);
    // A level beyond the table falls back to its last entry: with 10 entries, 12 becomes 9. The
    // tables for luck and bonus balls are read at the same place, so they must be as long as the
    // one for health.
    const size_t at = std::min(size_t(level), avatar->HPPerLevel.size() - 1);
    props.AvatarId = avatarId;
    props.AvatarLevel = int(at);
    props.SkillId = avatar->SkillId;
    props.Health = avatar->HPPerLevel[at];
    props.Luck = avatar->LuckPerLevel[at];
    props.BallId = ball->Id;
    props.BallCount = ball->InitialCount + avatar->BonusBallsPerLevel[at];
}
