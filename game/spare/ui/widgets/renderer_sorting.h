#pragma once
#include "engine/draw/drawable.h"

// Give a renderer its place in the drawing order.

// By the layer's number, for the renderer on the same object.
class SortInLayer : public Behaviour {
public:
    void SetLayer();
    void Awake() override { SetLayer(); }

private:
    int _sortingLayer = int(SortingLayer::Default);
    int _orederInLayer = 0;

    BOOST_DESCRIBE_CLASS(SortInLayer, (Behaviour), (SetLayer), (), (_sortingLayer, _orederInLayer))
};

// By the layer's name, for any renderer.
class SetMeshRendererSortingLayer : public Behaviour {
public:
    Ref<Drawable> renderer;
    SortingLayer sortingLayerName = SortingLayer::Default;
    int sortingOrder = 0;

    void Start() override;

    BOOST_DESCRIBE_CLASS(SetMeshRendererSortingLayer, (Behaviour), (renderer, sortingLayerName, sortingOrder),
                         (), ())
};
