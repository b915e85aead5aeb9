/*
 * Start gives the line two points and sets its depth; LateUpdate then moves them to both ends in
 * every frame.
 */
#include "spare/match/aiming/create_linerenderer.h"
#include "base/register.h"
#include "engine/objects/object.h"

void CreateLinerenderer::Start() {
    _line = Get<LineRenderer>();
    _line->points.resize(2);
    const Vector3 place = object->Position();
    object->SetPosition({place.x, place.y, zOffset});
}

void CreateLinerenderer::LateUpdate() {
    // The points are in the line object's own space.
    _line->points[0] = object->ToLocal(startPos->object->Position());
    _line->points[1] = object->ToLocal(endPos->object->Position());
}

REGISTER(CreateLinerenderer);
