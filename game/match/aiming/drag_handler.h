#pragma once
#include <functional>
#include <string>
#include <vector>
#include "engine/objects/behaviour.h"
#include "base/describe.h"
#include "base/event.h"
#include "base/math/vector.h"
#include "match/player_type.h"

class PlayerController;

// One state of the aim, as the other player sees it.
struct NetworkMove {
    float angle = 0;
    float distance = 0;  // of the drag, pixels
    bool inZone = false;
    bool isdraging = false;
    BOOST_DESCRIBE_CLASS(NetworkMove, (), (angle, distance, inZone, isdraging), (), ())
};

struct SimplerMove {
    float a = 0, d = 0;  // angle and distance
    BOOST_DESCRIBE_CLASS(SimplerMove, (), (a, d), (), ())
};

// A recorded drag of a person.
struct SimplerPackOfMoves {
    std::vector<SimplerMove> moves;
    float lastAngle = 0;  // at which it was let go
    BOOST_DESCRIBE_CLASS(SimplerPackOfMoves, (), (moves, lastAngle), (), ())
};

// Turns a drag into an aim, like a slingshot: pull down and left to shoot up and right. It also shows the
// other player's aim, and plays the bot's as if a finger drew it.
class DragHandler : public Behaviour {
public:
    static constexpr int stepOrder = 1;         // after the shoot handler, which must see a release first
    static constexpr float rotationLimit = 83;  // degrees to either side
    static bool InputEnabled;

    Event<float> onAngleChange;
    Event<bool> onTargetZoneChange;
    Event<bool> onDragingChange;

    void Awake() override;
    void Start() override;
    void Update() override;

    float Angle() const { return _angle; }  // degrees, positive to the left
    void SetAngle(float angle);
    bool IsDragging() const { return _isDragging; }
    void SetIsDragging(bool dragging);
    bool IsInTargetZone() const { return _isInTargetZone; }  // letting go now fires
    void SetIsInTargetZone(bool inZone);
    bool IsOverridenBySlider() const { return _overrideBySlider; }
    void SetOverride(bool bySlider) { _overrideBySlider = bySlider; }
    void ApplyNetworkInput(const NetworkMove& move);  // of the other player; refused when it is no aim
    float GetDistance() const;
    void StopDrag();
    void Reset();

    static float AngleToRotation(float angle);  // of the launcher
    static Vector2 RotationToVector(float rotation, PlayerType side);
    static Vector2 AngleToVector(float angle, PlayerType side) {
        return RotationToVector(AngleToRotation(angle), side);
    }

    Routine AimAndShoot(float angle);  // start it on a behaviour of your choice
    Routine BetterRandomDrag(float target);
    Routine RandomDrag(float target);
    void FireNow();  // ends the bot's drag with its shot

    static void LoadTextFileMoves();
    static const SimplerPackOfMoves* GetBestNetworkMoveListFor(float angle);

    // The recorder keeps how the player of this device aims in this turn.
    void StartRecording() { _moves.clear(); }
    const std::vector<NetworkMove>& Recording() const { return _moves; }
    void SendToServer() {}  // nobody collects recordings
    Routine SendWWW(std::string text);
    // Posts a text to a path below the recorder's address. Without it nothing is sent.
    static std::function<Routine(std::string path, std::string text)> recorderPost;

private:
    static std::vector<SimplerPackOfMoves> FakeMoves;
    Ref<PlayerController> _player;
    Vector2 _startTouchPoint, _currentTouchPoint;  // pixels
    float _safeZoneRadiusPx = 0, _safeZoneDistancePx = 0;
    float _angle = 0, _distance = 0, _currentAIAngle = 0;
    RoutineHandle _currentDragRutine;
    std::vector<NetworkMove> _moves;
    bool _isLocked = false, _isDragging = false, _isInTargetZone = false, _isRandomDragActive = false;
    bool _aimAndShootActive = false, _overrideBySlider = false;

    void HandleInput();
    void SendNetworkInput();
    bool IsInTargetingZone() const;
    float DraggedAngle() const;
    Routine Break();
    void ShootAndLetGo(float angle);

    BOOST_DESCRIBE_CLASS(DragHandler, (Behaviour), (), (), (_player, _isLocked))
};
