#pragma once
#include "engine/motion/curve.h"
#include "engine/objects/behaviour.h"

namespace RarityColors {
inline constexpr Color Common{0.427f, 0.459f, 0.863f};
inline constexpr Color Rare{0.235f, 0.675f, 0.969f};
inline constexpr Color Epic{0.792f, 0.243f, 0.898f};
inline constexpr Color Event{0.965f, 0.624f, 0.067f};
inline constexpr Color Avatar{0.125f, 0.725f, 0.855f};
inline constexpr Color Coins{0.988f, 0.933f, 0.09f};
inline constexpr Color Bucks{0.192f, 1.0f, 0.514f};

Color BallRarityToColor(int rarity);  // white for an unknown one
}  // namespace RarityColors

// The colours of the bricks of a match, from little life to full.
class ColorsManager : public Behaviour {
public:
    Color lifeTextColor;
    Gradient bottomBrickColor;  // of the player who sits at the bottom of the screen
    Gradient topBrickColor;

    static Ref<ColorsManager> instance;
    void Awake() override { instance = this; }

    BOOST_DESCRIBE_CLASS(ColorsManager, (Behaviour), (lifeTextColor, bottomBrickColor, topBrickColor), (), ())
};
