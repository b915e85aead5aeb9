#pragma once
#include <optional>
#include "base/describe.h"
#include "base/event.h"
#include "base/math/vector.h"
#include "engine/objects/behaviour.h"
#include "match/player_type.h"

class BallsContainer;
class DragHandler;
class PlayerController;

enum class ShootState { CanShoot, Shooting, Shot, WaitForSkillEnd };
BOOST_DESCRIBE_ENUM(ShootState, CanShoot, Shooting, Shot, WaitForSkillEnd)

// Accepts a shot and launches its balls one after another. Enabled only while its local player has the turn.
class ShootHandler : public Behaviour {
public:
    static constexpr float GAP_BETWEEN_BALLS = 0.1f;  // seconds

    Event<float, PlayerType> onMadeShoot;
    Event<ShootState, PlayerController*> onStatusChanged;  // also when it stays the same
    Event<int, PlayerController*> onBallFired;             // balls left to launch
    Event<PlayerController*> onShootStart;                 // a local shot was accepted

    void Awake() override;
    void Start() override;
    void Update() override;

    ShootState Status() const { return _status; }
    void SetStatus(ShootState status);
    void MakeLocalShoot(float angle);
    void MakeNetworkShoot(float angle);  // of the other player; refused when it is no angle
    int GetCurrentShootAmmo() const { return _ammos + (_extraAmmosTurns > 0 ? _extraAmmos : 0); }
    int Ammos() const { return _ammos; }
    void SetAmmos(int ammos) { _ammos = ammos; }
    void SetExtraAmmo(int amount, int turns);
    void Reset();
    std::optional<float> ForcedShootAngle;  // degrees; the next local shot must aim close to it
    Vector3 ActualShootPosition() const;
    // Spare from here on: no caller in the game yet.
    int ForcedShootTries() const { return _forcedShootTries; }

private:
    int _fixedUpdatesBetweenBalls = 0;
    int _ballsToShoot = 0, _ammos = 1, _extraAmmos = 0, _extraAmmosTurns = 0, _forcedShootTries = 0;
    ShootState _status = ShootState::Shot;
    Ref<PlayerController> _player;
    Ref<DragHandler> _dragHandler;
    Ref<BallsContainer> _ballsContainer;

    Routine ShootBalls(float angle);
    void LaunchBall(Vector3 from, Vector2 direction, int number);
    bool IsFingerOutside() const;

    BOOST_DESCRIBE_CLASS(ShootHandler, (Behaviour), (), (), (_player, _dragHandler))
};
