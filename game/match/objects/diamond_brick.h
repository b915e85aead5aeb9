#pragma once
#include "match/objects/brick.h"

// Looks like a cut gem, and is hit like a plain brick.
class DiamondBrick : public Brick {
public:
    ObjectType objectType() const override { return ObjectType::DiamondBrick; }

    BOOST_DESCRIBE_CLASS(DiamondBrick, (Brick), (), (), ())
};
