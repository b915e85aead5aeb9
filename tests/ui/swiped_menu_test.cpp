/*
 * Drags and swipes over a row of pages and checks where the camera stops, which page is current
 * and which pages are shown. The pages stay in place while the group moves the camera over them,
 * so a finger going left makes CameraX grow. SetUp builds the pages before the group and the group
 * before the scene begins. Drag leaves the finger down and Release lifts it and waits, so tests
 * can interfere between the two. Much of the group is reached through static functions, whose
 * state must not outlive it.
 */
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/slider.h"
#include "tests/ui/screens_test.h"
#include "ui/framework/loading_throbber.h"
#include "ui/framework/ui_popup.h"
#include "ui/framework/ui_tivane_menu.h"

namespace {
// The group tells pages apart by the type of their data model, so each page needs a type of its
// own; the index makes one per page.
template <int index>
struct MainPageDM : UITivanMenuDM {
    MainPageDM() { _menuIndex = index; }
    BOOST_DESCRIBE_CLASS(MainPageDM, (UITivanMenuDM), (), (), ())
};
template <int index>
class MainPage : public ViewOf<MainPageDM<index>, UITivanMenu> {
    int MenuIndex() const override { return index; }
    BOOST_DESCRIBE_CLASS(MainPage, (UITivanMenu), (), (), ())
};
struct SwipedOfferDM : UIPopupDM {
    BOOST_DESCRIBE_CLASS(SwipedOfferDM, (UIPopupDM), (), (), ())
};
class SwipedOffer : public ViewOf<SwipedOfferDM, UIPopup> {
    BOOST_DESCRIBE_CLASS(SwipedOffer, (UIPopup), (), (), ())
};
}  // namespace
// Every instantiation is a separate type and is registered on its own. The journal later shows
// such a name, as "MainPageDM<3>".
REGISTER(MainPageDM<0>);
REGISTER(MainPageDM<1>);
REGISTER(MainPageDM<2>);
REGISTER(MainPageDM<3>);
REGISTER(MainPageDM<4>);
REGISTER(MainPage<0>);
REGISTER(MainPage<1>);
REGISTER(MainPage<2>);
REGISTER(MainPage<3>);
REGISTER(MainPage<4>);
REGISTER(SwipedOfferDM);
REGISTER(SwipedOffer);

// Five pages of 1080 units, with the camera over the middle one.
class SwipedMenu : public Screens {
protected:
    UITivaneMenuGroup* group;
    std::vector<UITivanMenu*> pages;

    void SetUp() override {
        Screens::SetUp();
        Object::Create("Pointers")->Add<PointerController>();
        // As a child of the canvas the camera has a local x in the same units as the pages: 0 over
        // page 2, 1080 over page 3.
        camera->object->SetParent(canvas, false);
        canvas->Get<Canvas>()->camera = camera;
        Object* pagesObject = Add("Pages", screens, {1080, 1920});
        pages = {AddPage<0>(pagesObject), AddPage<1>(pagesObject), AddPage<2>(pagesObject),
                 AddPage<3>(pagesObject), AddPage<4>(pagesObject)};
        group = pagesObject->Add<UITivaneMenuGroup>();
        auto* popups = AddGroup<UIPopupGroup>("UI/PopupGroup");
        AddView<SwipedOffer>(popups);
        Begin();
        // Added after the scene has begun, so a page reported at the start doesn't get into the
        // journal.
        UITivaneMenuGroup::onMenuChanged.Add(group,
                                             [](const Type& type) { journal.emplace_back(NameOf(type)); });
    }
    // The drag state is static, so it is checked once the scene is gone, also for tests that
    // destroy the group in mid drag.
    void TearDown() override {
        Screens::TearDown();
        EXPECT_FALSE(UITivaneMenuGroup::IsDragging());
    }
    template <int index>
    UITivanMenu* AddPage(Object* parent) {
        // Page 0 lies at -2160, page 2 at 0 and page 4 at 2160.
        Object* page = Add("Page", parent, {1080, 1920}, {1080.0f * (index - 2), 0});
        page->Add<Image>();
        return page->Add<MainPage<index>>();
    }

    float CameraX() { return camera->object->LocalPosition().x; }
    // Compares the addresses of the type descriptions; -1 means that the current type belongs to
    // none of the pages.
    int Current() {
        for (int i = 0; i < 5; ++i)
            if (&pages[size_t(i)]->DataModelType() == group->CurrentMenuType()) return i;
        return -1;
    }
    // Slow enough to be no swipe.
    void Drag(float way) {
        Touch(TouchPhase::Began, {0, 0});
        for (int i = 1; i <= 40; ++i) Touch(TouchPhase::Moved, {way * float(i) / 40, 0});
    }
    // Thirty frames are half a second, enough for the camera to come to rest.
    void Release(float way) {
        Touch(TouchPhase::Ended, {way, 0});
        Frames(30);
    }
};

TEST_F(SwipedMenu, SlidesUnderTheFingerAndComesToRest) {
    // The cases build on each other, starting at page 2. 400 is less than half a page of 1080 and
    // falls back, 700 is more and moves on. The second -700 reaches the last page, the third has
    // nowhere to go, and 700 returns to page 3.
    struct Case {
        float way;
        int page;
    } cases[] = {{-400, 2}, {-700, 3}, {-700, 4}, {-700, 4}, {700, 3}};
    for (auto [way, page] : cases) {
        float from = CameraX();
        Drag(way);
        EXPECT_TRUE(UITivaneMenuGroup::IsDragging());
        // What the finger went before it was a drag doesn't count.
        EXPECT_NEAR(CameraX() - from, -way, std::abs(way) * 0.2f);
        // Even on the last page the camera has followed the finger past the end; the release
        // brings it back.
        Release(way);
        EXPECT_EQ(Current(), page) << way;
        EXPECT_NEAR(CameraX(), 1080 * (page - 2), 0.1f);
        EXPECT_NEAR(UITivaneMenuGroup::NormalizedPosition(), float(page) / 4, 0.001f);
    }
    // At rest the current page has a scale of 1 and the others 0; the bool i == 3 is compared as 1
    // or 0.
    for (int i = 0; i < 5; ++i) EXPECT_EQ(pages[size_t(i)]->object->LocalScale().x, i == 3) << i;
}

TEST_F(SwipedMenu, ChangesPagesAtAQuickSwipeWithoutAClick) {
    // The button lies under the finger for the whole swipe, so a click that wasn't suppressed
    // would appear in the journal.
    auto* button = Add("Button", pages[2]->object, {600, 600})->Add<Image>()->object->Add<Button>();
    button->onClick.Add(group, [] { journal.push_back("click"); });
    Touch(TouchPhase::Began, {0, 0});
    // 90 units are far less than half a page, so it is the speed that turns the page here.
    Touch(TouchPhase::Moved, {-60, 0});
    Release(-90);
    EXPECT_EQ(Current(), 3);
    EXPECT_THAT(Journal(), ElementsAre("MainPageDM<3>"));

    pages[3]->object->tag = "OutgameControlPanel";  // no drags here, but swipes
    Drag(300);
    EXPECT_FALSE(UITivaneMenuGroup::IsDragging());
    Release(300);
    // The slow way of 300 is neither a drag nor a swipe, so the camera is still over page 3.
    EXPECT_NEAR(CameraX(), 1080, 0.1f);
}

TEST_F(SwipedMenu, ComesToRestWhenAPopupInterrupts) {
    Drag(-700);
    UIPopupGroup::Open(std::make_shared<SwipedOfferDM>());
    float x = CameraX();
    Touch(TouchPhase::Moved, {-900, 0});
    // The popup ends the drag at once: further movement of the same finger is ignored, and the
    // camera goes to the page nearest to where it was, page 3.
    EXPECT_EQ(CameraX(), x);
    Release(-900);
    EXPECT_FALSE(UITivaneMenuGroup::IsDragging());
    EXPECT_NEAR(CameraX(), 1080, 0.1f);
    Drag(-500);  // the popup is still there
    Release(-500);
    EXPECT_NEAR(CameraX(), 1080, 0.1f);

    UIPopupGroup::CloseAll();
    Drag(500);
    group->object->DestroyNow();  // TearDown looks at what is left
    Touch(TouchPhase::Ended, {500, 0});
}

TEST_F(SwipedMenu, OpensPagesByTheirDataModels) {
    EXPECT_TRUE(UITivaneMenuGroup::Open(std::make_shared<MainPageDM<0>>()));
    EXPECT_FALSE(UITivaneMenuGroup::Open(std::make_shared<MainPageDM<4>>()));  // it is on its way
    Frames(5);
    // Page 1 lies between the start and the target, so it must be visible while the camera crosses
    // it.
    EXPECT_EQ(pages[1]->object->LocalScale().x, 1);  // passes by
    Frames(30);
    EXPECT_EQ(Current(), 0);
    EXPECT_EQ(CameraX(), -2160);
    group->object->DestroyNow();
    // With no group left Open fails; both refusals together leave a single error.
    EXPECT_FALSE(UITivaneMenuGroup::Open(std::make_shared<MainPageDM<4>>()));
    EXPECT_EQ(TakeErrors().size(), 1u);
}

TEST_F(SwipedMenu, ShowsThePageThatALongDragEndsOn) {
    // One drag crosses two pages: page 4 at 2160 is the nearest to 2400 and has to be visible
    // before the finger is lifted.
    Drag(-2400);
    EXPECT_EQ(pages[4]->object->LocalScale().x, 1);
    Release(-2400);
    EXPECT_EQ(Current(), 4);
    for (int i = 0; i < 5; ++i) EXPECT_EQ(pages[size_t(i)]->object->LocalScale().x, i == 4) << i;
}

TEST_F(SwipedMenu, StandsStillUnderTheThrobberASliderAndASidewaysList) {
    // Tries both ways of turning a page, a slow drag past the middle and a quick swipe, and
    // expects page 2 to stay.
    auto expectStill = [&](const char* under) {
        Drag(-700);
        EXPECT_EQ(CameraX(), 0) << under;
        Release(-700);
        Touch(TouchPhase::Began, {0, 0});  // and a quick swipe
        Release(-90);
        EXPECT_EQ(Current(), 2) << under;
    };
    Object* throbber = Resources::Template("UI/LoadingThrobber")->Copy(canvas);
    GlobalLoadingThrobber::Show([] { return false; });
    expectStill("throbber");
    throbber->DestroyNow();

    Object* slider = Resources::Template("UI/Slider")->Copy(pages[2]->object);
    expectStill("slider");
    slider->DestroyNow();

    Object* list = Add("List", pages[2]->object, {800, 300});
    list->Add<Image>();
    // The content is wider than its list, so the list has room to scroll sideways and takes the
    // touch from the menu.
    list->Add<ScrollRect>()->content = Add("Content", list, {3000, 300})->Rect();
    expectStill("list");
}

TEST_F(SwipedMenu, HiddenInMidDragComesBackAtRest) {
    Object* block = Add("Block", canvas, {1080, 1920});
    // The block is normally set by the scene, so it goes in by the member's name. It is active
    // during a drag.
    Member<Ref<Object>>(group, "_scrollBlock") = block;
    Drag(-400);
    EXPECT_TRUE(block->IsActive());
    UITivaneMenuGroup::SetVisible(false);
    // The finger is lifted while the menu is hidden, so the menu must have ended the drag without
    // relying on this touch.
    Release(-400);
    UITivaneMenuGroup::SetVisible(true);
    EXPECT_FALSE(block->IsActive());
    EXPECT_EQ(CameraX(), 0);
}

TEST_F(SwipedMenu, ASecondFingerOnThePageBarLeavesTheDragAlone) {
    // The bar spans the width of all the pages, so the second finger lands on it wherever the
    // camera has been dragged.
    Object* bar = Add("Bar", canvas, {5 * 1080, 200}, {0, -800});
    bar->Add<Image>();
    bar->tag = "OutgameControlPanel";
    Drag(-700);
    float dragged = CameraX();
    Touch(TouchPhase::Began, {0, -800}, 2);
    for (int i = 1; i <= 40; ++i) Touch(TouchPhase::Moved, {5.f * float(i), -800}, 2);
    EXPECT_EQ(CameraX(), dragged);
    // The first finger alone decides: its 700 units turn the page while the second is still down.
    Release(-700);
    Touch(TouchPhase::Ended, {200, -800}, 2);
    EXPECT_EQ(Current(), 3);
    EXPECT_EQ(CameraX(), 1080);
}

TEST_F(SwipedMenu, FindsItsPageWhenTheWindowChangesDuringASnap) {
    // Stretched pages follow the group's width, so their positions change with it.
    for (UITivanMenu* page : pages) page->RTransform()->Stretch();
    group->RTransform()->SetWidth(1000);
    UITivaneMenuGroup::Open(std::make_shared<MainPageDM<4>>());
    Frames(5);
    group->RTransform()->SetWidth(1440);
    Frames(30);
    // Two pages from the middle at the new width, 2 * 1440; the target at the old width would have
    // been 2000.
    EXPECT_EQ(CameraX(), 2880);
}

TEST_F(SwipedMenu, LeavesATutorialBehindWhenItIsLoadedAgain) {
    UITivaneMenuGroup::SetInTutorial(true);
    Drag(-700);
    Release(-700);
    EXPECT_EQ(Current(), 2);

    // Both are fetched before the group is destroyed, as they can't be read from it afterwards.
    Object* pagesObject = group->object;
    UISceneController* scene = group->Parent();
    Object::Destroy(group);
    Frames(1);
    group = pagesObject->Add<UITivaneMenuGroup>();
    // The scene began long ago, so the new group is initialised by hand.
    group->Init(scene);
    Drag(-700);
    Release(-700);
    EXPECT_EQ(Current(), 3);
}
