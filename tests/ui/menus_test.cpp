/*
 * Tests how menus, context panels and a swiped strip of pages share the screen. Small data models
 * and views are declared and registered here; a test passes a model to the static Open(), and the
 * view made for that model's type appears. Menus form a history whose last entry is in view, and
 * its changes go to the journal as a name and an index. The strip adds four pages to the same
 * group, driven by touches as well as by Open(). Views and fields are put in place before Begin()
 * starts the scene.
 */
#include "engine/ui/image.h"
#include "tests/ui/screens_test.h"
#include "ui/elements/interactable_element.h"
#include "ui/elements/pro_image.h"
#include "ui/framework/tivane_menu_scroll_rect.h"
#include "ui/framework/ui_context_panel.h"
#include "ui/framework/ui_menu.h"
#include "ui/framework/ui_popup.h"
#include "ui/framework/ui_tivane_menu.h"

namespace {
struct MapDM : UIMenuDM {
    BOOST_DESCRIBE_CLASS(MapDM, (UIMenuDM), (), (), ())
};
struct ResultDM : UIMenuDM {
    BOOST_DESCRIBE_CLASS(ResultDM, (UIMenuDM), (), (), ())
};
template <int index>
struct PageDM : UITivanMenuDM {
    // The same number as MenuIndex() of Page<index>, so that a model and its page agree.
    PageDM() { _menuIndex = index; }
    BOOST_DESCRIBE_CLASS(PageDM, (UITivanMenuDM), (), (), ())
};
template <class DM, class Kind = UIMenu>
class TestMenu : public ViewOf<DM, Kind> {
public:
    // Counts OnPrepare(), to tell a menu that is merely uncovered from one that is prepared anew.
    int prepared = 0;

private:
    void OnPrepare() override { ++prepared; }
    BOOST_DESCRIBE_CLASS(TestMenu, (Kind), (), (), ())
};
template <int index>
class Page : public TestMenu<PageDM<index>, UITivanMenu> {
    int MenuIndex() const override { return index; }
    BOOST_DESCRIBE_CLASS(Page, (UITivanMenu), (), (), ())
};

struct SkillTipDM : UIContextPanelDM {
    BOOST_DESCRIBE_CLASS(SkillTipDM, (UIContextPanelDM), (), (), ())
};
struct BoosterTipDM : UIContextPanelDM {
    BOOST_DESCRIBE_CLASS(BoosterTipDM, (UIContextPanelDM), (), (), ())
};
template <class DM>
class TestTip : public ViewOf<DM, UIContextPanel> {
    BOOST_DESCRIBE_CLASS(TestTip, (UIContextPanel), (), (), ())
};

// If the first Start() came as late as the opening of the menu, it would hide the menu that was
// just opened. So the scene has to start its menus first and switch them off after that.
class HidesItselfAtItsStart : public Behaviour {
public:
    void Start() override { object->SetActive(false); }
    BOOST_DESCRIBE_CLASS(HidesItselfAtItsStart, (Behaviour), (), (), ())
};
}  // namespace
REGISTER(HidesItselfAtItsStart);
REGISTER(MapDM);
REGISTER(ResultDM);
// An instance of a template is a type of its own and needs its own line, for the model here and
// for the page below.
REGISTER(PageDM<0>);
REGISTER(PageDM<1>);
REGISTER(PageDM<2>);
REGISTER(PageDM<3>);
REGISTER(TestMenu<MapDM>);
REGISTER(TestMenu<ResultDM>);
REGISTER(Page<0>);
REGISTER(Page<1>);
REGISTER(Page<2>);
REGISTER(Page<3>);
REGISTER(SkillTipDM);
REGISTER(BoosterTipDM);
REGISTER(TestTip<SkillTipDM>);
REGISTER(TestTip<BoosterTipDM>);

// SetUp() leaves Begin() to the tests and to derived fixtures, so that they can add to the scene
// first.
class Menus : public Screens {
protected:
    UIMenuGroup* group;
    TestMenu<MapDM>* map;
    TestMenu<ResultDM>* result;

    void SetUp() override {
        Screens::SetUp();
        // The index is the place in the history, from 0. When the last menu closes, dataModel is
        // null and the entry reads "none -1".
        UIMenuGroup::onMenuChanged.Add(canvas, [](UIMenuDM* dataModel, int index) {
            journal.push_back((dataModel ? std::string(NameOf(*TypeOfObject(*dataModel))) : "none") + " " +
                              std::to_string(index));
        });
        group = AddGroup<UIMenuGroup>("UI/MenuGroup");
        map = AddView<TestMenu<MapDM>>(group, "Map");
        result = AddView<TestMenu<ResultDM>>(group, "Result");
    }
};

TEST_F(Menus, StackAndUncoverEachOther) {
    Begin();
    EXPECT_TRUE(UIMenuGroup::Open(std::make_shared<MapDM>()));
    EXPECT_TRUE(UIMenuGroup::Open(std::make_shared<ResultDM>()));
    EXPECT_FALSE(map->object->IsActive());
    EXPECT_TRUE(result->object->IsActive());
    int prepared = map->prepared;

    // A covered menu cannot be closed: there is an error, the history stays, and the journal gets
    // no entry for it.
    map->Close();
    EXPECT_THAT(TakeErrors(), ElementsAre("[Map] is not the last Menu in history [ResultDM]"));
    result->Close();
    EXPECT_FALSE(result->object->IsActive());
    EXPECT_TRUE(map->object->IsActive());
    EXPECT_EQ(map->prepared, prepared);  // it is as it was
    map->Close();
    EXPECT_FALSE(UIMenuGroup::IsAnyMenuOpened());
    EXPECT_THAT(Journal(), ElementsAre("MapDM 0", "ResultDM 1", "MapDM 0", "none -1"));
}

TEST_F(Menus, StartWithTheirSceneAndThenRest) {
    map->object->Add<HidesItselfAtItsStart>();
    Begin();
    EXPECT_FALSE(result->object->IsActive());
    UIMenuGroup::Open(std::make_shared<MapDM>());
    // Two frames, so that a late Start() would have the time to hide the map.
    Frames(2);
    EXPECT_TRUE(map->object->IsActive());
}

TEST_F(Menus, CloseContextPanels) {
    auto* tips = AddGroup<UIContextPanelGroup>("UI/ContextPanelGroup");
    auto* skill = AddView<TestTip<SkillTipDM>>(tips);
    auto* booster = AddView<TestTip<BoosterTipDM>>(tips);
    Begin();
    auto open = [](auto dataModel) {
        return UIContextPanelGroup::Open(dataModel, [] { journal.push_back("open"); });
    };
    // The callback also comes when no panel is open, and when the panel is closing already.
    auto close = [] { UIContextPanelGroup::CloseAny([] { journal.push_back("closed"); }); };

    close();  // there is none
    open(std::make_shared<SkillTipDM>());
    EXPECT_TRUE(skill->object->IsActive());
    Frames(60);
    // The second panel waits until the first has gone, and its callback comes when it is its turn.
    open(std::make_shared<BoosterTipDM>());
    EXPECT_FALSE(booster->object->IsActive());  // one after the other
    Frames(60);
    EXPECT_FALSE(skill->object->IsActive());
    EXPECT_TRUE(booster->object->IsActive());
    EXPECT_THAT(Journal(), ElementsAre("closed", "open", "open"));

    // Opening a menu closes the panel as well. While that lasts, another panel is refused with
    // false and an error, and its callback does not come: the journal below has no "open".
    UIMenuGroup::Open(std::make_shared<MapDM>());
    close();  // it is closing already
    EXPECT_FALSE(open(std::make_shared<SkillTipDM>()));
    TakeErrors();
    Frames(60);
    EXPECT_FALSE(UIContextPanelGroup::CurrentContextPanel());
    EXPECT_FALSE(booster->object->IsActive());
    EXPECT_THAT(Journal(), ElementsAre("MapDM 0", "closed"));

    open(std::make_shared<SkillTipDM>());
    open(std::make_shared<BoosterTipDM>());
    // The booster is still waiting for the skill to leave. Closing has to drop the waiting panel
    // too, or it would appear after the close.
    close();  // the finger is gone before the second one came
    Frames(60);
    EXPECT_FALSE(booster->object->IsActive());

    open(std::make_shared<SkillTipDM>());
    // The current panel is reached through a static function, which must not hand out a panel of a
    // destroyed group.
    tips->object->DestroyNow();
    EXPECT_FALSE(UIContextPanelGroup::CurrentContextPanel());
}

// Four pages of a strip, 400 wide, in a menu group that has ordinary menus as well.
class Strip : public Menus {
protected:
    TivaneMenuScrollRect* strip;
    RectTransform* content;
    std::vector<Ref<RectTransform>> pages;

    void SetUp() override {
        Menus::SetUp();
        Object::Create("Pointers")->Add<PointerController>();
        auto* animation = group->object->Add<TivaneMenuAnimation>();
        pages = {AddView<Page<0>>(group)->RTransform(), AddView<Page<1>>(group)->RTransform(),
                 AddView<Page<2>>(group)->RTransform(), AddView<Page<3>>(group)->RTransform()};
        // In the order of the page indices, from left to right, so that GoToElement(3) means
        // pages[3]. Page 1 is the default: the strip starts there and CloseAll() leads back to it.
        Member<std::vector<Ref<RectTransform>>>(animation, "_elements") = pages;
        Member<Ref<RectTransform>>(animation, "_defaultElement") = pages[1];

        Object* view = Add("Strip", group->object, {400, 800});
        auto* catcher = view->Add<ProImage>();
        content = Add("Content", view, {400, 800})->Rect();
        content->SetPivot({0, 0.5f});
        content->SetAnchors({0, 0.5f}, {0, 0.5f});
        content->SetAnchoredPosition({0, 0});
        strip = view->Add<TivaneMenuScrollRect>();
        strip->content = content;
        strip->vertical = false;
        Member<Ref<TivaneMenuAnimation>>(strip, "_tivaneMenuAnimation") = animation;
        Member<Ref<Object>>(strip, "_activeRoot") = content->object;
        Member<Ref<ProImage>>(strip, "_inputCatcher") = catcher;
        Begin();
    }

    // The pages that can be seen through the strip's window.
    std::string Seen() {
        std::string seen;
        for (size_t i = 0; i < pages.size(); ++i) {
            Object* page = pages[i]->object;
            // The limit is a little less than the distance of a neighbour at rest, which is just
            // out of the window. A page can also be hidden by a scale of 0 while its object is
            // active. The indices are strung together, so "12" means that parts of pages 1 and 2
            // are in view.
            float distance = pages[i]->WorldCenter().x - strip->object->Rect()->WorldCenter().x;
            if (page->IsActive() && page->LocalScale().x > 0 && std::abs(distance) < 3.99f)
                seen += std::to_string(i);
        }
        return seen;
    }
    // Leaves the finger down, so the caller has to send Ended. The steps set the speed: -60 in 3
    // steps moves 20 at a time, -150 in 40 steps less than 4.
    void Drag(float way, int steps) {
        Touch(TouchPhase::Began, {0, 0});
        for (int i = 1; i <= steps; ++i) Touch(TouchPhase::Moved, {way * float(i) / float(steps), 0});
    }
};

TEST_F(Strip, FollowsTheFingerToANeighbour) {
    EXPECT_EQ(Seen(), "1");
    EXPECT_TRUE(UIMenuGroup::IsOpen(TypeOf<PageDM<1>>()));
    // A case starts on the page where the one before ended, so their order matters: they start on
    // 1, 1, 2, 1 and 0. A slow pull of 150 falls back, while 240 goes on to the neighbour. In the
    // last case there is no page on that side, so nothing comes into view beside page 0.
    struct Case {
        float way;
        const char *during, *after;
    } cases[] = {{-150, "12", "1"}, {-240, "12", "2"}, {240, "12", "1"}, {260, "01", "0"}, {240, "0", "0"}};
    for (auto [way, during, after] : cases) {
        Drag(way, 40);
        EXPECT_EQ(Seen(), during) << way;
        Touch(TouchPhase::Ended, {way, 0});
        EXPECT_TRUE(strip->IsSnapping());
        Frames(30);
        EXPECT_EQ(Seen(), after) << way;
        // Whichever page is in view, the content itself rests at 0 again, so that the next drag is
        // measured from there.
        EXPECT_EQ(content->AnchoredPosition().x, 0);
    }
    // This way is shorter than the 150 that fell back above; the speed is what carries it over.
    Drag(-60, 3);  // a quick swipe
    Touch(TouchPhase::Ended, {-60, 0});
    Frames(30);
    EXPECT_EQ(Seen(), "1");
}

TEST_F(Strip, ClicksNothingWhenItIsSwiped) {
    int clicks = 0;
    pages[1]->object->Add<Image>();
    pages[1]->object->Add<InteractableElement>()->pointerClick.Add(canvas, [&](auto...) { ++clicks; });
    // Press and release both land on page 1, 120 apart, and would count as a click if the strip
    // did not claim the touch.
    Touch(TouchPhase::Began, {60, 0});
    Input::FeedTouch(1, TouchPhase::Moved, OnScreen({-60, 0}));
    Touch(TouchPhase::Ended, {-60, 0});
    EXPECT_TRUE(strip->IsSnapping());
    EXPECT_EQ(clicks, 0);
}

TEST_F(Strip, GoesToThePageThatIsOpened) {
    UIMenuGroup::Open(std::make_shared<PageDM<3>>());
    Frames(3);
    // The strip slides from 1 to 3 by way of 2. During the slide another Open() is refused with an
    // error: the map does not cover the strip, and page 3 arrives as if nothing had been asked.
    EXPECT_EQ(Seen(), "12");  // past the one between
    UIMenuGroup::Open(std::make_shared<MapDM>());
    EXPECT_THAT(TakeErrors(), testing::Contains(testing::HasSubstr("still snapping")));
    Frames(30);
    EXPECT_EQ(Seen(), "3");
    EXPECT_THAT(Journal(), testing::Contains("PageDM<3> 0"));

    strip->GoToElement(3);  // it stays
    EXPECT_EQ(Seen(), "3");
}

TEST_F(Strip, ComesBackFromBelowOtherMenus) {
    UIMenuGroup::Open(std::make_shared<PageDM<2>>());
    Frames(30);
    UIMenuGroup::Open(std::make_shared<MapDM>());
    EXPECT_EQ(Seen(), "");
    map->Close();
    EXPECT_EQ(Seen(), "2");

    // A page goes to the bottom of the history, so opening one takes away the menus above it. The
    // strip shows page 0 without a single frame passing, and closing the result menu again is an
    // error.
    UIMenuGroup::Open(std::make_shared<MapDM>());
    UIMenuGroup::Open(std::make_shared<ResultDM>());
    UIMenuGroup::Open(std::make_shared<PageDM<0>>());
    EXPECT_EQ(Seen(), "0");
    EXPECT_FALSE(map->object->IsActive() || result->object->IsActive());
    result->Close();
    EXPECT_EQ(TakeErrors().size(), 1u);  // it is closed

    UIMenuGroup::Open(std::make_shared<MapDM>());
    // The strip is on page 0 here and moves to its default page; a second CloseAll() finds nothing
    // to change.
    group->CloseAll();
    Frames(30);
    EXPECT_EQ(Seen(), "1");  // the default page
    group->CloseAll();
    EXPECT_EQ(Seen(), "1");
}

TEST_F(Strip, ForgetsADragThatAMenuInterrupts) {
    // The finger may go up while the map covers the strip or after the strip has come back. Either
    // way the old drag is void: the later move to -160 must not pull page 2 into view, and the
    // release must not lead away from page 1.
    for (bool isReleasedFirst : {true, false}) {
        Drag(-150, 40);
        UIMenuGroup::Open(std::make_shared<MapDM>());
        if (isReleasedFirst) Touch(TouchPhase::Ended, {-150, 0});
        map->Close();
        if (!isReleasedFirst) {
            Touch(TouchPhase::Moved, {-160, 0});
            EXPECT_EQ(Seen(), "1");
            Touch(TouchPhase::Ended, {-160, 0});
        }
        Frames(30);
        EXPECT_EQ(Seen(), "1") << isReleasedFirst;
    }
}

TEST_F(Strip, LeavesPressesToTheMenuAboveIt) {
    int clicks = 0;
    map->object->Add<Image>();
    map->object->Add<InteractableElement>()->pointerClick.Add(canvas, [&](auto...) { ++clicks; });
    UIMenuGroup::Open(std::make_shared<MapDM>());
    // The strip's input catcher lies at the same place below the map and must not take this tap.
    Tap({0, 0});
    EXPECT_EQ(clicks, 1);
}
