#pragma once
#include "base/describe.h"
#include "base/math/vector.h"
#include "engine/draw/line_renderer.h"
#include "engine/objects/behaviour.h"

class PlayerController;

// Marks where the finger of this device's player went down, and the band from there to the finger: the shot
// goes the other way.
class TouchPoint : public Behaviour {
public:
    float spawnVelocity = 10;  // by how much its scale grows or shrinks in a second

    void Awake() override;
    void Start() override;
    void LateUpdate() override;

    void Show();  // under the finger
    void Hide();

private:
    Ref<PlayerController> _player;
    Ref<LineRenderer> _band;
    Vector3 _originalScale;
    bool _isShowing = false;

    float GrowTime() const { return _originalScale.x / spawnVelocity; }
    void OnDragingChange(bool dragging);

    BOOST_DESCRIBE_CLASS(TouchPoint, (Behaviour), (spawnVelocity), (), (_band))
};
