#pragma once
#include <string>
#include "engine/behaviour.h"
#include "engine/describe.h"
#include "engine/math/vector.h"

class Batch;

// Anything that can be seen. Drawn back to front: by sorting layer, then order, then place in the hierarchy.
class Drawable : public Behaviour {
public:
    int order = 0;

    Color GetColor() const { return _color; }
    virtual void SetColor(Color color) { _color = color; }
    float Alpha() const { return _color.a; }
    void SetAlpha(float alpha) { SetColor(_color.WithAlpha(alpha)); }

    const std::string& SortingLayer() const { return _sortingLayer; }
    void SetSortingLayer(std::string name);  // one of draw/sorting_layers.h, back to front

    virtual void Draw(Batch& batch) = 0;

    void OnEnable() override;
    void OnDisable() override;

protected:
    Color _color;
    std::string _sortingLayer = "Default";

    BOOST_DESCRIBE_CLASS(Drawable, (Behaviour), (order), (_color, _sortingLayer), ())
};
