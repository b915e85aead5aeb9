#pragma once
#include "base/describe.h"
#include "engine/objects/behaviour.h"

class LayoutElement;
class Text;

// Makes a layout element as high as its text, and a margin.
class TextHeightLayout : public Behaviour {
public:
    Ref<::Text> Text;
    Ref<LayoutElement> Element;
    int BaseHeight = 0;  // canvas units beside the text's own
    bool DebugMode = false;

    void Recalculate();
    void Awake() override;
    void Start() override;

private:
    Routine RecalculateNextFrame();

    BOOST_DESCRIBE_CLASS(TextHeightLayout, (Behaviour), (Text, Element, BaseHeight, DebugMode), (), ())
};
