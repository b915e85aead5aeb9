/*
 * Keeps the balls in flight and notices the end of a volley. AddBall and SetAllBallsShooted feed
 * it, and Update reports the end once the list is empty and the last ball was launched.
 */
#include "match/balls/balls_container.h"
#include <algorithm>
#include "base/register.h"
#include "engine/objects/object.h"
#include "match/balls/ball.h"
#include "match/board/bounds.h"
#include "match/player_controller.h"

namespace {
constexpr int framesOfRest = 60;  // after a pause, for the eye to find the balls again
}

void BallsContainer::Awake() {
    if (!_player) _player = FindInParents<PlayerController>();
}

void BallsContainer::AddBall(Ball* ball) { _balls.push_back(ball); }

void BallsContainer::OnPause(bool paused) {
    if (paused && !_balls.empty()) _physicsSimulationDelay = framesOfRest;
}

void BallsContainer::Update() {
    if (IsResting()) --_physicsSimulationDelay;
    std::erase_if(_balls, [](const Ref<Ball>& ball) { return !ball; });
    if (!_balls.empty() || !_allBallsShooted) return;
    // Cleared before the event, so the end is told once and a listener may already set up the next
    // volley.
    _allBallsShooted = false;
    _player->returnBound->firstBallReturnedToPointer = false;
    onAllBallsDestroyed(_player);
}

void BallsContainer::Reset(bool resetBallsStatus) {
    for (const Ref<Ball>& ball : _balls)
        if (ball) ball->Vanish();
    _physicsSimulationDelay = 0;
    // A flag that is kept lets Update still report the end when the vanished balls have left the
    // list.
    if (resetBallsStatus) _allBallsShooted = false;
}

REGISTER(BallsContainer);
