/*
 * Numbers the outcomes of a match so that zero is a Draw.
 */
#pragma once
#include <boost/describe/enum.hpp>

enum class MatchResult { Lose = -1, Draw = 0, Win = 1 };
BOOST_DESCRIBE_ENUM(MatchResult, Lose, Draw, Win)
