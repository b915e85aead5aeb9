#pragma once
#include "base/describe.h"

enum class Ease {
    Linear,
    InQuad,
    InCubic,
    InQuart,
    InBack,
    OutQuad,
    OutCubic,
    OutSine,
    OutBack,
    OutElastic,
    OutBounce,
    InOutQuad,
    InOutCubic,
    InOutBack,
    InOutBounce,
};
BOOST_DESCRIBE_ENUM(Ease, Linear, InQuad, InCubic, InQuart, InBack, OutQuad, OutCubic, OutSine, OutBack,
                    OutElastic, OutBounce, InOutQuad, InOutCubic, InOutBack, InOutBounce)

// How far a movement has come at a share of its time, both from 0 to 1. Back and elastic eases overshoot.
float Eased(Ease ease, float share);
