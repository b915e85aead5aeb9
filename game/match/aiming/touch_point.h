#pragma once
#include "engine/objects/behaviour.h"
#include "base/describe.h"
#include "engine/draw/line_renderer.h"
#include "base/math/vector.h"

class PlayerController;

// Marks where the finger of this device's player went down, and the band from there to the finger: the shot
// goes the other way.
class TouchPoint : public Behaviour {
public:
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

    void OnDragingChange(bool dragging);

    BOOST_DESCRIBE_CLASS(TouchPoint, (Behaviour), (), (), (_band))
};
