/*
 * Fits root canvases to what their camera or the screen shows, draws their members and finds those
 * under a screen point. Enabled canvases stand in one shared list; LayOutNow fits each of them and
 * only then places the layouts. A canvas below another takes its camera and scale factor from the
 * root canvas. Draw walks _members forwards and FindUnder backwards, so what is drawn last is
 * found first.
 */
#include "engine/ui/canvas.h"
#include <algorithm>
#include <cmath>
#include "base/register.h"
#include "engine/app/input.h"
#include "engine/draw/batch.h"
#include "engine/objects/world.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/graphic.h"
#include "engine/ui/layout.h"
#include "engine/ui/mask.h"
#include "engine/ui/rect_transform.h"

namespace {
constexpr float worldUnit = 0.01f;  // of a canvas unit, when no camera says otherwise
// The enabled ones, in the order they were enabled.
std::vector<Canvas*> canvases;

const RectTransform* NearestRect(const Object* object) {
    while (object && !object->Rect()) object = object->Parent();
    return object ? object->Rect() : nullptr;
}
}  // namespace

const std::vector<Canvas*>& Canvas::All() { return canvases; }

void Canvas::Awake() {
    if (!object->Rect()) object->Add<RectTransform>();
    object->Rect()->_ownCanvas = this;
    World::HierarchyChanged();
    Fit();  // so that those below find their sizes in their own creation hooks
}

void Canvas::OnEnable() {
    // Awake has set it for the first time, but OnDisable clears it.
    object->Rect()->_ownCanvas = this;
    World::HierarchyChanged();
    canvases.push_back(this);
    Fit();
    SortingGroup::OnEnable();
}

void Canvas::OnDisable() {
    object->Rect()->_ownCanvas = nullptr;
    World::HierarchyChanged();
    std::erase(canvases, this);
    SortingGroup::OnDisable();
}

// Objects without a rect are skipped on the way up, so a canvas below plain objects alone is a
// root.
bool Canvas::IsRoot() const {
    const RectTransform* above = NearestRect(object->Parent());
    return !above || !above->GetCanvas();
}

Camera* Canvas::GetCamera() const {
    if (!IsRoot()) return object->Rect()->RootCanvas()->GetCamera();
    return camera ? camera.Get() : Camera::Main();
}

Rect Canvas::PixelRect() const {
    Camera* through = GetCamera();
    return through ? through->PixelRect()
                   : Rect{0, 0, float(Input::ScreenWidth()), float(Input::ScreenHeight())};
}

float Canvas::ScaleFactor() const {
    if (!IsRoot()) return object->Rect()->RootCanvas()->ScaleFactor();
    Rect pixels = PixelRect();
    // At least one pixel, so that the factor isn't 0: others divide by it, and log2 needs more
    // than 0.
    float across = std::max(pixels.width, 1.f) / reference.x;
    float along = std::max(pixels.height, 1.f) / reference.y;
    if (match < 0) return std::min(across, along);
    if (match == 0) return across;
    if (match >= 1) return along;
    // Blended as logarithms, so that halving and doubling cancel out: across 0.5, along 2 and
    // match 0.5 give -1 and 1, in the middle 0, and so the factor 1, not 1.25.
    return std::exp2(Lerp(std::log2(across), std::log2(along), match));
}

Vector2 Canvas::ScreenToWorld(Vector2 pixels) const {
    if (Camera* through = GetCamera()) return through->ScreenToWorld(pixels);
    // The middle of the screen is the root canvas's position. With a factor of 2, 100 pixels from
    // it are 50 canvas units, or 0.5 in the world.
    Vector2 offset = pixels - PixelRect().Center();
    return Vector2(object->Rect()->RootCanvas()->object->Position()) + offset * (worldUnit / ScaleFactor());
}

Vector2 Canvas::WorldToScreen(Vector2 world) const {
    if (Camera* through = GetCamera()) return through->WorldToScreen(world);
    Vector2 offset = world - Vector2(object->Rect()->RootCanvas()->object->Position());
    return PixelRect().Center() + offset * (ScaleFactor() / worldUnit);
}

// Fills what the camera sees, and follows it unless the canvas carries it.
void Canvas::Fit() {
    if (StandsAlone() != _isListedAlone) {
        _isListedAlone = !_isListedAlone;
        World::HierarchyChanged();  // it is drawn at another place now
    }
    if (!IsRoot()) return;
    Camera* through = GetCamera();
    Rect pixels = PixelRect();
    float factor = ScaleFactor();
    RectTransform* rect = object->Rect();
    rect->SetPivot({0.5f, 0.5f});
    rect->SetSizeDelta({pixels.width / factor, pixels.height / factor});

    // The size above was divided by the factor, so it is multiplied in here: the canvas covers the
    // same view whatever the factor is.
    float unit = through && through->GetView().pixel > 0 ? through->GetView().pixel * factor : worldUnit;
    if (object->LocalScale().x != unit) object->SetLocalScale({unit, unit, unit});
    if (!through) return;
    // Moving the canvas would move a camera on or below it as well, and the canvas would never
    // catch up.
    for (const Object* above = through->object; above; above = above->Parent())
        if (above == object) return;
    Vector3 place = object->Position(), wanted = through->object->Position();
    if (place.x != wanted.x || place.y != wanted.y) object->SetPosition({wanted.x, wanted.y, place.z});
    if (object->Angle() != through->object->Angle()) object->SetAngle(through->object->Angle());
}

void Canvas::LayOutNow() {
    for (size_t i = 0; i < canvases.size(); ++i) canvases[i]->Fit();
    LayoutGroup::PlaceAll();
}

void Canvas::FindUnder(Vector2 screenPoint, std::vector<Ref<Object>>& found) const {
    if (!takesPointers || !PixelRect().Contains(screenPoint)) return;
    Vector2 world = ScreenToWorld(screenPoint), local;
    for (size_t i = _members.size(); i-- > 0;) {
        const RectTransform* rect = _members[i]->object->Rect();
        if (!rect) continue;
        // A canvas within this one searches its own members, at its place in the order and whether
        // or not its own rect holds the point.
        if (auto* inner = dynamic_cast<Canvas*>(_members[i])) {
            inner->FindUnder(screenPoint, found);
            continue;
        }
        if (!rect->WorldToLocal(world, local) || !rect->GetRect().Contains(local)) continue;
        auto* graphic = dynamic_cast<Graphic*>(_members[i]);
        if (!graphic || !graphic->raycastTarget) continue;
        if (rect->GetMask() && !rect->GetMask()->Contains(world)) continue;
        if (rect->Group() && !rect->Group()->AllowsPointers()) continue;
        found.push_back(graphic->object);
    }
}

void Canvas::Draw(Batch& batch) {
    const View& view = batch.GetView();
    // Skips only views of another camera; a view or a canvas without a camera is drawn.
    if (view.camera && GetCamera() && view.camera != GetCamera()) return;
    const Canvas* root = object->Rect() ? object->Rect()->RootCanvas() : nullptr;
    int commonLayer = (root ? root : this)->object->layer;  // for all that names none of its own
    const Mask* clipping = nullptr;
    for (Drawable* member : _members) {
        const RectTransform* rect = NearestRect(member->object);
        const Mask* mask = rect->GetMask();
        if (mask != clipping) {
            clipping = mask;
            Rect pixels = mask ? mask->PixelsIn(batch) : Rect{};
            batch.Clip(mask ? &pixels : nullptr);
        }
        int layer = member->object->layer != 0 ? member->object->layer : commonLayer;
        // Tests the layer's bit: layer 5 needs 32 in view.layers.
        if (view.layers & 1u << layer) member->Draw(batch);
    }
    // What is drawn into the batch next must not be cut by the last mask.
    if (clipping) batch.Clip(nullptr);
}

REGISTER(Canvas);
