/*
 * Checks how popups open, cover one another, leave and return, by driving one popup group frame by
 * frame. A test opens a popup by handing over a data model, and the group shows the view made for
 * that model's class. What has been asked for changes at once, but what is on screen follows only
 * as the animations run, so the tests compare both after chosen numbers of frames. Callbacks,
 * group events and the views themselves write to one shared journal, which shows their order.
 * Reading the journal also empties it, so each expectation lists only what happened since the last
 * reading.
 */
#include <random>
#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/event_system.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "tests/ui/screens_test.h"
#include "ui/binding/text_binder.h"
#include "ui/framework/loading_throbber.h"
#include "ui/framework/ui_popup.h"
#include "ui/framework/vidaz_settings.h"
#include "ui/framework/view_context.h"

namespace {
struct FirstDM : UIPopupDM {
    std::string name = "First";
    BOOST_DESCRIBE_CLASS(FirstDM, (UIPopupDM), (name), (), ())
};
// Derives from FirstDM so that a search by exact class and one that accepts a base give different
// answers.
struct SecondDM : FirstDM {
    SecondDM() { name = "Second"; }
    BOOST_DESCRIBE_CLASS(SecondDM, (FirstDM), (), (), ())
};
struct ThirdDM : UIPopupDM {
    BOOST_DESCRIBE_CLASS(ThirdDM, (UIPopupDM), (), (), ())
};
struct OtherDM : UIPopupDM {
    BOOST_DESCRIBE_CLASS(OtherDM, (UIPopupDM), (), (), ())
};

// The popups are not members of the fixture, so they reach its journal through this pointer, which
// SetUp sets before it adds a view. Inside the fixture the plain name journal finds the inherited
// member instead.
std::vector<std::string>* journal;

// Stands in for a real popup and records what the group does to it. One class per data model lets
// the group choose between the views by type.
template <class DM>
class TestPopup : public ViewOf<DM, UIPopup> {
public:
    // Makes the popup call Close from its own OnUpdateView, that is, while the group is still busy
    // showing it.
    bool closesItself = false;
    int timesSeen = 0;

private:
    // Names the class the view was made for, not that of the model it holds at the moment.
    void Note(const char* what) { journal->push_back(std::string(NameOf(TypeOf<DM>())) + what); }
    void OnUpdateView() override {
        if (closesItself) this->Close();
    }
    void OnSeen() override { ++timesSeen; }
    // Runs both when another popup covers this one and when it is closed for good; only IsCovered
    // tells the two apart.
    void OnCloseEnd() override { Note(this->IsCovered() ? " covered" : " closed"); }
    BOOST_DESCRIBE_CLASS(TestPopup, (UIPopup), (), (), ())
};

struct GreetingDM : UIPopupDM {
    std::string name;
    BOOST_DESCRIBE_CLASS(GreetingDM, (UIPopupDM), (), (), ())
};
class Greeting : public ViewOf<GreetingDM, UIPopup> {
public:
    // Described under its name so that a text binder can find it; it reads the model afresh on
    // each call, so it follows a change of data model.
    std::string Name() const { return DataModel()->name; }
    BOOST_DESCRIBE_CLASS(Greeting, (UIPopup), (Name), (), ())
};
}  // namespace
REGISTER(GreetingDM);
REGISTER(Greeting);
REGISTER(FirstDM);
REGISTER(SecondDM);
REGISTER(ThirdDM);
REGISTER(OtherDM);
REGISTER(TestPopup<FirstDM>);
REGISTER(TestPopup<SecondDM>);
REGISTER(TestPopup<ThirdDM>);
REGISTER(TestPopup<OtherDM>);

class Popups : public Screens {
protected:
    UIPopupGroup* group;
    TestPopup<FirstDM>* first;
    TestPopup<SecondDM>* second;
    TestPopup<ThirdDM>* third;
    Greeting* greeting;

    void SetUp() override {
        Screens::SetUp();
        ::journal = &journal;
        group = AddGroup<UIPopupGroup>("UI/PopupGroup");
        first = AddView<TestPopup<FirstDM>>(group);
        second = AddView<TestPopup<SecondDM>>(group);
        third = AddView<TestPopup<ThirdDM>>(group);
        greeting = AddView<Greeting>(group);
        Begin();
    }
    void TearDown() override {
        // The events are static and outlive the fixture, so handlers left in them would still run
        // in the next test.
        UIPopupGroup::onPopupOpened.Clear();
        UIPopupGroup::onPopupClosed.Clear();
        Screens::TearDown();
        // The record of open popups is static too; it must be empty once the screens are gone, or
        // the next test would start with a popup open.
        EXPECT_FALSE(UIPopupGroup::IsPopupOpen());
    }

    // Opens a popup with a fresh model and notes "open" when its show ends. The model is returned
    // so that a test can tell two openings of the same class apart by their pointers.
    template <class DM>
    static std::shared_ptr<DM> Open() {
        auto dataModel = std::make_shared<DM>();
        EXPECT_TRUE(UIPopupGroup::Open(dataModel, [] { journal.push_back("open"); }));
        return dataModel;
    }
    CanvasGroup* Dim() { return group->object->FindChild("Dim")->Get<CanvasGroup>(); }
    // The names of the data models that are seen.
    std::vector<std::string> Seen() {
        // The views stay under the group all the time, so this relies on the search passing over
        // inactive ones. It names the model's real class, not the class the view was made for.
        std::vector<std::string> seen;
        for (auto* popup : group->FindAllInChildren<UIPopup>())
            seen.emplace_back(NameOf(*TypeOfObject(*popup->DataModel())));
        return seen;
    }
};

TEST_F(Popups, OneCoversTheOtherAndLeavesItAgain) {
    UIPopupGroup::onPopupOpened.Add(
        group, [](const Type& type) { journal.push_back("+" + std::string(NameOf(type))); });
    UIPopupGroup::onPopupClosed.Add(
        group, [](const Type& type) { journal.push_back("-" + std::string(NameOf(type))); });
    Open<FirstDM>();
    EXPECT_THAT(Seen(), ElementsAre("FirstDM"));
    Frames(60);
    EXPECT_THAT(Journal(), ElementsAre("+FirstDM", "open"));

    Open<ThirdDM>();
    EXPECT_THAT(Seen(), ElementsAre("FirstDM"));  // it leaves first
    Frames(60);
    EXPECT_THAT(Seen(), ElementsAre("ThirdDM"));
    // The covered popup finishes leaving before the new one is announced, and the callback of the
    // new show comes last.
    EXPECT_THAT(Journal(), ElementsAre("FirstDM covered", "+ThirdDM", "-FirstDM", "open"));

    UIPopupGroup::Close(TypeOf<ThirdDM>(), [] { journal.push_back("done"); });
    // The popup below counts as open as soon as the close is asked for, although ThirdDM is still
    // leaving the screen.
    EXPECT_TRUE(UIPopupGroup::IsPopupOpen(TypeOf<FirstDM>()));
    Frames(60);
    EXPECT_THAT(Seen(), ElementsAre("FirstDM"));
    // There is no second "open": the callback belonged to the first showing and does not run again
    // when the popup returns.
    EXPECT_THAT(Journal(), ElementsAre("ThirdDM closed", "done", "+FirstDM", "-ThirdDM"));
}

// The menu opens all its prompts at once.
TEST_F(Popups, ThatAreCoveredInTheirFirstFrameDontFlashUp) {
    // No frame passes between the two calls, so nobody has seen the first popup and it needs no
    // time to leave. In the test above, 60 frames had passed and ThirdDM had to wait.
    Open<FirstDM>();
    Open<ThirdDM>();
    EXPECT_THAT(Seen(), ElementsAre("ThirdDM"));
    third->Close();
    Frames(60);
    EXPECT_THAT(Seen(), ElementsAre("FirstDM"));
}

TEST_F(Popups, AreFoundByTheClassOfTheirDataModel) {
    Open<SecondDM>();  // exactly fits the second popup, though the first could show it as well
    EXPECT_TRUE(second->object->IsActive());
    // IsPopupOpen wants the exact class, whereas Close below also accepts a base of the current
    // model's class.
    EXPECT_FALSE(UIPopupGroup::IsPopupOpen(TypeOf<FirstDM>()));
    UIPopupGroup::Close(TypeOf<FirstDM>());  // a base will do
    Frames(60);
    EXPECT_THAT(Seen(), ElementsAre());
    EXPECT_TRUE(UIPopupGroup::IsPopupAvailable(TypeOf<ThirdDM>()));
    EXPECT_FALSE(UIPopupGroup::IsPopupAvailable(TypeOf<UIPopupDM>()));

    Open<FirstDM>();
    // Asking to close a popup that is not the current one logs an error and leaves the current one
    // open.
    UIPopupGroup::Close(TypeOf<ThirdDM>());
    EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("[ThirdDM] have to be the Current popup")));
    EXPECT_TRUE(UIPopupGroup::IsPopupOpen());
}

TEST_F(Popups, ThatAreClosedBeforeTheyCameNeverAppear) {
    Open<FirstDM>();
    Frames(60);
    Journal();
    Open<ThirdDM>();
    third->Close();  // the first is still leaving
    Frames(60);
    EXPECT_THAT(Seen(), ElementsAre("FirstDM"));
    // ThirdDM leaves no entry, neither "open" nor "closed", because its view was never shown.
    EXPECT_THAT(Journal(), ElementsAre("FirstDM covered"));

    // FirstDM has to leave first, so SecondDM is still waiting when ThirdDM covers it. It keeps
    // its place in the history and appears once ThirdDM has closed.
    Open<SecondDM>();
    Open<ThirdDM>();  // covers one that nobody has seen yet
    Frames(60);
    EXPECT_THAT(Seen(), ElementsAre("ThirdDM"));
    third->Close();
    Frames(60);
    EXPECT_THAT(Seen(), ElementsAre("SecondDM"));
}

TEST_F(Popups, MayCloseThemselvesAsSoonAsTheyAreShown) {
    Open<FirstDM>();
    Frames(60);
    third->closesItself = true;
    Open<ThirdDM>();
    // Leaves time for FirstDM to go, for ThirdDM to come and close itself, and for FirstDM to
    // return.
    Frames(90);
    EXPECT_THAT(Seen(), ElementsAre("FirstDM"));
}

TEST_F(Popups, ReopenedWhileLeavingStayOnScreen) {
    Open<FirstDM>();
    Frames(60);
    first->Close();
    Frames(3);
    auto again = Open<FirstDM>();
    Frames(60);
    EXPECT_THAT(Seen(), ElementsAre("FirstDM"));
    EXPECT_EQ(first->DataModel(), again.get());
    // The close was cut off after three frames, so the scale must not stay where that animation
    // had brought it.
    EXPECT_EQ(first->object->LocalScale().x, 1);
    // The interrupted close still reports its end, once, before the new show completes.
    EXPECT_THAT(Journal(), ElementsAre("open", "FirstDM closed", "open"));

    // One view now serves two entries of the history. Closing the upper one must give the view
    // back the model of the lower, which is again and not other.
    auto other = Open<FirstDM>();  // over itself
    Frames(60);
    EXPECT_EQ(first->DataModel(), other.get());
    first->Close();
    Frames(60);
    EXPECT_EQ(first->DataModel(), again.get());
    EXPECT_THAT(Seen(), ElementsAre("FirstDM"));
}

TEST_F(Popups, CloseAllTogether) {
    UIPopupGroup::onPopupClosed.Add(
        group, [](const Type& type) { journal.push_back("-" + std::string(NameOf(type))); });
    Open<FirstDM>();
    Frames(60);
    Open<SecondDM>();
    Frames(60);
    Open<ThirdDM>();
    Frames(60);
    Journal();
    // The history empties at once, while the animation still needs frames. The two covered popups
    // now report "closed" as well, although they had already left the screen as "covered".
    UIPopupGroup::CloseAll();
    EXPECT_FALSE(UIPopupGroup::IsPopupOpen());
    Frames(60);
    EXPECT_THAT(Seen(), ElementsAre());
    EXPECT_THAT(Journal(),
                testing::UnorderedElementsAre("FirstDM closed", "SecondDM closed", "ThirdDM closed",
                                              "-FirstDM", "-SecondDM", "-ThirdDM"));
    Open<FirstDM>();
    EXPECT_THAT(Seen(), ElementsAre("FirstDM"));
}

TEST_F(Popups, OfALeavingSceneMakeRoomForTheOthers) {
    // Builds a second scene with a popup group of its own, which alone has a view for OtherDM. The
    // history is shared by both groups, so a popup in one covers a popup in the other.
    auto loadOther = [&] {
        Object* scene = Object::Create("Other");
        scene->Add<Canvas>();
        scene->Add<UICanvasController>();
        auto* popups = Resources::Template("UI/PopupGroup")->Copy(scene)->Get<UIPopupGroup>();
        AddView<TestPopup<OtherDM>>(popups);
        scene->Add<UISceneController>();
        Frames(1);
        return scene;
    };
    Object* other = loadOther();
    Open<FirstDM>();
    Open<OtherDM>();
    Frames(60);
    EXPECT_THAT(Seen(), ElementsAre());
    // Destroying the scene takes its popup out of the history without a Close, and FirstDM must
    // return by itself.
    other->Destroy();
    Frames(2);
    EXPECT_THAT(Seen(), ElementsAre("FirstDM"));

    other = loadOther();
    UIPopupGroup::CloseAll();
    Open<OtherDM>();
    Frames(60);
    // FirstDM waits for a view that is then destroyed while leaving; the wait has to end with it,
    // or FirstDM would never appear.
    Open<FirstDM>();  // waits for the other one to leave
    other->Destroy();
    Frames(2);
    EXPECT_THAT(Seen(), ElementsAre("FirstDM"));
}

TEST_F(Popups, CanBeShownWithoutAPlaceInTheHistory) {
    // The flag keeps the popup out of the history, so it is visible while IsPopupOpen says no. The
    // matching Close has to pass the same flag.
    EXPECT_TRUE(UIGroup::Open(std::make_shared<FirstDM>(), true));
    EXPECT_THAT(Seen(), ElementsAre("FirstDM"));
    EXPECT_FALSE(UIPopupGroup::IsPopupOpen());
    UIGroup::Close(TypeOf<FirstDM>(), true);
    Frames(60);
    EXPECT_THAT(Seen(), ElementsAre());
}

TEST_F(Popups, WithoutAViewAreReported) {
    EXPECT_FALSE(UIGroup::Open(std::make_shared<UIPanelDM>()));
    EXPECT_THAT(TakeErrors(), ElementsAre("Could not open the View with provided dataModel: UIPanelDM"));
}

TEST_F(Popups, ReopenedWhileLeavingAreCoveredByWhatTheCloseOpens) {
    Open<FirstDM>();
    Frames(60);
    // Reopening FirstDM cuts this close short and its callback opens ThirdDM. ThirdDM must end up
    // on top, with the reopened FirstDM beneath it.
    UIPopupGroup::Close(TypeOf<FirstDM>(), [] { Open<ThirdDM>(); });
    Frames(3);
    Open<FirstDM>();
    Frames(60);
    EXPECT_THAT(Seen(), ElementsAre("ThirdDM"));
    third->Close();
    Frames(60);
    EXPECT_THAT(Seen(), ElementsAre("FirstDM"));
}

TEST_F(Popups, WhoseShowIsCutShortAreSeenWhole) {
    UIPopupGroup::Open(std::make_shared<FirstDM>(), [] { UIPopupGroup::Close(TypeOf<ThirdDM>()); });
    Frames(3);
    // Makes sure that the show is still running; otherwise the next step would have nothing to cut
    // short.
    EXPECT_NE(first->object->LocalScale().x, 1);
    Open<ThirdDM>();  // ends the show, whose completion closes this one
    Frames(60);
    EXPECT_THAT(Seen(), ElementsAre("FirstDM"));
    EXPECT_EQ(first->object->LocalScale().x, 1);
}

TEST_F(Popups, CountAsSeenOnceTheyHaveStoodThereWhole) {
    auto timesSeen = [&] { return std::pair(first->timesSeen, third->timesSeen); };
    Open<FirstDM>();
    Frames(3);
    Open<ThirdDM>();
    Frames(60);
    // FirstDM was covered after three frames, before its show had ended, so it doesn't count yet.
    // It counts once it has come back and stood there whole.
    EXPECT_EQ(timesSeen(), std::pair(0, 1));
    third->Close();
    Frames(60);
    EXPECT_EQ(timesSeen(), std::pair(1, 1));

    Open<ThirdDM>();
    Frames(60);
    third->Close();
    Frames(60);
    EXPECT_EQ(timesSeen(), std::pair(1, 2)) << "the first has only come back";

    Open<FirstDM>();
    Frames(3);
    Open<ThirdDM>();
    Frames(3);
    UIPopupGroup::CloseAll();
    Frames(60);
    EXPECT_EQ(timesSeen(), std::pair(1, 2)) << "he has closed them at once";
}

TEST_F(Popups, ReopenedByTheShowThatCloseAllEndsAreSeen) {
    // The callback opens a popup while CloseAll is at work. CloseAll must remove only what was
    // open before, not this new opening.
    UIPopupGroup::Open(std::make_shared<FirstDM>(), [] { Open<FirstDM>(); });
    Frames(3);
    UIPopupGroup::CloseAll();
    Frames(60);
    EXPECT_TRUE(UIPopupGroup::IsPopupOpen());
    EXPECT_THAT(Seen(), ElementsAre("FirstDM"));
}

TEST_F(Popups, ThatWereSwitchedOffDimNothing) {
    Open<FirstDM>();
    Frames(60);
    EXPECT_TRUE(Dim()->blocksPointers);
    // Switched off directly, without a Close, so the dimming has to notice by itself that nothing
    // is visible any more.
    first->object->SetActive(false);
    Frames(30);
    EXPECT_FALSE(Dim()->blocksPointers);
    EXPECT_EQ(Dim()->Alpha(), 0);
    Open<ThirdDM>();
    EXPECT_THAT(Seen(), ElementsAre("ThirdDM"));
}

TEST_F(Popups, WhoseOwnShowDoesNotScaleAreSeenAgain) {
    first->useDefaultGroupAnimations = false;
    first->customShowAnimation = UIViewAnimation::None();
    // The second opening matters most: without a show animation nothing brings the scale back to 1
    // after the close before it.
    for (int opening = 0; opening < 2; ++opening) {
        Open<FirstDM>();
        Frames(60);
        EXPECT_EQ(first->object->LocalScale().x, 1) << opening;
        first->Close();
        Frames(60);
    }
}

// His finger was on the way to something else, and he hasn't seen it yet.
TEST_F(Popups, ThatComeUpByThemselvesTakeNoTapAtFirst) {
    int answers = 0, strays = 0;
    // Gives the popups a sorting layer of their own, above the button added below.
    auto* layer = group->object->Add<Canvas>();
    layer->overrideSorting = true;
    layer->sortingLayer = SortingLayer::Popups;
    Add("Answer", third->object, {300, 300})->Add<Image>();
    third->object->FindChild("Answer")->Add<Button>()->onClick.Add(group, [&] { ++answers; });
    // Fills the screen behind the popup and counts taps that fall through. A tap the popup refuses
    // must be swallowed, so strays stays 0.
    Object* below = Add("Below", canvas, {1080, 1920});
    below->SetSiblingIndex(0);
    below->Add<Image>();
    below->Add<Button>()->onClick.Add(group, [&] { ++strays; });
    auto open = [] { Open<ThirdDM>(); };
    auto cover = [&] {
        open();
        Frames(60);
        Open<FirstDM>();
        Frames(60);
    };
    auto coverUnseen = [&] {
        open();
        Open<FirstDM>();
        Frames(60);
    };
    auto uncover = [&] { first->Close(); };
    Resources::Template("UI/LoadingThrobber")->Copy(canvas);
    bool isAnswered = false;
    auto answerAfterWait = [&] {
        GlobalLoadingThrobber::Show([&] { return isAnswered; }, open);
        Frames(30);
        isAnswered = true;
    };
    // The first tap comes after 24 frames, 0.4 seconds, and is refused. A second one 0.2 seconds
    // later is still taken for a double click, but one 0.4 seconds later counts.
    auto clickOnce = [&] {
        open();
        Frames(24);
        Tap({0, 0});
    };
    // The finger goes down before the popup exists and lifts on top of it, which must not count as
    // a click.
    auto pressBefore = [&] {
        Touch(TouchPhase::Began, {0, 0});
        open();
        Frames(60);
        Touch(TouchPhase::Ended, {0, 0});
    };
    struct Case {
        const char* name;
        std::function<void()> come;
        double seconds;  // until the tap
        bool counts;
    } cases[] = {
        {"by itself", open, 0.2, false},
        {"when he has seen it", open, 0.6, true},
        {"he has called it up", [&] { EventSystem::ByHand(open); }, 0.2, true},
        {"he has waited for it", answerAfterWait, 0.2, true},
        {"what covered it has left by itself", [&] { cover(), uncover(); }, 0.2, false},
        {"he has closed what covered it", [&] { cover(), EventSystem::ByHand(uncover); }, 0.2, true},
        {"the same, but he has never seen it", [&] { coverUnseen(), EventSystem::ByHand(uncover); }, 0.2,
         false},
        {"the second half of a double click", clickOnce, 0.2, false},
        {"again, now that he has seen it", clickOnce, 0.4, true},
        {"only the second tap, when the first was begun before", pressBefore, 0.6, true},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.name);
        answers = 0;
        each.come();
        while (!third->object->IsActive()) Frames(1);
        // The wait starts once the popup is active, so the time another one needs to leave is not
        // included. At 60 frames a second, 0.2 gives 12 frames and 0.6 gives 36.
        Frames(int(each.seconds * 60));
        Tap({0, 0});
        EXPECT_EQ(answers, each.counts);
        // A refused tap must not show as a disabled button.
        EXPECT_TRUE(third->object->FindChild("Answer")->Get<Button>()->IsInteractable());
        UIPopupGroup::CloseAll();
        Frames(90);
    }
    EXPECT_EQ(strays, 0);
}

TEST_F(Popups, BindersShowThisOpeningsValuesAndReadNoTagsInThem) {
    greeting->object->Add<ViewContext>();
    auto* label = Add("Label", greeting->object, {400, 60})->Add<Text>();
    auto* binder = label->object->Add<TextBinder>();
    binder->LabelBinding.MemberName = "Name";
    binder->FormatString = "<b>{0}</b>";
    struct Case {
        const char *name, *shown;
    } cases[] = {{"Orvex", "<b>Orvex</b>"}, {"<size=900>Bo", "<b><lt>size=900>Bo</b>"}};
    for (auto [name, shown] : cases) {
        auto dataModel = std::make_shared<GreetingDM>();
        dataModel->name = name;
        UIPopupGroup::Open(dataModel);
        // Checked without a frame in between: the label must hold this opening's name at once, not
        // that of the round before.
        EXPECT_EQ(label->GetText(), shown);
        greeting->Close();
        Frames(60);
    }
}

// Callbacks open and close popups in turn, at any moment of the animations.
TEST_F(Popups, AlwaysComeToShowTheCurrentOneAlone) {
    // A fixed seed repeats the same sequence on every run, so a failing round can be reproduced.
    std::mt19937 chance(7);
    int closesAsked = 0, closesDone = 0;
    std::function<void()> act = [&] {
        // Half of the callbacks act again, which makes chains that begin inside a show or a close.
        auto later = [&] {
            if (chance() % 2) act();
        };
        switch (chance() % 7) {
            case 0: UIPopupGroup::Open(std::make_shared<FirstDM>(), later); break;
            case 1: UIPopupGroup::Open(std::make_shared<SecondDM>(), later); break;
            case 2: UIPopupGroup::Open(std::make_shared<ThirdDM>(), later); break;
            case 3: UIPopupGroup::CloseAll(); break;
            // Takes three of the seven draws, so that closes keep up with the three kinds of
            // opening.
            default:
                if (!UIPopupGroup::IsPopupOpen()) break;
                ++closesAsked;
                // Copies later, because that local is gone by the time the close ends; the
                // counters live as long as the test.
                UIPopupGroup::Close(*TypeOfObject(*UIPopupGroup::CurrentPopupDM()), [&, later] {
                    ++closesDone;
                    later();
                });
        }
    };
    for (int round = 0; round < 300; ++round) {
        for (int i = 0; i < 5; ++i) {
            act();
            // Zero to three long frames, so the next action often falls in the middle of an
            // animation.
            Frames(int(chance() % 4), 0.1);
        }
        Frames(40, 0.25);
        std::vector<UIDataModel*> seen, wanted;
        for (auto* popup : group->FindAllInChildren<UIPopup>()) seen.push_back(popup->DataModel().get());
        // At most one entry, so the comparison proves that only the current popup is visible and
        // that its view holds the current model.
        if (auto current = UIPopupGroup::CurrentPopupDM()) wanted.push_back(current.get());
        ASSERT_EQ(seen, wanted) << "round " << round;
        ASSERT_EQ(Dim()->blocksPointers, !wanted.empty()) << "round " << round;
        // The callback of each close has to run even if a reopening or CloseAll cut that close
        // short.
        ASSERT_EQ(closesDone, closesAsked) << "round " << round;
    }
}
