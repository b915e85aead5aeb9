#pragma once
#include "base/describe.h"
#include "base/math/vector.h"
#include "engine/objects/behaviour.h"

class AimingGuide;
class Arrow;
class Ball;
class PlayerController;

namespace match {

// The launcher: the point of a side's edge that balls leave from. It turns toward the aim and carries the aim
// line.
class Pointer : public Behaviour {
public:
    void Awake() override;
    void Start() override;
    void Update() override;

    class AimingGuide* AimingGuide() const {
        return _aimingGuide;
    }
    void SetStartingPosition(Vector3 localPosition);
    void Reset();
    bool CanStandAt(Vector3 place) const;
    void MovePointerToBall(Ball* ball);  // the first ball to come back says where the next volley starts
    void MovePointerToPosition(Vector3 position);
    void HideAimingGuide();
    // Spare from here on: no caller in the game yet.
    void HandleNetworkInput(float rotation, bool isVisible);  // turns at once

private:
    Ref<class AimingGuide> _aimingGuide;
    float _smoothingTime = 0.1f;  // seconds of a turn to a new angle
    float _leftLimitX = -5.4f, _rightLimitX = 5.4f;
    Ref<PlayerController> _player;
    Ref<Arrow> _arrow;  // seen while it is this side's turn
    Vector3 _startPos;
    RoutineHandle _turn;

    void OnTargetZoneChange(bool inZone);
    void OnAngleChange(float angle);
    Routine TurnTo(float angle);

    BOOST_DESCRIBE_CLASS(Pointer, (Behaviour), (), (),
                         (_aimingGuide, _smoothingTime, _leftLimitX, _rightLimitX, _player, _arrow))
};

}  // namespace match
