/*
 * Exercises what is shown while the game waits or has something to tell: the loading screen, the
 * watch over slow loading steps, the throbber and the floating text. Most tests copy a template
 * onto the canvas, call the widget, let frames pass and read the objects back. Callbacks write
 * words into a shared journal, which Journal() hands over and empties, so a second check in one
 * test sees what came after the first.
 */
#include "engine/app/app.h"
#include "engine/motion/clip_player.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/text.h"
#include "tests/ui/screens_test.h"
#include "ui/framework/floating_text.h"
#include "ui/framework/loading_screen.h"
#include "ui/framework/loading_throbber.h"

namespace {
class Loading : public Screens {
protected:
    Object* AddTemplate(const char* path) { return Resources::Template(path)->Copy(canvas); }
};
}  // namespace

TEST_F(Loading, TheScreenFadesAndBlocksPresses) {
    // Show() must drop this callback and not keep it for the screen that is added next.
    LoadingScreen::Show(0.1f, [] { FAIL() << "there is no screen yet"; });
    auto* group = AddTemplate("UI/LoadingScreen")->Get<CanvasGroup>();
    LoadingScreen::Show(0.1f, [] { journal.push_back("covered"); });
    EXPECT_TRUE(group->blocksPointers);
    Frames(3);
    LoadingScreen::Hide(0);  // in its place
    EXPECT_EQ(group->Alpha(), 0);
    EXPECT_FALSE(group->blocksPointers);
    // If the fade of Show() still ran after Hide(0), alpha would rise again during these frames.
    // The callback of that Show() has come exactly once.
    Frames(10);
    EXPECT_EQ(group->Alpha(), 0);
    EXPECT_THAT(Journal(), ElementsAre("covered"));
    LoadingScreen::Show(0.1f);
    Frames(10);
    EXPECT_EQ(group->Alpha(), 1);
}

TEST_F(Loading, ASlowStepIsReported) {
    LoadingSentinel::onLoadingError.Add(canvas, [] { journal.push_back("error"); });
    LoadingSentinel sentinel(canvas->Get<Canvas>());
    sentinel.WaitFor("profile");
    Frames(10, 1);
    sentinel.WaitFor("shop");
    // 24 frames have passed by now, but 14 since "shop": a new step starts the count again. At 17
    // the error is there and names the step that is waited for.
    Frames(14, 1);
    EXPECT_THAT(Journal(), ElementsAre());
    Frames(3, 1);
    EXPECT_THAT(Journal(), ElementsAre("error"));
    EXPECT_THAT(TakeErrors(), ElementsAre("[LoadingSentinel] Waiting for shop"));
    sentinel.WaitFor("friends");
    sentinel.WaitFor("");
    Frames(20, 1);
}

TEST_F(Loading, TheThrobberStaysUntilAllConditionsHold) {
    Object* throbber = AddTemplate("UI/LoadingThrobber")->FindChild("Throbber");
    Frames(1);
    bool isBought = false, isOpen = false;
    // A condition that holds already calls back inside Show(), and the throbber stays off.
    GlobalLoadingThrobber::Show([] { return true; }, [] { journal.push_back("at once"); });
    EXPECT_FALSE(throbber->IsActive());

    GlobalLoadingThrobber::Show([&] { return isBought; },
                                [&] {
                                    // A callback may start another wait while finished ones are
                                    // being told. The new wait must not cost "told" its turn, and
                                    // it keeps the throbber up until isOpen.
                                    journal.push_back("bought");
                                    GlobalLoadingThrobber::Show([&] { return isOpen; },
                                                                [] { journal.push_back("opened"); });
                                });
    GlobalLoadingThrobber::Show([&] { return isBought; }, [] { journal.push_back("told"); });
    EXPECT_TRUE(throbber->IsActive());
    Frames(30);
    isBought = true;
    Frames(1);
    EXPECT_THAT(Journal(), ElementsAre("at once", "bought", "told"));
    Frames(60);
    EXPECT_TRUE(throbber->IsActive());
    isOpen = true;
    Frames(2);
    EXPECT_TRUE(throbber->IsActive());  // it fades
    Frames(30);
    EXPECT_FALSE(throbber->IsActive());
    EXPECT_THAT(Journal(), ElementsAre("opened"));
}

TEST_F(Loading, AFloatingTextReplacesTheOneBefore) {
    Object* floating = AddTemplate("UI/FloatingText")->FindChild("FloatingText");
    auto* text = floating->FindInChildren<Text>(true);
    FloatingTextController::Show("Not enough coins");
    EXPECT_TRUE(floating->IsActive());
    Frames(130);
    FloatingTextController::Show("No connection", {1, 0, 0, 1});
    // 260 frames are more than one text lasts, as 130 + 60 = 190 are enough to end the second one.
    // So the second Show() must have started the time anew.
    Frames(130);
    EXPECT_TRUE(floating->IsActive());
    EXPECT_EQ(text->GetText(), "No connection");
    EXPECT_EQ(text->GetColor(), (Color{1, 0, 0, 1}));
    Frames(60);
    EXPECT_FALSE(floating->IsActive());
}

TEST_F(Loading, AFloatingTextWaitsForWhoeverLooksAtAnotherWindow) {
    AddTemplate("UI/FloatingText");
    FloatingTextController::Show("No connection", {}, [] { journal.push_back("read"); });
    Frames(60);
    App::SetFocused(false);
    // Time without focus does not count for the text: it takes the 60 frames before and the 130
    // after to bring the callback.
    Frames(600);
    EXPECT_THAT(Journal(), ElementsAre());
    App::SetFocused(true);
    Frames(130);
    EXPECT_THAT(Journal(), ElementsAre("read"));
}

TEST_F(Loading, AWaitEndsWithItsScreen) {
    Object* throbber = AddTemplate("UI/LoadingThrobber")->FindChild("Throbber");
    Ref<Object> screen = Object::Create("Screen");
    auto tell = [] { journal.push_back("done"); };
    // Two ways to tie a wait to a screen: an owner given to Show(), and a Ref inside the
    // condition. Neither condition comes true while the screen lives, so it is the destruction
    // that ends both waits, without their callbacks.
    GlobalLoadingThrobber::Show(
        screen, [] { return false; }, tell);
    GlobalLoadingThrobber::Show([screen] { return !screen->IsActive(); }, tell);
    Frames(30);
    EXPECT_TRUE(throbber->IsActive());
    screen->DestroyNow();
    Frames(30);
    EXPECT_FALSE(throbber->IsActive());
    EXPECT_THAT(Journal(), ElementsAre());
}

TEST_F(Loading, ALongFloatingTextBreaksItsLinesAtOnce) {
    RectTransform* plate = AddTemplate("UI/FloatingText")->FindChild("FloatingText/Plate")->Rect();
    FloatingTextController::Show("No");
    Frames(1);
    Vector2 small = plate->Size();
    EXPECT_LT(small.x, 300);
    FloatingTextController::Show("There is no room for one more chest: open one of those that you have");
    // One frame has to do for the text, its line breaks and the plate around it. The plate must
    // grow in height, by more than 40 but to less than three times the small one, and stay
    // narrower than 1080.
    Frames(1);
    EXPECT_LT(plate->Width(), 1080);
    EXPECT_GT(plate->Height(), small.y + 40);
    EXPECT_LT(plate->Height(), 3 * small.y);
}
