#pragma once
#include <functional>
#include <memory>
#include <vector>
#include "base/math/vector.h"
#include "engine/motion/curve.h"
#include "engine/scenes/asset.h"

class RectTransform;
class UICanvasController;

// How a view comes or goes: it moves, turns and changes its size, each in its own time. An asset, which may
// play on many views at once; each has at most one animation.
class UIViewAnimation : public Asset {
public:
    static UIViewAnimation* None();  // switches on or off, and that's it

    struct Part {
        float animationTime = 0.5f, animationDelay = 0;      // seconds
        Curve animationCurve{{{0, 0, 1, 1}, {1, 1, 1, 1}}};  // share of the way over the share of the time
        BOOST_DESCRIBE_CLASS(Part, (), (animationTime, animationDelay, animationCurve), (), ())
    };
    struct PositionData : Part {
        Vector2 startPosition;  // canvas units
        Vector2 endPosition;    // in sizes of the canvas
        BOOST_DESCRIBE_CLASS(PositionData, (Part), (startPosition, endPosition), (), ())
    };
    struct RotationData : Part {
        float rotation = 0;  // degrees
        bool rotateAroundX = false, rotateAroundY = false, rotateAroundZ = true;
        BOOST_DESCRIBE_CLASS(RotationData, (Part), (rotation, rotateAroundX, rotateAroundY, rotateAroundZ),
                             (), ())
    };
    struct ScaleData : Part {
        std::vector<Vector2> values;  // one after the other; the first is where it begins
        BOOST_DESCRIBE_CLASS(ScaleData, (Part), (values), (), ())
    };

    // Moves the root, and switches the view on before, and off after it if it hides; the root then gets back
    // the pose that it had. An animation that still runs on this root ends first, with its completion. Only a
    // move needs the canvas.
    void PlayAnimation(RectTransform* animRoot, RectTransform* animRootView,
                       UICanvasController* canvasController, std::function<void()> onComplete = {},
                       bool hideOnComplete = false) const;
    static void StopAnimation(RectTransform* animRoot);  // it is at its end now, with its completion
    static bool IsAnimating(RectTransform* animRoot);
    float GetAnimationTime() const;

private:
    bool _animatePosition = true, _animateRotation = true, _animateScale = true;
    PositionData _positionData;
    RotationData _rotationData;
    ScaleData _scaleData;

    std::function<void()> PoseKeeper(RectTransform* animRoot) const;

    struct AnimationData;  // one that runs
    using Running = std::shared_ptr<AnimationData>;
    static std::vector<Running> _animations;
    static Running Find(RectTransform* animRoot);
    static void Finish(const Running& animation);

    BOOST_DESCRIBE_CLASS(UIViewAnimation, (Asset), (), (),
                         (_animatePosition, _animateRotation, _animateScale, _positionData, _rotationData,
                          _scaleData))
};
