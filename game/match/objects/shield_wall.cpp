/*
 * Slides two wall sprites shut or open by changing their widths over _animationTime. Both
 * directions run through the Animate routine, which records the outcome in _isClosed once it has
 * finished. The end of a turn opens a wall that is recorded as closed.
 */
#include "match/objects/shield_wall.h"
#include <algorithm>
#include <cmath>
#include "base/register.h"
#include "engine/app/time.h"
#include "engine/objects/object.h"
#include "match/states/shoot.h"

namespace {
constexpr float openWidth = 1;  // world units
}

void ShieldWall::Awake() { GameplayStateShoot::onTurnEnded.Add(this, &ShieldWall::OnTurnEnded); }

void ShieldWall::OnTurnEnded(PlayerController*) {
    if (_isClosed) OpenShieldWall();
}

// Each wall has its middle halfway between the side and the centre of the board.
void ShieldWall::CloseShieldWall() {
    // A wall with its middle at x = -2.5 gets width 5 and so reaches from -5 to 0, the centre.
    float width = 2 * std::abs(_leftWall->object->LocalPosition().x);
    StartRoutine(Animate({width, _leftWall->size.y}, true));
}

void ShieldWall::OpenShieldWall() { StartRoutine(Animate({openWidth, _leftWall->size.y}, false)); }

Routine ShieldWall::Animate(Vector2 end, bool isClosed) {
    _leftWall->SetEnabled(true);
    _rightWall->SetEnabled(true);
    Vector2 start = _leftWall->size;
    const double startTime = Time::Now();
    while (Time::Now() < startTime + _animationTime) {
        float share = float(Time::Now() - startTime) / _animationTime;
        _leftWall->size = _rightWall->size = Lerp(start, end, share);
        co_await EndOfFrame{};
    }
    // The last share in the loop is below 1, so the exact end is set here.
    _leftWall->size = _rightWall->size = end;
    _leftWall->SetEnabled(isClosed);
    _rightWall->SetEnabled(isClosed);
    _isClosed = isClosed;
}

REGISTER(ShieldWall);
