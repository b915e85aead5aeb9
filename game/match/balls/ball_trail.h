#pragma once
#include "base/describe.h"
#include "engine/draw/drawable.h"
#include "engine/draw/material.h"

// The soft light that a ball draws behind it, around every corner of its way.
class BallTrail : public Drawable {
public:
    Ref<Material> material;
    float length = 1.6f;  // board units
    float width = 1;      // of the ball's

    void AddCorner(Vector2 place);  // the ball was here at its last step
    void RunOut(Vector2 end);       // the ball is gone: the trail follows it and goes, too

    void Update() override;
    void Draw(Batch& batch) override;

private:
    static constexpr int mostCorners = 8;  // at least as many steps as the length takes
    Vector2 _corners[mostCorners];         // the latest first
    int _count = 0;
    bool _isRunningOut = false;
    float _goneLength = 0;

    BOOST_DESCRIBE_CLASS(BallTrail, (Drawable), (material, length, width), (), ())
};
