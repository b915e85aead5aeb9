#pragma once
#include "base/describe.h"
#include "engine/draw/line_renderer.h"
#include "engine/objects/behaviour.h"
#include "engine/ui/rect_transform.h"

// Keeps the line on its object stretched between two parts of the interface.
class CreateLinerenderer : public Behaviour {
public:
    Ref<RectTransform> startPos, endPos;
    float zOffset = -2;  // of the line, in the world

    void Start() override;
    void LateUpdate() override;  // when both have moved

private:
    Ref<LineRenderer> _line;

    BOOST_DESCRIBE_CLASS(CreateLinerenderer, (Behaviour), (startPos, endPos, zOffset), (), ())
};
