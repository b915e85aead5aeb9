#pragma once
#include "base/describe.h"
#include "engine/draw/camera.h"
#include "engine/motion/curve.h"
#include "engine/objects/behaviour.h"

// The camera of a match: it shakes, and turns the board over for a player at the top.
class CameraController : public Behaviour {
public:
    void Awake() override;
    void SetIsRotated(bool rotated);
    void Shake(float forceShakeTime);  // seconds; 0 or less takes its own time
    Camera* Cam() const { return _cam; }
    // Spare from here on: no caller in the game yet.
    bool IsRotated() const { return _isRotated; }

private:
    float _shakeAmplitude = 0.15f, _shakeInterval = 0.02f, _shakeTime = 0.3f;
    Curve _shakePowerCurve;
    bool _isRotated = false;
    Ref<Object> _cameraContainer;
    Ref<Camera> _cam;
    Vector3 _lastShakeOffset;
    RoutineHandle _shake;

    Routine ShakeFor(float time);
    void SetOffset(Vector3 offset);

    BOOST_DESCRIBE_CLASS(CameraController, (Behaviour), (), (),
                         (_shakeAmplitude, _shakeInterval, _shakeTime, _shakePowerCurve))
};

// Fits a camera to the screen: the whole width of the board is always seen.
class CameraRatioControl : public Behaviour {
public:
    void Awake() override;
    void Update() override;

private:
    int _prevWidth = 0, _prevHeight = 0;
    Vector2 _targetMinAspect{9, 16}, _targetMaxAspect{3, 4};
    bool _changeOrthographicSize = true;
    float _leastHalfHeight = 9.6f;  // board units
    Ref<Camera> _camera;

    void Fit(int width, int height);

    BOOST_DESCRIBE_CLASS(CameraRatioControl, (Behaviour), (), (),
                         (_targetMinAspect, _targetMaxAspect, _changeOrthographicSize, _leastHalfHeight))
};

// Shakes the screen when it is switched on or off: camera and all that follows the signal.
class CameraShakeTrigger : public Behaviour {
public:
    static void ShakeScreen(float forceShakeTime);
    void OnEnable() override;
    void OnDisable() override;

private:
    bool _triggerOnEnable = true, _triggerOnDisable = false;
    float _forceShakeTime = -1;
    BOOST_DESCRIBE_CLASS(CameraShakeTrigger, (Behaviour), (), (),
                         (_triggerOnEnable, _triggerOnDisable, _forceShakeTime))
};
