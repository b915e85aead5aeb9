#include <boost/describe/enum_to_string.hpp>
#include "engine/ui/canvas_group.h"
#include "engine/ui/event_system.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "tests/engine/ui_test.h"
#include "ui/elements/custom_toggle.h"
#include "ui/elements/interactable_element.h"
#include "ui/elements/pro_button.h"
#include "ui/elements/pro_button_group.h"
#include "ui/elements/pro_image.h"

using InputEvent = InteractableElement::InputEvent;

namespace {
class Elements : public UiTest {
protected:
    InteractableElement* element;
    std::string told;  // what listeners heard, "Down Up Click"
    Referable listener;

    void SetUp() override {
        UiTest::SetUp();
        element = AddElement();
        for (int i = 0; i < InteractableElement::inputEvents; ++i)
            element->On(InputEvent(i)).Add(&listener, [this, i](PointerEventData*, bool) {
                if (!told.empty()) told += " ";
                told += boost::describe::enum_to_string(InputEvent(i), "") + 2;
            });
    }

    InteractableElement* AddElement(Vector2 at = {}) {
        Object* object = Add("Element", canvas, {200, 100}, at);
        object->Add<ProImage>();
        return object->Add<InteractableElement>();
    }
    void HoldsAfter(float seconds) {
        element->overrideGlobals = true;
        element->overriddenMinHoldTime = seconds;
    }
};
}  // namespace

TEST_F(Elements, TellTapsHoldsAndDrags) {
    HoldsAfter(10);
    Tap({0, 0});
    EXPECT_EQ(told, "Enter Down Up Click Exit");

    told.clear();
    HoldsAfter(0);
    Touch(TouchPhase::Began, {0, 0});
    Frames(2);
    Touch(TouchPhase::Ended, {0, 0});
    EXPECT_EQ(told, "Enter Down HoldStart Holding Up HoldStop Click Exit");

    told.clear();
    HoldsAfter(10);
    Touch(TouchPhase::Began, {0, 0});
    Touch(TouchPhase::Moved, {9, 0});  // not yet far enough
    EXPECT_EQ(told, "Enter Down");
    Touch(TouchPhase::Moved, {12, 0});
    Touch(TouchPhase::Moved, {14, 0});
    EXPECT_EQ(told, "Enter Down DragStart DragMove");
    Touch(TouchPhase::Moved, {400, 0});
    Touch(TouchPhase::Moved, {420, 0});
    Touch(TouchPhase::Moved, {0, 0});
    Touch(TouchPhase::Moved, {400, 0});
    Touch(TouchPhase::Ended, {400, 0});
    EXPECT_EQ(
        told,
        "Enter Down DragStart DragMove Exit DragStop Enter DragStart DragMove Exit DragStop Up DragStop");
}

TEST_F(Elements, TellOnlyTheAlwaysCalledWhileNotInteractable) {
    std::string always;
    element->alwaysCalledPointerClick.Add(&listener, [&](PointerEventData*, bool isMain, bool interactable) {
        always += isMain && !interactable ? "Click" : "?";
    });
    int changes = 0;
    element->eventInteractableChanged.Add(&listener, [&](bool) { ++changes; });
    element->SetInteractable(false);
    element->SetInteractable(false);
    EXPECT_EQ(changes, 2);
    Tap({0, 0});
    EXPECT_EQ(told, "");
    EXPECT_EQ(always, "Click");
}

TEST_F(Elements, MayBeDisabledByAListenerInTheMiddleOfAPress) {
    HoldsAfter(0);
    element->pointerHoldStart.Add(&listener, [&](PointerEventData*, bool) { element->SetEnabled(false); });
    Touch(TouchPhase::Began, {0, 0});
    Frames(2);
    element->SetEnabled(true);
    Touch(TouchPhase::Ended, {0, 0});
    EXPECT_EQ(told, "Enter Down HoldStart Enter Up Click Exit");
}

TEST_F(Elements, IgnoreASecondFinger) {
    Touch(TouchPhase::Began, {400, 0}, 1);
    Touch(TouchPhase::Began, {0, 0}, 2);
    Touch(TouchPhase::Ended, {0, 0}, 2);
    EXPECT_EQ(told, "");
    Touch(TouchPhase::Ended, {400, 0}, 1);
}

namespace {
struct ShownState : VIDaz::Selectable {
    SelectionState shown{};
    void DoStateTransition(SelectionState state, bool instant) override {
        shown = state;
        VIDaz::Selectable::DoStateTransition(state, instant);
    }
    BOOST_DESCRIBE_CLASS(ShownState, (VIDaz::Selectable), (), (), ())
};
}  // namespace

TEST_F(Elements, SelectablesShowTheirState) {
    using enum VIDaz::Selectable::SelectionState;
    auto* control = element->object->Add<ShownState>();
    EXPECT_EQ(control->shown, Normal);
    Touch(TouchPhase::Began, {0, 0});
    EXPECT_EQ(control->shown, Pressed);
    Touch(TouchPhase::Moved, {400, 0});
    EXPECT_EQ(control->shown, Highlighted);  // still selected
    Touch(TouchPhase::Ended, {400, 0});

    control->SetInteractable(false);
    EXPECT_EQ(control->shown, Disabled);
    control->SetInteractable(true);
    EXPECT_EQ(control->shown, Highlighted);
    EventSystem::Select(nullptr);
    EXPECT_EQ(control->shown, Normal);

    auto* group = canvas->Add<CanvasGroup>();
    group->SetInteractable(false);
    EXPECT_EQ(control->shown, Disabled);
    told.clear();
    Tap({0, 0});
    EXPECT_EQ(told, "Enter Down Up Click Exit");  // the element itself still answers
    group->SetInteractable(true);

    EventSystem::Select(nullptr);
    control->navigation.mode = VIDaz::Navigation::Mode::None;
    Tap({0, 0});
    EXPECT_EQ(EventSystem::Selected(), nullptr);
}

TEST_F(Elements, ArrowKeysLeadToTheNearestSelectable) {
    auto* left = element->object->Add<VIDaz::Selectable>();
    auto* right = AddElement({300, 0})->object->Add<VIDaz::Selectable>();
    auto* above = AddElement({0, 300})->object->Add<VIDaz::Selectable>();
    auto* disabled = AddElement({0, 150})->object->Add<VIDaz::Selectable>();
    disabled->SetInteractable(false);
    EXPECT_EQ(left->FindSelectable(MoveDirection::Right), right);
    EXPECT_EQ(left->FindSelectable(MoveDirection::Up), above);
    EXPECT_EQ(left->FindSelectable(MoveDirection::Down), nullptr);
    left->navigation.mode = VIDaz::Navigation::Mode::Horizontal;
    EXPECT_EQ(left->FindSelectable(MoveDirection::Up), nullptr);
    left->navigation = {VIDaz::Navigation::Mode::Explicit, right, nullptr, nullptr, nullptr};
    EXPECT_EQ(left->FindSelectable(MoveDirection::Up), right);
}

TEST_F(Elements, ButtonsGrowUnderTheFingerInTheSameFrame) {
    element->object->SetLocalScale({2, 2, 1});
    auto* button = element->object->Add<ProButton>();
    button->useGenericClick = true;
    auto scale = [&] { return element->object->LocalScale().x; };
    Touch(TouchPhase::Began, {0, 0});
    EXPECT_FLOAT_EQ(scale(), 2.2f);
    Touch(TouchPhase::Moved, {400, 0});
    EXPECT_FLOAT_EQ(scale(), 2);
    Touch(TouchPhase::Ended, {400, 0});

    button->SetInteractable(false);
    Tap({0, 0});
    Frames(5);
    EXPECT_NEAR(scale(), 2.2f, 0.1f);  // a short pop says no
    Frames(10);
    EXPECT_FLOAT_EQ(scale(), 2);
}

TEST_F(Elements, AGroupShowsOneTabAsSelected) {
    const Sprite *normal = Sprite::Find("kit/tab"), *chosen = Sprite::Find("kit/button_blue"),
                 *other = Sprite::Find("kit/button_navy");
    Object* row = Object::CreateAsleep("Row", canvas);
    std::vector<ProButtonGroupElement*> tabs;
    for (int i = 0; i < 3; ++i) {
        Object* tab = Add("Tab", row, {100, 100});
        tab->Add<ProImage>()->SetSprite(normal);
        tab->Add<InteractableElement>();
        tab->Add<ProButton>();
        tabs.push_back(tab->Add<ProButtonGroupElement>());
        tabs.back()->selectedImage = chosen;
        tabs.back()->disabledImage = other;
    }
    auto* group = row->Add<ProButtonGroup>();
    group->groupElements = {tabs[0], tabs[1], tabs[2]};
    std::vector<int> selected;
    group->onButtonSelected.Add(&listener, [&](int index) { selected.push_back(index); });
    auto looks = [&] {
        std::string all;
        for (ProButtonGroupElement* tab : tabs) {
            const Sprite* sprite = tab->Get<ProImage>()->GetSprite();
            all += sprite == chosen ? 'C' : sprite == other ? 'o' : 'n';
        }
        return all;
    };
    tabs[2]->SetInteractable(false);  // before it is initialised
    row->Wake();
    Frames(1);
    EXPECT_EQ(looks(), "Coo");
    EXPECT_FALSE(tabs[2]->Get<ProButton>()->Interactable());
    group->SelectButton(tabs[1]);
    EXPECT_EQ(looks(), "oCo");
    tabs[1]->object->SetActive(false);
    group->SelectButton(0);
    EXPECT_EQ(looks(), "CCo");  // what is switched off keeps its look
    tabs[1]->object->SetActive(true);
    group->SelectButton(5);
    EXPECT_EQ(looks(), "ooo");
    EXPECT_EQ(selected, (std::vector{0, 1, 0}));
}

TEST_F(Elements, ImagesShowADynamicColorWithoutLosingTheirOwn) {
    auto* image = element->Get<ProImage>();
    image->SetColor({1, 0, 0, 1});
    image->SetDynamicColor({0, 1, 0, 1});
    EXPECT_EQ(image->GetColor(), (Color{0, 1, 0, 1}));
    image->dynamicColored = true;
    image->SetDynamicColor({1, 1, 1, 0.5f});
    EXPECT_EQ(image->GetColor(), (Color{0, 1, 0, 1}));
    EXPECT_EQ(image->DynamicColor(), (Color{1, 1, 1, 0.5f}));
}
