/*
 * Plays the Kit scene by touch, wheel and pointer and measures the outcome, largely in screen
 * pixels. Every test starts from a freshly loaded scene; objects are looked up by path, and drags
 * and taps start from the middle of where an object stands at that moment, then wait for the
 * movement to settle. Several tests watch a control and the page around it together, because both
 * could take the same drag.
 */
#include <gmock/gmock.h>
#include "engine/scenes/scene.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/event_system.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "engine/ui/toggle.h"
#include "tests/engine/ui_test.h"
#include "ui/framework/ui_popup.h"
#include "ui/framework/ui_tivane_menu.h"
#include "ui/kit/goods.h"
#include "ui/kit/lists.h"

using testing::ElementsAre;

namespace {
// The scene that shows every piece of the kit, on a screen of 540 x 960 pixels.
class Kit : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        Input::SetScreen(540, 960);
        // A failed assertion in SetUp keeps the test body from running, so a scene that does not
        // load never leads to lookups of its objects.
        ASSERT_TRUE(Scenes::Load("Kit"));
    }

    static Object* Find(const char* path) { return Scenes::FindObject(path); }
    static std::string TextOf(const char* path) { return Find(path)->Get<Text>()->GetText(); }
    static Rect PixelsOf(const char* path) {
        RectTransform* rect = Find(path)->Rect();
        // Corners 0 and 2 lie opposite each other, low and high, so two points give the whole
        // rectangle. Here y grows upwards.
        Vector2 low = rect->RootCanvas()->WorldToScreen(rect->WorldCorners()[0]);
        Vector2 high = rect->RootCanvas()->WorldToScreen(rect->WorldCorners()[2]);
        return {low.x, low.y, high.x - low.x, high.y - low.y};
    }
    // Pixels, from the middle of an object.
    void Drag(const char* path, Vector2 way, int frames = 40) {
        // Lets changes from the previous step reach the layout before the start point is measured.
        Frames(2);
        Vector2 from = PixelsOf(path).Center();
        for (int i = 0; i <= frames; ++i) {
            Input::FeedTouch(1, i ? TouchPhase::Moved : TouchPhase::Began,
                             from + way * (float(i) / float(frames)));
            Frames(1);
        }
        Input::FeedTouch(1, TouchPhase::Ended, from + way);
        Frames(45);
    }
    // A drag of no length: down, one move on the spot, up, and then the same 45 frames of rest.
    void Tap(const char* path) { Drag(path, {}, 1); }
    // Not rounded, so comparing it with a whole number also proves that the pages rest exactly
    // there.
    static float Page() { return UITivaneMenuGroup::NormalizedPosition() * 4; }
};
}  // namespace

TEST_F(Kit, ControlsCanBePlayedWithOnAPageThatTheBarOpens) {
    Tap("PageBar/Community");
    EXPECT_NEAR(PixelsOf("PageBar/Light").Center().x, PixelsOf("PageBar/Community").Center().x, 0.1f);
    auto* slider = Scenes::FindFirst<Slider>();
    float value = slider->Value();
    // Sideways, the same way that turns pages. The knob must take the drag, so the page is still 1
    // at the end.
    Drag("Slider/Area/Knob", {60, 0}, 5);
    EXPECT_GT(slider->Value(), value + 0.1f);
    Tap("Off");
    EXPECT_TRUE(Find("Off")->Get<Toggle>()->IsOn());
    EXPECT_EQ(Page(), 1);
}

TEST_F(Kit, AScrollBarFollowsItsListAndMovesIt) {
    Tap("PageBar/Leaderboards");
    auto* list = Find("List")->Get<ScrollRect>();
    float top = PixelsOf("List/ScrollBar/Thumb").y;
    Drag("List/View", {0, 30});
    // Pulling the list up by 30 pixels shows what lies further down, so the thumb moves down.
    EXPECT_LT(PixelsOf("List/ScrollBar/Thumb").y, top - 10);
    Drag("List/ScrollBar/Thumb", {0, -300});
    EXPECT_NEAR(list->NormalizedPosition().y, 0, 0.001f);

    for (size_t i = 2; i < list->content->object->Children().size(); ++i)
        list->content->object->Children()[i]->SetActive(false);
    Frames(2);
    EXPECT_EQ(Find("List/ScrollBar")->Get<CanvasGroup>()->Alpha(), 0) << "all of it is seen";
}

TEST_F(Kit, ASnapListRestsOnACardAndTellsWhich) {
    auto* list = Scenes::FindFirst<SnapList>();
    std::vector<int> told;
    list->onPageChanged.Add(list, [&](int page) { told.push_back(page); });
    Tap("PageBar/Shop");
    EXPECT_THAT(told, ElementsAre(0)) << "without having moved";
    // Distance or speed decides. 60 pixels in 60 frames fall back, 200 in 60 turn a card, and so
    // do 90 in only 4. A fast 250 still turns just one card, and 200 to the right on the first
    // card lead nowhere.
    struct Case {
        float way;
        int frames, page;
    } cases[] = {{-60, 60, 0}, {-200, 60, 1}, {-90, 4, 2}, {250, 3, 1}, {260, 60, 0}, {200, 4, 0}};
    for (auto [way, frames, page] : cases) {
        Drag("SnapList/View", {way, 0}, frames);
        EXPECT_EQ(told.back(), page) << way;
        // Cards are named from 1 while pages count from 0, and 270 is the middle of 540.
        EXPECT_NEAR(PixelsOf(Concat("SnapList/View/Content/", page + 1).c_str()).Center().x, 270, 0.5f)
            << way;
        // The page around the list stays at 3, even when the list is pulled beyond its first card.
        EXPECT_EQ(Page(), 3) << way;
    }
    told.clear();
    // Stops between two cards and tells nobody. GoTo then heads for the card that Page() gives,
    // and 3 is told exactly once although the screen changes its shape on the way.
    list->JumpTo(2.6f);
    Frames(30);
    EXPECT_THAT(told, ElementsAre());
    list->GoTo(list->Page());
    Input::SetScreen(768, 1024);
    Frames(60);
    EXPECT_THAT(told, ElementsAre(3));
    EXPECT_NEAR(PixelsOf("SnapList/View/Content/4").Center().x, 384, 0.5f);
}

TEST_F(Kit, ASwipeOnATouchpadTurnsOneCard) {
    auto* list = Scenes::FindFirst<SnapList>();
    Tap("PageBar/Shop");
    Input::FeedPointer(PixelsOf("SnapList/View").Center());
    struct Case {
        const char* swipe;
        float up, right;  // in its first frame
        int frames, page;
    } cases[] = {{"fingers up, gliding on", -0.4f, 0, 70, 1},
                 {"sideways", 0.1f, 0.4f, 20, 2},
                 {"back", 0, -0.4f, 20, 1},
                 {"hardly", 0, -0.1f, 2, 1},
                 {"a step of a wheel", 1, 0, 1, 0}};
    for (const Case& c : cases) {
        for (int frame = 0; frame < c.frames; ++frame) {
            // Lets the swipe fade as when gliding: over 70 frames it falls from the full -0.4 to a
            // seventieth of it, and all of that may turn only one card.
            const float share = 1 - float(frame) / float(c.frames);
            Input::FeedWheel(c.up * share, c.right * share);
            Frames(1);
        }
        // A pause without wheel input, so that the next case counts as a new swipe.
        Frames(20);
        EXPECT_EQ(list->Page(), c.page) << c.swipe;
    }
}

TEST_F(Kit, ATooltipStandsBesideWhatIsHeldAndOnTheScreen) {
    struct Case {
        const char* held;
        bool isAbove;
    } cases[] = {{"Faces/3", true}, {"Left/AvatarFrame", false}};
    for (auto [held, isAbove] : cases) {
        Frames(30);
        Rect target = PixelsOf(held);
        Input::FeedTouch(1, TouchPhase::Began, target.Center());
        Frames(70);
        Rect plate = PixelsOf("Tooltip/Plate");
        // As y grows upwards, a plate above has its lower edge higher than the target's upper
        // edge.
        EXPECT_TRUE(isAbove ? plate.y > target.y + target.height : plate.y + plate.height < target.y) << held;
        EXPECT_TRUE(plate.x > 0 && plate.x + plate.width < 540 && plate.y + plate.height < 960) << held;
        // Wherever the plate has to stand to fit on the screen, its tail must point at the middle
        // of the target.
        EXPECT_NEAR(PixelsOf("Tooltip/Tail").Center().x, target.Center().x, 1) << held;
        Input::FeedTouch(1, TouchPhase::Ended, target.Center());
    }
}

TEST_F(Kit, APriceButtonThatWaitsTakesNoSecondTap) {
    Tap("Content/Buy");
    Tap("Question/Window/Content/Yes");
    // The purchase is still under way, so this tap must open no question. The label is then
    // somewhere between 12,500 and 3,500; 60 frames later it has arrived, and the button works
    // again.
    Tap("Content/Buy");
    EXPECT_FALSE(UIPopupGroup::IsPopupOpen());
    EXPECT_THAT(TextOf("Coins/Label"), testing::Not(testing::AnyOf("12,500", "3,500"))) << "it is counting";
    Frames(60);
    EXPECT_EQ(TextOf("Coins/Label"), "3,500");
    Tap("Content/Buy");
    EXPECT_TRUE(UIPopupGroup::IsPopupOpen());
}

TEST_F(Kit, PopupsCoverTheBarsAndBackgroundsReachBeyondTheSafeArea) {
    Scenes::UnloadAll();
    // The area runs from 30 up to 910, which is 30 + 880. That leaves strips of 30 pixels below
    // and 50 above, which the bars avoid and the backgrounds fill.
    Input::SetSafeArea({0, 30, 540, 880});
    Scenes::Load("Kit");
    Frames(3);
    EXPECT_NEAR(PixelsOf("PageBar").y, 30, 0.1f);
    EXPECT_NEAR(PixelsOf("PageBar/Background").y, 0, 0.1f);
    Rect bar = PixelsOf("Hud/Bar"), page = PixelsOf("Goods/Background");
    EXPECT_NEAR(bar.y + bar.height, 910, 0.1f);
    EXPECT_NEAR(page.y, 0, 0.1f);
    EXPECT_NEAR(page.height, 960, 0.1f);

    Tap("Content/Buy");
    // Heights 5 and 955 lie outside the safe area, 60 and 890 inside it near its edges. The
    // topmost element must be the dimming one at all four.
    for (float y : {5.f, 60.f, 890.f, 955.f})
        EXPECT_EQ(EventSystem::ElementsUnder({100, y}).at(0)->name, "Dim") << y;
}

TEST_F(Kit, TheMainCameraClearsAgainWhenThePagesHaveGone) {
    Frames(1);
    EXPECT_FALSE(Camera::Main()->clears);
    Find("PageScene")->DestroyNow();
    // Checked with no frame in between, so the camera must be switched back during the destruction
    // itself.
    EXPECT_TRUE(Camera::Main()->clears);
}

TEST_F(Kit, TheMenuOfTheSmallestExampleCanBeLeft) {
    // The scene loaded by SetUp goes first, so that the paths below find objects of the example.
    Scenes::UnloadAll();
    Scenes::Load("Examples");
    Frames(2);
    Tap("Strip/Content/3/Content/Menu");
    EXPECT_FALSE(UIMenuGroup::IsTopMenuTivan());
    Tap("Active/Menu/Back");
    EXPECT_TRUE(UIMenuGroup::IsTopMenuTivan());
}
