#pragma once
#include <optional>
#include "base/describe.h"
#include "base/event.h"
#include "base/math/vector.h"
#include "engine/objects/behaviour.h"

// An object that can shake: by itself, or with the whole screen.
class Shakeable : public Behaviour {
public:
    static void CallScreenShake(float forceShakeTime) { _onShakeScreen(forceShakeTime); }

    void OnEnable() override;
    void OnDisable() override;

    void Shake(float forceShakeTime);                            // seconds; 0 or less takes its own time
    void ShakeWithDir(Vector3 direction, float forceShakeTime);  // a push along the direction

private:
    static inline Event<float> _onShakeScreen;
    float _shakeAmplitude = 0.5f;  // board units
    float _shakeInterval = 0.02f;  // seconds between two offsets
    float _shakeTime = 0.2f;       // seconds
    bool _reactOnShakeScreen = false, _blockNewShakesIfAlreadyShaking = false;
    Vector3 _lastShakeOffset;
    std::optional<Vector3> _targetShakeDir;
    RoutineHandle _shake;

    Routine ShakeFor(float time);
    void SetOffset(Vector3 offset);

    BOOST_DESCRIBE_CLASS(Shakeable, (Behaviour), (), (),
                         (_shakeAmplitude, _shakeInterval, _shakeTime, _reactOnShakeScreen,
                          _blockNewShakesIfAlreadyShaking))
};
