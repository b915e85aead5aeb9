#pragma once
#include "base/describe.h"
#include "engine/objects/behaviour.h"

class ClashOfTrans;
class CurrencyAnimation;
class ExplosionGlow;
class FastLUTPostprocess;
class GrayscaleHelper;
class GUIGridContent;
class SceneDissolvePostprocess;
class Text;

// Plays all animated widgets in turn, to look at: ./run --scene Widgets
class WidgetGallery : public Behaviour {
public:
    void Start() override;

private:
    Ref<CurrencyAnimation> _coins;
    Ref<Text> _from, _to;
    Ref<ExplosionGlow> _glow;
    Ref<GrayscaleHelper> _gray;
    Ref<GUIGridContent> _grid;
    Ref<Object> _cell;  // what the grid is filled with
    Ref<ClashOfTrans> _clash;
    Ref<FastLUTPostprocess> _grading;
    Ref<SceneDissolvePostprocess> _dissolve;

    Routine Play();
    void FillGrid(int count);

    BOOST_DESCRIBE_CLASS(WidgetGallery, (Behaviour), (), (),
                         (_coins, _from, _to, _glow, _gray, _grid, _cell, _clash, _grading, _dissolve))
};
