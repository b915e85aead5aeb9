#pragma once
#include <array>
#include <string>
#include "base/describe.h"
#include "engine/objects/behaviour.h"

// Tells all shaders where the pointer is: x, y and z in the world, and whether it is pressed, which grows and
// fades.
class PointerToGlobalShaderPos : public Behaviour {
public:
    std::string propertyWorldPosName = "_GLOBAL_PointerWorldPos";
    float visibilitySmoothSpeed = 10;  // shares a second

    void Update() override;

private:
    std::array<float, 4> _lastWorldPos{};

    BOOST_DESCRIBE_CLASS(PointerToGlobalShaderPos, (Behaviour), (propertyWorldPosName, visibilitySmoothSpeed),
                         (), ())
};
