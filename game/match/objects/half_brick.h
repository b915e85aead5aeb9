#pragma once
#include "match/objects/brick.h"

// A triangle, turned by quarter turns. Its right angle begins at the lower right.
class HalfBrick : public Brick {
public:
    ObjectType objectType() const override { return ObjectType::HalfBrick; }
    void OnCreated() override;
    uint8_t Rotation() const { return _model->Rotation; }
    void SetRotation(uint8_t quarterTurns) { _model->Rotation = quarterTurns; }
    void ApplyRotation(int quarterTurns, bool cameraRotated);
    // Spare from here on: no caller in the game yet.
    void TestRotation() { ApplyRotation(_testRotation, _testCameraRotated); }  // to look at it

private:
    std::vector<const Sprite*> _sprites;      // one for each quarter turn, so that all have light from above
    std::vector<Vector3> _lifeTextPositions;  // for each quarter turn; then again for a turned view
    Ref<Object> _shadow;
    int _testRotation = 0;
    bool _testCameraRotated = false;

    BOOST_DESCRIBE_CLASS(HalfBrick, (Brick), (TestRotation), (),
                         (_sprites, _lifeTextPositions, _shadow, _testRotation, _testCameraRotated))
};
