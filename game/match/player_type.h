#pragma once
#include <boost/describe/enum.hpp>

// The sides of a match. Row 0 of the board is the edge of Top, the last row that of Bottom.
enum class PlayerType { None, Bottom, Top };
BOOST_DESCRIBE_ENUM(PlayerType, None, Bottom, Top)

constexpr PlayerType Opponent(PlayerType side) {
    return side == PlayerType::Bottom ? PlayerType::Top : PlayerType::Bottom;
}

// What took a player's health.
enum class DamageSourceType { Bullet, Brick, Skill, Other };
BOOST_DESCRIBE_ENUM(DamageSourceType, Bullet, Brick, Skill, Other)
