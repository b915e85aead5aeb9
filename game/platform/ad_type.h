/*
 * Names the places for adverts and describes them to Boost, which lets code go through their
 * names; a new place must be added to both lists.
 */
#pragma once
#include <boost/describe/enum.hpp>

// The places at which an advert may be shown.
enum class AdType {
    Recovery,
    AdditionalBalls,
    After5PVEGames,
    AfterOpeningSecondFreeChest,
    AfterSecondLotterySpin,
    AfterSeriesOfRematches,
    AfterSeriesOfWonPVPGames,
    AdditionalBallUseInPVP
};
BOOST_DESCRIBE_ENUM(AdType, Recovery, AdditionalBalls, After5PVEGames, AfterOpeningSecondFreeChest,
                    AfterSecondLotterySpin, AfterSeriesOfRematches, AfterSeriesOfWonPVPGames,
                    AdditionalBallUseInPVP)
