#pragma once
#include "base/describe.h"
#include "base/math/vector.h"
#include "engine/draw/sorting_layers.h"
#include "engine/objects/behaviour.h"

class Batch;

// Anything that can be seen. Drawn back to front: by sorting layer, then order, then place in the hierarchy.
class Drawable : public Behaviour {
public:
    SortingLayer sortingLayer = SortingLayer::Default;
    int order = 0;

    Color GetColor() const { return _color; }
    virtual void SetColor(Color color) { _color = color; }
    float Alpha() const { return _color.a; }
    void SetAlpha(float alpha) { SetColor(_color.WithAlpha(alpha)); }

    virtual void Draw(Batch& batch) = 0;

    void OnEnable() override;
    void OnDisable() override;

protected:
    Color _color;

private:
    friend class DrawOrder;
    size_t _listed = 0;  // where the draw order keeps it

    BOOST_DESCRIBE_CLASS(Drawable, (Behaviour), (sortingLayer, order), (_color), ())
};
