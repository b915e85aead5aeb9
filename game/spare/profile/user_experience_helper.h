#pragma once
#include <cmath>
#include <cstdint>
#include <utility>

// Levels of a player's experience.
namespace UserExperienceHelper {
constexpr int maxLevel = 999;

inline int ExperienceToLeave(int level) {
    float needed = std::pow(float(level), 2.45f) + std::pow(float(level - 1), 1.12f) * 125 + 13;
    return int(std::lrint(needed));
}

// The new level, and the experience that is left over.
inline std::pair<int, int64_t> AddExperience(int level, int current, int added) {
    int64_t total = int64_t(current) + added;
    for (; level < maxLevel && ExperienceToLeave(level) < total; ++level) total -= ExperienceToLeave(level);
    return {level, total};
}
}  // namespace UserExperienceHelper
