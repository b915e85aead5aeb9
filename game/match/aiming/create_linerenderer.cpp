/*
 * Stretches a line between two other objects, whose places it converts to its own local space late
 * in the frame.
 */
#include "match/aiming/create_linerenderer.h"
#include "engine/objects/object.h"
#include "base/register.h"

void CreateLinerenderer::Start() {
    _line = Get<LineRenderer>();
    _line->points.resize(2);
}

void CreateLinerenderer::LateUpdate() {
    _line->points[0] = object->ToLocal(startPos->object->Position());
    _line->points[1] = object->ToLocal(endPos->object->Position());
}

REGISTER(CreateLinerenderer);
