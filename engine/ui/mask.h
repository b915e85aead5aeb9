#pragma once
#include "base/describe.h"
#include "base/math/vector.h"
#include "engine/objects/behaviour.h"

class Batch;

// Shows what is below its object only inside its rect, which must stand upright on the screen. Pointers meet
// it only there, too.
class Mask : public Behaviour {
public:
    // Both together with the masks above.
    Rect PixelsIn(const Batch& batch) const;
    bool Contains(Vector2 world) const;

    void OnEnable() override;
    void OnDisable() override;

    BOOST_DESCRIBE_CLASS(Mask, (Behaviour), (), (), ())
};
