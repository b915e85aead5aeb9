/*
 * Keeps the quads of a visible element and rebuilds them in Draw when its look, rect, place or
 * material differs from what they were built for. A rebuild lets the subclass fill in the shape,
 * then the mesh handlers change it, and last moves it into the world, where its bounds decide
 * whether it is drawn.
 */
#include "engine/ui/graphic.h"
#include <algorithm>
#include "base/register.h"
#include "engine/app/time.h"
#include "engine/draw/batch.h"
#include "engine/objects/object.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/rect_transform.h"

void Graphic::OnEnable() {
    Object* above = object->Parent();
    if (!object->Rect() && above && above->Rect()) object->Add<RectTransform>();
    _isDirty = true;
    Drawable::OnEnable();
}

RectTransform* Graphic::GetRectTransform() const { return object->Rect(); }

void Graphic::FadeTint(Color tint, float seconds) {
    // Starts from the colour last worked out, so a fade that interrupts another does not jump
    // back.
    _tintFrom = _tint;
    _tintTo = tint;
    _tintBegin = Time::SinceStart();
    _tintSeconds = seconds;
    if (seconds <= 0) _tint = tint;
}

Color Graphic::Tint() const {
    // Also keeps a fade of no length from dividing by zero. A quarter second into a fade of one
    // second the share is 0.25.
    if (_tint == _tintTo) return _tint;
    float share = float(Time::SinceStart() - _tintBegin) / _tintSeconds;
    _tint = share >= 1 ? _tintTo : Lerp(_tintFrom, _tintTo, share);
    return _tint;
}

float Graphic::TotalAlpha() const {
    const CanvasGroup* group = object->Rect() ? object->Rect()->Group() : nullptr;
    return _color.a * Tint().a * (group ? group->TotalAlpha() : 1);
}

void Graphic::Draw(Batch& batch) {
    Color color = (_color * Tint()).WithAlpha(TotalAlpha());
    if (color.a <= 0) return;
    const RectTransform* rect = object->Rect();
    Shape shape{color, rect ? rect->Size() : Vector2{}, rect ? rect->Pivot() : Vector2{},
                object->PlaceVersion(), material};
    // HasChanged stays first, because it also remembers the new state and || would otherwise skip
    // it.
    if (HasChanged(batch.GetView()) || _isDirty || shape != _shape) {
        _isDirty = false;
        _shape = shape;
        _quads.Clear();
        Populate(_quads, color, batch.GetView());
        if (onMeshPopulated.HasHandlers()) onMeshPopulated(&_quads);
        for (Quads::Run& run : _quads.runs) run.material = WithShader(material);
        PlaceInWorld();
    }
    if (!_quads.vertices.empty() && batch.Sees(_lowest, _highest)) batch.Add(_quads);
}

void Graphic::PlaceInWorld() {
    const Matrix& place = object->ToWorld();
    Vector2 x = place.x, y = place.y, origin = place.origin;
    _lowest = {1e9f, 1e9f};
    _highest = {-1e9f, -1e9f};
    // Overwrites the local positions, so it may run just once after each Populate.
    for (Quads::Vertex& vertex : _quads.vertices) {
        Vector2 at = origin + x * vertex.position.x + y * vertex.position.y;
        vertex.position = at;
        _lowest = {std::min(_lowest.x, at.x), std::min(_lowest.y, at.y)};
        _highest = {std::max(_highest.x, at.x), std::max(_highest.y, at.y)};
    }
}

REGISTER(Graphic);
