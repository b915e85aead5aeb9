/*
 * Checks how a rect is scaled into a container with its proportions kept, and what a pointer
 * reports for a tap on a button and for one beside it.
 */
#include "core/pointer_controller.h"
#include "engine/draw/sprite.h"
#include "engine/ui/image.h"
#include "spare/core/extensions/rect_transform_extensions.h"
#include "tests/engine/ui_test.h"

using RectExtensions = UiTest;

TEST_F(RectExtensions, FitIntoContainers) {
    RectTransform* rect = Add("rect", canvas, {200, 100}, {50, 50})->Rect();
    // The rect is twice as wide as high. 300.9 by 300 gives 300 by 150 in whole units, 500 by 100
    // is limited by its height, and 90 by 500 by its width.
    struct Case {
        Vector2 container, size;
    } cases[] = {{{300.9f, 300}, {300, 150}}, {{500, 100}, {200, 100}}, {{90, 500}, {90, 45}}};
    for (const Case& c : cases) {
        rect->SetSize({200, 100});
        ResizeToContainer(rect, {0, 0, c.container.x, c.container.y});
        EXPECT_EQ(rect->Size(), c.size);
        EXPECT_EQ(rect->AnchoredPosition(), Vector2());
    }
    Sprite tall;
    tall.size = {50, 100};
    auto* image = rect->object->Add<Image>();
    image->sprite = &tall;
    // With an image the 1:2 shape of its sprite counts, not that of the rect.
    ResizeToContainer(rect, {0, 0, 300, 300}, image);
    EXPECT_EQ(rect->Size(), (Vector2{150, 300}));
}

TEST_F(RectExtensions, PointersKnowWhatTheyHit) {
    auto* controller = Object::Create("Pointers")->Add<PointerController>();
    Object* button = Add("button", canvas, {200, 200});
    button->Add<Image>();
    Ref<Object> hit;
    controller->onPointerDown.Add(controller, [&](PointerController::Pointer* pointer) {
        hit = pointer->uiObjectsHit.empty() ? nullptr : pointer->uiObjectsHit[0].Get();
    });
    Tap({0, 0});
    EXPECT_EQ(hit, button);
    Tap({300, 0});
    // The callback must run for a miss too, or hit would still hold the button.
    EXPECT_EQ(hit, nullptr);
}
