/*
 * Loads the Gallery scene on a 540 x 960 screen and checks it by feeding touches and letting
 * frames pass. Tests name objects by path; the fixture turns a path into a point on the screen,
 * presses there and waits for the movement to settle before anything is read. The touch point is
 * shared between pressing and letting go, so a test can also look at the screen while the finger
 * is down. Model values come from the gallery object and are compared with what the controls show.
 */
#include "samples/gallery.h"
#include <cmath>
#include "engine/app/input.h"
#include "engine/scenes/scene.h"
#include "engine/ui/canvas.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text.h"
#include "tests/engine/engine_test.h"
#include "ui/elements/interactable_element.h"

// The gallery scene, played as a person would.
class GalleryTest : public EngineTest {
protected:
    Object* front;
    Gallery* gallery;

    void SetUp() override {
        EngineTest::SetUp();
        Input::SetScreen(540, 960);
        Scenes::Load("Gallery");
        gallery = Scenes::FindFirst<Gallery>();
        front = gallery->object->FindChild("Front/Screens");
        Frames(30);
    }
    // Paths begin at a page, or at what stands before the pages.
    Object* Find(const std::string& path) {
        // The front is searched first, so a path found there hides an equal one in the pages. A
        // path found in neither gives null, which IsSeen takes as not seen, while Press needs one
        // that exists.
        Object* found = front->FindChild(path);
        return found ? found : gallery->object->FindChild("Pages/Screens/Menu/" + path);
    }
    bool IsSeen(const std::string& path) { return Find(path) && Find(path)->IsActive(); }
    void Press(const std::string& path) {
        RectTransform* rect = Find(path)->Rect();
        // Kept for Release, which lifts the finger where it went down even if the object has moved
        // or closed since.
        _at = rect->RootCanvas()->WorldToScreen(rect->WorldCenter());
        Input::FeedTouch(1, TouchPhase::Began, _at);
        Frames(1);
    }
    void Release() {
        Input::FeedTouch(1, TouchPhase::Ended, _at);
        Frames(60);
    }
    void Tap(const std::string& path) {
        Press(path);
        Release();
    }
    void Drag(Vector2 from, Vector2 way, int frames = 30) {
        Input::FeedTouch(1, TouchPhase::Began, from);
        Frames(1);
        for (int i = 1; i <= frames; ++i) {
            // Equal steps that end exactly on from + way. The number of frames sets the speed: 90
            // pixels in 4 frames is 22.5 a frame, 400 in 30 only about 13.
            Input::FeedTouch(1, TouchPhase::Moved, from + way * (float(i) / float(frames)));
            Frames(1);
        }
        Input::FeedTouch(1, TouchPhase::Ended, from + way);
        Frames(60);
    }
    // Pages lie a quarter apart, so a position of 0.5 is page 2. Rounding absorbs a small
    // remainder of the movement.
    static int Page() { return int(std::lround(UITivaneMenuGroup::NormalizedPosition() * 4)); }

private:
    Vector2 _at;
};

TEST_F(GalleryTest, OpensPopupsAndMenusOverEachOther) {
    Tap("Page/Content/Buttons/Offer");
    EXPECT_TRUE(IsSeen("Popups/Active/Offer"));
    Tap("Popups/Active/Offer/Window/Content/Buy");
    EXPECT_FALSE(IsSeen("Popups/Active/Offer"));
    Tap("Popups/Active/Question/Window/Content/No");
    // Answering No brings back the offer that made way for the question.
    EXPECT_TRUE(IsSeen("Popups/Active/Offer"));
    Tap("Popups/Active/Offer/Window/Content/Buy");
    Tap("Popups/Active/Question/Window/Content/Yes");
    Frames(60);
    EXPECT_FALSE(UIPopupGroup::IsPopupOpen());

    Tap("Page/Content/Buttons/Map");
    Tap("Menus/Active/Map/Content/Mission");
    EXPECT_TRUE(IsSeen("Menus/Active/Mission"));
    Tap("Menus/Active/Mission/Back");
    Tap("Menus/Active/Map/Back");
    EXPECT_FALSE(UIMenuGroup::IsAnyMenuOpened());
}

TEST_F(GalleryTest, TellsMoreWhileAButtonIsHeld) {
    Press("Page/Content/Buttons/Tip");
    Frames(60);
    EXPECT_TRUE(IsSeen("ContextPanels/Active/Tip"));
    Release();
    EXPECT_FALSE(IsSeen("ContextPanels/Active/Tip"));
}

TEST_F(GalleryTest, SwipesPagesButNotFromAScrollingList) {
    Tap("Bar/Icons/0");
    ASSERT_EQ(Page(), 0);
    auto* content = gallery->object->FindInChildren<ScrollRectNested>()->content.Get();
    EXPECT_NEAR(content->AnchoredPosition().y, 0, 0.1f);  // as it was while its page was out of sight
    // Mostly upwards, so the list takes the drag and the page stays. The next drag goes mostly
    // sideways and turns the page.
    Drag({300, 300}, {20, 300});
    EXPECT_EQ(Page(), 0);
    EXPECT_GT(content->AnchoredPosition().y, 300);
    Drag({500, 400}, {-400, 30});
    EXPECT_EQ(Page(), 1);
    // Far shorter than the drag before, but quick, and that is enough to turn a page.
    Drag({500, 200}, {-90, 0}, 4);
    EXPECT_EQ(Page(), 2);

    Input::SetScreen(768, 1024);  // the window is pulled to another shape
    Frames(2);
    EXPECT_EQ(Page(), 2);
    Tap("Bar/Icons/3");
    EXPECT_EQ(Page(), 3);
}

TEST_F(GalleryTest, BindsItsControlsToOneModel) {
    Tap("Bar/Icons/1");
    gallery->SetPlayerName("Vindrax");
    EXPECT_EQ(Find("Page/Content/Panel/Greeting")->Get<Text>()->GetText(), "Hello Vindrax!");
    Tap("Page/Content/Panel/Toggle");
    EXPECT_FALSE(gallery->Music());
    Tap("Page/Content/Panel/Button");
    EXPECT_EQ(Find("Bar/Coins/Label")->Get<Text>()->GetText(), "<sprite=0> 1,250");
    auto* locked = Find("Page/Content/Locked")->Get<InteractableElement>();
    // One press leaves this control locked; the second, 70 frames later, unlocks it.
    EXPECT_FALSE(locked->Interactable());
    Frames(70);
    Tap("Page/Content/Panel/Button");
    EXPECT_TRUE(locked->Interactable());
}

TEST_F(GalleryTest, FollowsItsListAndTheLanguage) {
    Tap("Bar/Icons/0");
    Object* rows = Find("Page/Content/Panel/List/View/Content");
    Tap("Page/Content/Panel/Add");
    EXPECT_EQ(rows->Children().size(), 16u);
    Tap("Page/Content/Panel/Sort");
    // Compares the first row with the model's first player, so the rows must have been reordered
    // along with the list.
    EXPECT_EQ(rows->Children()[0]->FindChild("Text")->Get<Text>()->GetText(), gallery->Players[0]->Name);

    Tap("Bar/Icons/3");
    auto* sample = Find("Page/Content/Sample")->Get<Text>();
    std::string english = sample->GetText();
    Tap("Page/Content/Polish");
    EXPECT_NE(sample->GetText(), english);
    Tap("Page/Content/English");
    EXPECT_EQ(sample->GetText(), english);
}
