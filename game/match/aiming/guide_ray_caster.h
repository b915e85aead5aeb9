#pragma once
#include <vector>
#include "engine/objects/layers.h"
#include "match/aiming/aiming_guide.h"

class Collider;

// Finds the aim line: straight pieces that bend where a ball would bounce.
class GuideRayCaster {
public:
    GuideRayCaster(float ballRadius, int maxBreakCount, LayerMask breakMask, float lengthAfterBreak,
                   float goldenAimLength, GameplayController* controller)
        : _ballRadius(ballRadius),
          _maxBreakCount(maxBreakCount),
          _breakMask(breakMask),
          _lengthAfterBreak(lengthAfterBreak + goldenAimLength),
          _gameplayController(controller) {}
    // Without a length after a bend, the line never bends.
    GuideRayCaster(float ballRadius, int /*maxBreakCount*/, LayerMask breakMask,
                   GameplayController* controller)
        : GuideRayCaster(ballRadius, 0, breakMask, 0, 0, controller) {}

    // Up to `length` before the first bend. The answer is good until the next cast.
    const std::vector<GuideRay>& Cast(Vector2 start, Vector2 direction, float length);

private:
    std::vector<GuideRay> _guideRays;
    float _ballRadius;
    int _maxBreakCount;
    LayerMask _breakMask;
    float _lengthAfterBreak;
    Ref<GameplayController> _gameplayController;

    bool IsOwnEdge(const Collider* collider) const;
};
