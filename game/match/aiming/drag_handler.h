#pragma once
#include "base/event.h"
#include "engine/objects/behaviour.h"
#include "match/aiming/aim_recorder.h"
#include "match/aiming/bot_drag.h"
#include "match/aiming/finger_drag.h"
#include "match/player_type.h"

class PlayerController;

// The aim of a side. A finger draws it, or the slider, the bot, or the other player from afar.
class DragHandler : public Behaviour {
public:
    static constexpr int stepOrder = 1;         // after the shoot handler, which must see a release first
    static constexpr float rotationLimit = 83;  // degrees to either side
    // The shortest drag that arms a shot, of the screen's height; and how far above the press the finger may
    // be, of its width.
    static constexpr float safeZoneRadius = 0.045f, safeZoneDistance = 0.03f;
    static bool InputEnabled;  // for a new aim; not under a popup

    bool IsLocked = false;  // it then ignores everything; for a scene to set

    Event<float> onAngleChange;
    Event<bool> onTargetZoneChange;
    Event<bool> onDragingChange;
    Event<const NetworkMove&> onAimChanged;  // of the local player: what the other one is to see

    void Awake() override;
    void Start() override;
    void Update() override;

    float Angle() const { return _angle; }  // degrees, positive to the left
    void SetAngle(float angle);
    bool IsDragging() const { return _isDragging; }
    void SetIsDragging(bool dragging);
    bool IsInTargetZone() const { return _isInTargetZone; }  // letting go now fires
    void SetIsInTargetZone(bool inZone);
    bool IsInTargetingZone() const { return _finger.IsInTargetingZone(); }  // by where the finger is
    Vector2 PullStart() const { return _finger.PullStart(); }               // pixels
    bool IsOverridenBySlider() const { return _overrideBySlider; }
    void SetOverride(bool bySlider) { _overrideBySlider = bySlider; }
    void ApplyNetworkInput(const NetworkMove& move);  // of the other player; refused when it is no aim
    float GetDistance() const;                        // of the drag, pixels
    void SetDistance(float distance) { _distance = distance; }
    void SendNetworkInput();
    void Grab();   // dragging, and ready to fire
    void LetGo();  // neither
    void StopDrag();
    void Reset();

    static float AngleToRotation(float angle);  // of the launcher
    static Vector2 RotationToVector(float rotation, PlayerType side);
    static Vector2 AngleToVector(float angle, PlayerType side) {
        return RotationToVector(AngleToRotation(angle), side);
    }

    Routine AimAndShoot(float angle);  // start it on a behaviour of your choice
    void ShootAndLetGo(float angle);
    void FireNow();  // ends the bot's drag with its shot; nothing unless it may shoot

    BotDrag& Bot() { return _bot; }
    AimRecorder& Recorder() { return _recorder; }

private:
    Ref<PlayerController> _player;
    FingerDrag _finger{*this};
    BotDrag _bot{*this};
    AimRecorder _recorder;
    float _angle = 0, _distance = 0;
    bool _isDragging = false, _isInTargetZone = false;
    bool _aimAndShootActive = false, _overrideBySlider = false;

    void FollowPopups();

    BOOST_DESCRIBE_CLASS(DragHandler, (Behaviour), (IsLocked), (), (_player))
};
