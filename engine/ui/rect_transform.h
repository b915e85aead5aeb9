#pragma once
#include <array>
#include "base/describe.h"
#include "base/event.h"
#include "base/math/vector.h"
#include "engine/objects/behaviour.h"

class Canvas;
class CanvasGroup;
class Mask;

// The place and size of an object on a canvas, in canvas units. `object->Rect()` is the way to it.
//
// Anchors are fractions of the parent's rect. The anchored position leads from there to the pivot, and the
// size delta is what the size has beyond the span of the anchors: with both anchors in one point it is the
// size itself. All of it is always up to date: a change reaches the children inside the call. Scenes write it
// as the entry "rect", see engine/scenes/scene_file.h.
class RectTransform final : public Behaviour {
public:
    Vector2 AnchorMin() const { return _anchorMin; }
    Vector2 AnchorMax() const { return _anchorMax; }
    Vector2 Pivot() const { return _pivot; }
    Vector2 SizeDelta() const { return _sizeDelta; }
    Vector2 AnchoredPosition() const;
    // These keep the other four, and so may move or stretch the rect.
    void SetAnchors(Vector2 min, Vector2 max);
    void SetPivot(Vector2 pivot);
    void SetSizeDelta(Vector2 sizeDelta);
    void SetAnchoredPosition(Vector2 position);

    void SetSize(Vector2 size);  // the real one, whatever the anchors
    void SetWidth(float width) { SetSize({width, _size.y}); }
    void SetHeight(float height) { SetSize({_size.x, height}); }
    void Stretch(float left = 0, float bottom = 0, float right = 0, float top = 0);  // margins to the parent

    Vector2 Size() const { return _size; }
    float Width() const { return _size.x; }
    float Height() const { return _size.y; }
    // In its own space.
    Rect GetRect() const { return {-_pivot.x * _size.x, -_pivot.y * _size.y, _size.x, _size.y}; }

    // Lower left, upper left, upper right, lower right.
    std::array<Vector3, 4> WorldCorners() const;
    Vector3 WorldCenter() const;
    // The box around it in the space of one that lies above it, also while both are flattened.
    Rect RectIn(const RectTransform* above) const;
    bool Contains(Vector2 screenPoint) const;
    // False, and the point zero, when the rect is flattened.
    bool ScreenToLocal(Vector2 screenPoint, Vector2& local) const;
    bool WorldToLocal(Vector2 world, Vector2& local) const;

    RectTransform* Parent() const;
    Canvas* GetCanvas() const { return Find().canvas; }  // the nearest one
    Canvas* RootCanvas() const;
    CanvasGroup* Group() const { return Find().group; }  // the nearest enabled one
    Mask* GetMask() const { return Find().mask; }        // the nearest enabled one above

    Event<> onResized;

private:
    friend class Canvas;
    friend class CanvasGroup;
    friend class Mask;
    friend class Object;

    // What stands on this object or the nearest above it, looked up anew when the hierarchy has changed.
    struct Surroundings {
        Canvas* canvas = nullptr;
        CanvasGroup* group = nullptr;
        Mask* mask = nullptr;
        uint32_t seenHierarchy = 0;
    };

    Vector2 _anchorMin{0.5f, 0.5f}, _anchorMax{0.5f, 0.5f}, _pivot{0.5f, 0.5f};
    Vector2 _sizeDelta{100, 100};
    Vector2 _size{100, 100};
    Vector2 _anchor;  // where the anchored position begins, in the parent's space
    // As last set. When the object was moved otherwise, its place counts.
    Vector2 _anchoredPosition, _placedAt;

    Canvas* _ownCanvas = nullptr;  // the enabled ones on this object
    CanvasGroup* _ownGroup = nullptr;
    Mask* _ownMask = nullptr;
    mutable Surroundings _surroundings;

    const Surroundings& Find() const;
    Vector2 FindAnchor() const;
    void Place(Vector2 anchoredPosition);
    void Reshape(bool keepPlace = false);  // after a change of its own or of the parent
    void UpdateChildren();

    BOOST_DESCRIBE_CLASS(RectTransform, (Behaviour), (), (),
                         (_anchorMin, _anchorMax, _pivot, _sizeDelta, _size, _anchor, _anchoredPosition,
                          _placedAt))
};
