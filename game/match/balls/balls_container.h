#pragma once
#include <vector>
#include "base/describe.h"
#include "base/event.h"
#include "engine/objects/behaviour.h"

class Ball;
class PlayerController;

// The balls of a side that are in flight, in launch order. The volley ends when the last one is gone.
class BallsContainer : public Behaviour {
public:
    Event<PlayerController*> onAllBallsDestroyed;

    void Awake() override;
    void Update() override;
    void OnPause(bool paused) override;

    void AddBall(Ball* ball);
    void SetAllBallsShooted(bool all) { _allBallsShooted = all; }  // the volley has launched its last ball
    int childCount() const { return int(_balls.size()); }
    const std::vector<Ref<Ball>>& Balls() const { return _balls; }
    // After a pause. Launcher and balls then sit out the same fixed steps, so the volley ends as it would
    // have.
    bool IsResting() const { return _physicsSimulationDelay > 0; }
    void Reset(bool resetBallsStatus);
    // Spare from here on: no caller in the game yet.
    void SetPlayer(PlayerController* player) { _player = player; }
    bool AllBallsShooted() const { return _allBallsShooted; }

private:
    Ref<PlayerController> _player;
    std::vector<Ref<Ball>> _balls;
    bool _allBallsShooted = false;
    int _physicsSimulationDelay = 0;  // frames

    BOOST_DESCRIBE_CLASS(BallsContainer, (Behaviour), (), (), (_player))
};
