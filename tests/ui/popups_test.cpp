#include "engine/ui/image.h"
#include "tests/ui/screens_test.h"
#include "ui/framework/ui_popup.h"
#include "ui/framework/vidaz_settings.h"

namespace {
struct FirstDM : UIPopupDM {
    std::string name = "First";
    BOOST_DESCRIBE_CLASS(FirstDM, (UIPopupDM), (name), (), ())
};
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

std::vector<std::string>* journal;

template <class DM>
class TestPopup : public ViewOf<DM, UIPopup> {
public:
    bool closesItself = false;

private:
    void Note(const char* what) { journal->push_back(std::string(NameOf(TypeOf<DM>())) + what); }
    void OnUpdateView() override {
        if (closesItself) this->Close();
    }
    void OnCloseEnd() override { Note(this->IsCovered() ? " covered" : " closed"); }
    BOOST_DESCRIBE_CLASS(TestPopup, (UIPopup), (), (), ())
};
}  // namespace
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

    void SetUp() override {
        Screens::SetUp();
        ::journal = &journal;
        group = AddGroup<UIPopupGroup>("UI/PopupGroup");
        first = AddView<TestPopup<FirstDM>>(group);
        second = AddView<TestPopup<SecondDM>>(group);
        third = AddView<TestPopup<ThirdDM>>(group);
        Begin();
    }
    void TearDown() override {
        UIPopupGroup::onPopupOpened.Clear();
        UIPopupGroup::onPopupClosed.Clear();
        Screens::TearDown();
        EXPECT_FALSE(UIPopupGroup::IsPopupOpen());
    }

    template <class DM>
    static std::shared_ptr<DM> Open() {
        auto dataModel = std::make_shared<DM>();
        EXPECT_TRUE(UIPopupGroup::Open(dataModel, [] { journal.push_back("open"); }));
        return dataModel;
    }
    // The names of the data models that are seen.
    std::vector<std::string> Seen() {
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
    EXPECT_THAT(Journal(), ElementsAre("FirstDM covered", "+ThirdDM", "-FirstDM", "open"));

    UIPopupGroup::Close(TypeOf<ThirdDM>(), [] { journal.push_back("done"); });
    EXPECT_TRUE(UIPopupGroup::IsPopupOpen(TypeOf<FirstDM>()));
    Frames(60);
    EXPECT_THAT(Seen(), ElementsAre("FirstDM"));
    EXPECT_THAT(Journal(), ElementsAre("ThirdDM closed", "done", "+FirstDM", "-ThirdDM"));
}

TEST_F(Popups, AreFoundByTheClassOfTheirDataModel) {
    Open<SecondDM>();  // exactly fits the second popup, though the first could show it as well
    EXPECT_TRUE(second->object->IsActive());
    EXPECT_FALSE(UIPopupGroup::IsPopupOpen(TypeOf<FirstDM>()));
    UIPopupGroup::Close(TypeOf<FirstDM>());  // a base will do
    Frames(60);
    EXPECT_THAT(Seen(), ElementsAre());
    EXPECT_TRUE(UIPopupGroup::IsPopupAvailable(TypeOf<ThirdDM>()));
    EXPECT_FALSE(UIPopupGroup::IsPopupAvailable(TypeOf<UIPopupDM>()));

    Open<FirstDM>();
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
    EXPECT_THAT(Journal(), ElementsAre("FirstDM covered"));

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
    EXPECT_EQ(first->object->LocalScale().x, 1);
    EXPECT_THAT(Journal(), ElementsAre("open", "FirstDM closed", "open"));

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
    other->Destroy();
    Frames(2);
    EXPECT_THAT(Seen(), ElementsAre("FirstDM"));

    other = loadOther();
    UIPopupGroup::CloseAll();
    Open<OtherDM>();
    Frames(60);
    Open<FirstDM>();  // waits for the other one to leave
    other->Destroy();
    Frames(2);
    EXPECT_THAT(Seen(), ElementsAre("FirstDM"));
}

TEST_F(Popups, CanBeShownWithoutAPlaceInTheHistory) {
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
