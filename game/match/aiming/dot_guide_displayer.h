#pragma once
#include "base/describe.h"
#include "engine/draw/drawable.h"
#include "engine/draw/sprite.h"
#include "match/aiming/aiming_guide.h"

// Draws the aim line as dots: white ones as far as the ball sees, golden ones beyond, and a ring at every
// bounce. Stands beside the guide.
class DotGuideDisplayer : public Drawable, public IGuideDisplayer {
public:
    struct Dot {
        const Sprite* sprite;
        Vector2 place;
    };

    void Awake() override;
    void Initialise() override;
    void DisplayDotGuide(const std::vector<GuideRay>& rays) override;
    void HideDotGuide() override { _dots.clear(); }
    const std::vector<Dot>& Dots() const { return _dots; }

    void Draw(Batch& batch) override;

private:
    float _gapBetweenDots = 1;  // board units
    const Sprite *_normalDot = nullptr, *_goldenDot = nullptr, *_breakDot = nullptr;
    std::vector<Dot> _dots;
    Ref<AimingGuide> _aimingGuide;

    BOOST_DESCRIBE_CLASS(DotGuideDisplayer, (Drawable), (), (),
                         (_gapBetweenDots, _normalDot, _goldenDot, _breakDot))
};
