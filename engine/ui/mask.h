#pragma once
#include "engine/behaviour.h"
#include "engine/describe.h"

// Shows what is below its object only inside its rect, which must stand upright. Pointers meet it only there,
// too.
class Mask : public Behaviour {
public:
    void OnEnable() override;
    void OnDisable() override;

    BOOST_DESCRIBE_CLASS(Mask, (Behaviour), (), (), ())
};
