#pragma once
#include "engine/motion/curve.h"
#include "engine/objects/behaviour.h"

class Text;

// The "+300" that rises from a broken brick in a mission: larger and warmer the more it brings. Each gives
// way to the next, so that the greatest of a volley stays to be read.
//
//     Pool::Take("AddedScore")->Get<AddedScore>()->Initialize(300, brick->object->Position());
class AddedScore : public Behaviour {
public:
    void Initialize(int score, Vector3 position);

private:
    static inline Ref<AddedScore> _latest;

    Ref<Text> _label;
    Gradient _gradient;
    float _minSize = 20, _maxSize = 20;

    BOOST_DESCRIBE_CLASS(AddedScore, (Behaviour), (), (), (_label, _gradient, _minSize, _maxSize))
};
