#pragma once
#include "base/event.h"
#include "engine/draw/drawable.h"
#include "engine/draw/material.h"
#include "engine/draw/quads.h"

class RectTransform;
struct View;

// Anything that can be seen on a canvas. Its quads are kept until something changes that they depend on, so
// members may simply be set.
class Graphic : public Drawable {
public:
    bool raycastTarget = true;  // pointers meet it, and nothing behind it
    Ref<Material> material;

    // A second colour that the first is multiplied with: controls show their state with it. The fade runs in
    // real time.
    Color Tint() const;
    void FadeTint(Color tint, float seconds);

    // Raised with the finished shape, in the rect's own space. It may still be changed there.
    Event<Quads*> onMeshPopulated;

    RectTransform* GetRectTransform() const;
    float TotalAlpha() const;  // with the canvas groups above

    void Draw(Batch& batch) override;
    void OnEnable() override;

protected:
    // Fills in the shape, in the rect's own space and in this colour.
    virtual void Populate(Quads& quads, Color color, const View& view) = 0;
    // Whether members have changed that the shape depends on. Asked once a frame: remember what it was built
    // for, and compare.
    virtual bool HasChanged(const View& view) = 0;

private:
    // What the quads were built for.
    struct Shape {
        Color color;
        Vector2 size, pivot;
        uint32_t place = 0;
        const Material* material = nullptr;
        bool operator==(const Shape&) const = default;
    };
    Shape _shape;
    Quads _quads;  // in the world
    Vector2 _lowest, _highest;
    bool _isDirty = true;

    mutable Color _tint;
    Color _tintFrom, _tintTo;
    double _tintBegin = 0;
    float _tintSeconds = 0;

    void PlaceInWorld();

    BOOST_DESCRIBE_CLASS(Graphic, (Drawable), (raycastTarget, material), (), ())
};
