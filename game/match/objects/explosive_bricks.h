#pragma once
#include "engine/motion/animator.h"
#include "match/objects/brick.h"

// These explode when their life runs out. An explosion destroys the bricks that it reaches, but heals those
// of the side whose turn it is.

class BombBrick : public Brick {
public:
    ObjectType objectType() const override { return ObjectType::BombBrick; }
    bool IsPaintedByLife() const override { return false; }
    std::vector<GridCell*> Blast() const override;  // the square around it

protected:
    void OnDestroyedByLifeLoss(Ball* ball) override;

    BOOST_DESCRIBE_CLASS(BombBrick, (Brick), (), (), ())
};

// Its beams go on when the brick is gone: they stay behind for a while, then come home.
class LaserBrick : public Brick {
public:
    bool IsPaintedByLife() const override { return false; }
    std::vector<GridCell*> Blast() const override = 0;
    void OnCreated() override;

protected:
    void OnDestroyedByLifeLoss(Ball* ball) override;

private:
    struct Beam {
        Ref<Object> beam, home;
    };
    std::vector<Ref<Animator>> _animators;  // each on a child of its beam
    std::vector<Beam> _beamsAway;
    int _returnJob = 0;

    void TakeBeamsHome();

    BOOST_DESCRIBE_CLASS(LaserBrick, (Brick), (), (), (_animators))
};

class LaserBrickVertical : public LaserBrick {
public:
    ObjectType objectType() const override { return ObjectType::LaserBrickVertical; }
    std::vector<GridCell*> Blast() const override;

    BOOST_DESCRIBE_CLASS(LaserBrickVertical, (LaserBrick), (), (), ())
};

class LaserBrickHorizontal : public LaserBrick {
public:
    ObjectType objectType() const override { return ObjectType::LaserBrickHorizontal; }
    std::vector<GridCell*> Blast() const override;

    BOOST_DESCRIBE_CLASS(LaserBrickHorizontal, (LaserBrick), (), (), ())
};

class LaserBrickCross : public LaserBrick {
public:
    ObjectType objectType() const override { return ObjectType::LaserBrickCross; }
    std::vector<GridCell*> Blast() const override;

    BOOST_DESCRIBE_CLASS(LaserBrickCross, (LaserBrick), (), (), ())
};
