#pragma once
#include "engine/motion/curve.h"
#include "engine/objects/behaviour.h"

// Colours for densities: black for low, over yellow, to green for high.
class GradientContainer : public Behaviour {
public:
    static constexpr Color s_LowDensityColor{0, 0, 0, 1};
    static constexpr Color s_MediumDensityColor{1, 1, 0, 1};
    static constexpr Color s_HighDensityColor{0, 1, 0, 1};

    Gradient ColorGradient{{{0, s_LowDensityColor}, {0.5f, s_MediumDensityColor}, {1, s_HighDensityColor}}};

    BOOST_DESCRIBE_CLASS(GradientContainer, (Behaviour), (ColorGradient), (), ())
};
