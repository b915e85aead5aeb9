#pragma once
#include "base/event.h"
#include "match/balls/ball_hit_info.h"

class Ball;

// Anything that a ball can meet: objects of the board, walls, edges.
class IBoardElement {
public:
    virtual ~IBoardElement() = default;
    virtual bool IsOnlyHitFromOutside() const { return false; }  // a ball that overlaps it leaves it freely
};

// Reacts to the touch of a ball.
class IHitable : public virtual IBoardElement {
public:
    Event<> onHit;
    BallHitInfo HitInfo;  // of the last touch; written just before OnHitByBall
    virtual void OnHitByBall(Ball* ball) = 0;
};

// Can vanish while a ball is on its way to it; the ball then listens to the object's onDestroy.
class IDestroyable : public virtual IBoardElement {};

// Balls bounce off it; they fly straight on through everything else.
class IBumber : public virtual IBoardElement {};
