#pragma once
#include "base/describe.h"

// What is drawn over what, back to front. Within a layer, `order` decides, then the place in the hierarchy.
enum class SortingLayer {
    Background,
    Default,
    Board,
    Balls,
    Effects,
    Pages,  // the interface begins here
    Menus,
    Hud,
    Popups,
    Floating,
    Tutorial,  // what a lesson lifts over everything else
};
BOOST_DESCRIBE_ENUM(SortingLayer, Background, Default, Board, Balls, Effects, Pages, Menus, Hud, Popups,
                    Floating, Tutorial)
