/*
 * Loads the scene "Kit" and works its slider, toggle and list by touches fed to the input, one
 * frame at a time. Drag finds an object by its path, and the tests then read the components'
 * values.
 */
#include "engine/scenes/scene.h"
#include "engine/ui/scroll_rect.h"
#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"
#include "tests/engine/ui_test.h"

namespace {
// The scene that shows every piece of the kit.
class Kit : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        Input::SetScreen(540, 960);
        // When this fails, GoogleTest skips the test's body, so the lookups there can rely on the
        // scene.
        ASSERT_TRUE(Scenes::Load("Kit"));
        Frames(2);
    }
    // Pixels, from the middle of an object.
    void Drag(const char* path, Vector2 way) {
        constexpr int steps = 5;
        // Taken once, so a knob that moves along does not bend the finger's way. A way of zero
        // makes it a tap.
        Vector2 from = Camera::Main()->WorldToScreen(Scenes::FindObject(path)->Rect()->WorldCenter());
        for (int step = 0; step <= steps; ++step) {
            Vector2 at = from + way * (float(step) / steps);
            Input::FeedTouch(1, step ? TouchPhase::Moved : TouchPhase::Began, at);
            Frames(1);
        }
        Input::FeedTouch(1, TouchPhase::Ended, from + way);
        Frames(2);
    }
};
}  // namespace

TEST_F(Kit, CanBePlayedWith) {
    auto* slider = Scenes::FindFirst<Slider>();
    float value = slider->Value();
    Drag("Slider/Area/Knob", {60, 0});
    EXPECT_GT(slider->Value(), value + 0.1f);

    Drag("Off", {});
    EXPECT_TRUE(Scenes::FindObject("Off")->Get<Toggle>()->IsOn());

    auto* list = Scenes::FindFirst<ScrollRect>();
    float top = list->content->AnchoredPosition().y;
    Drag("List/View", {0, 50});
    EXPECT_GT(list->content->AnchoredPosition().y, top + 40);
}
