/*
 * Keeps a layout element's preferred height at the text's preferred height plus a margin,
 * recalculated at layout and size changes and one frame after the start.
 */
#include "spare/ui/widgets/text_height_layout.h"
#include "base/register.h"
#include "engine/ui/layout.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text.h"

void TextHeightLayout::Awake() {
    Text->onLayoutChanged.Add(this, &TextHeightLayout::Recalculate);
    Text->GetRectTransform()->onResized.Add(this, &TextHeightLayout::Recalculate);  // lines break elsewhere
}

void TextHeightLayout::Start() { StartRoutine(RecalculateNextFrame()); }

Routine TextHeightLayout::RecalculateNextFrame() {
    co_await NextFrame{};
    Recalculate();
}

void TextHeightLayout::Recalculate() {
    // A text 40 high with a BaseHeight of 12 makes 52.
    float height = Text->PreferredSize().y;
    Element->preferredHeight = height + float(BaseHeight);
    if (DebugMode) LogInfo(BaseHeight, " ", height);
}

REGISTER(TextHeightLayout);
