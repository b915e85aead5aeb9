#include <boost/describe/enum_to_string.hpp>
#include "base/register.h"
#include "engine/draw/batch.h"
#include "engine/scenes/resources.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/event_system.h"
#include "engine/ui/image.h"
#include "engine/ui/layout.h"
#include "engine/ui/tap_guard.h"
#include "engine/ui/text.h"
#include "tests/engine/ui_test.h"
#include "ui/elements/custom_toggle.h"
#include "ui/elements/interactable_element_binder.h"
#include "ui/elements/pro_button.h"
#include "ui/elements/pro_button_group.h"
#include "ui/elements/pro_image.h"
#include "ui/framework/ui_global.h"
#include "ui/framework/ui_view.h"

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

TEST_F(Elements, ThatSpendTakeHastyTapsForOne) {
    element->spends = true;
    int clicks = 0;
    element->pointerClick.Add(&listener, [&](PointerEventData*, bool) { ++clicks; });
    for (auto [pause, counted] :
         {std::pair{1.1f, 1}, {0.1f, 1}, {0.3f, 1}, {0.4f, 1}, {0.4f, 2}, {1.1f, 3}}) {
        Frames(int(pause * 60) - 2);
        Tap({0, 0});
        EXPECT_EQ(clicks, counted) << pause;
    }
}

TEST_F(Elements, ThatSpendTakeNoPullForAClick) {
    int clicks = 0;
    element->pointerClick.Add(&listener, [&](PointerEventData*, bool) { ++clicks; });
    for (auto [spends, length, counted] : {std::tuple{true, 20.f, 1}, {true, 60.f, 1}, {false, 60.f, 2}}) {
        element->spends = spends;
        Frames(60);
        Touch(TouchPhase::Began, {0, 40});
        Touch(TouchPhase::Moved, {0, 40 - length});
        Touch(TouchPhase::Ended, {0, 40 - length});
        EXPECT_EQ(clicks, counted) << length;
    }
}

TEST_F(Elements, ThatSpendWaitUntilASurpriseHasBeenRead) {
    int clicks = 0;
    element->pointerClick.Add(&listener, [&](PointerEventData*, bool) { ++clicks; });
    for (auto [spends, seconds, counted] :
         {std::tuple{false, 0.3, 0}, {false, 0.8, 1}, {true, 0.8, 1}, {true, 1.2, 2}}) {
        element->spends = spends;
        TapGuard::OverlookTaps();
        Frames(int(seconds * 60));
        Tap({0, 0});
        EXPECT_EQ(clicks, counted) << seconds;
    }
    for (bool stillTaps : {true, false}) {  // on what was there before
        Frames(120);
        clicks = 0;
        TapGuard::OverlookTaps(true);
        Frames(18);
        if (stillTaps) Tap({0, 0});
        Frames(24);
        Tap({0, 0});
        EXPECT_EQ(clicks, !stillTaps) << "he has awaited it, unless he still taps";
    }
    Frames(120);
    clicks = 0;
    TapGuard::OverlookTaps(true);
    Frames(29);
    Input::FeedTouch(1, TouchPhase::Began, OnScreen({0, 0}));
    Frames(1, 0.05);
    Touch(TouchPhase::Ended, {0, 0});
    EXPECT_EQ(clicks, 0);
    Frames(18);
    Tap({0, 0});
    EXPECT_EQ(clicks, 0) << "he still taps, in the last frame that is overlooked";
}

TEST_F(Elements, ThatSpendAreNotMeantByAnImpatientFinger) {
    int clicks = 0;
    element->pointerClick.Add(&listener, [&](PointerEventData*, bool) { ++clicks; });
    Object* cover = Add("Cover", canvas, {400, 400});
    cover->Add<ProImage>();
    cover->Add<InteractableElement>()->pointerClick.Add(
        &listener, [&](PointerEventData*, bool) { cover->SetActive(false); });
    struct Case {
        const char* what;
        bool spends;
        float x, next;  // of the tap that uncovers it, and of the others
        std::vector<double> pauses;
        int counted;
    } cases[] = {{"a double click", true, 0, 0, {0.2}, 0},
                 {"once more", true, 0, 0, {0.8}, 0},
                 {"and again", true, 0, 0, {0.5, 0.4}, 0},
                 {"and again and again", true, 0, 0, {0.3, 0.3, 0.3}, 0},
                 {"until he has read it", true, 0, 0, {0.5, 0.6}, 1},
                 {"calmly", true, 0, 0, {1.2}, 1},
                 {"a trembling finger", true, 110, 80, {0.6}, 0},
                 {"a quick answer elsewhere", true, 180, 0, {0.2}, 1},
                 {"a quick answer close by", true, 130, 70, {0.6}, 1},
                 {"what costs nothing", false, 0, 0, {0.5}, 1}};
    for (const Case& each : cases) {
        element->spends = each.spends;
        cover->SetActive(true);
        clicks = 0;
        Frames(90);
        Tap({each.x, 0});
        for (double pause : each.pauses) {
            Frames(int(pause * 60) - 2);
            Tap({each.next, 0});
        }
        EXPECT_EQ(clicks, each.counted) << each.what;
    }
}

// Each case taps on a cover, which goes, and then in the same place after less than a second.
TEST_F(Elements, ThatSpendAreNotMeantByAFingerThatHasSeenNothingOfThem) {
    element->spends = true;
    int clicks = 0;
    element->pointerClick.Add(&listener, [&](PointerEventData*, bool) { ++clicks; });
    Object* background = Add("Background", canvas, {1080, 1920});
    background->Add<ProImage>();
    background->SetSiblingIndex(0);
    Object* throbber = Add("Throbber", canvas, {1080, 1920});
    throbber->Add<ProImage>();
    auto* above = throbber->Add<Canvas>();
    above->overrideSorting = true;
    above->sortingLayer = SortingLayer::Floating;
    AddElement({0, 500});
    auto wait = [&](double seconds) { Frames(int(seconds * 60)); };
    auto tapOnThrobber = [&](double after, double before, float x = 0) {
        throbber->SetActive(true);
        wait(after);
        Tap({x, 0});
        wait(before);
        throbber->SetActive(false);
    };
    struct Case {
        const char* what;
        std::function<void(Object*)> begin;
        float next = 0;
    } cases[] = {{"he taps while a slow server is asked",
                  [&](Object*) {
                      Tap({0, 0});
                      tapOnThrobber(1.3, 0.1);
                  }},
                 {"he has bought here, and taps while the server is asked",
                  [&](Object* cover) {
                      cover->DestroyNow();
                      Tap({0, 0});
                      tapOnThrobber(0.5, 0.1);
                      clicks = 0;
                  }},
                 {"he has bought at its other end, and taps here while the server is asked",
                  [&](Object* cover) {
                      cover->DestroyNow();
                      Tap({-90, 0});
                      tapOnThrobber(0.5, 0.1, 90);
                      clicks = 0;
                  }},
                 {"he presses slowly",
                  [&](Object*) {
                      Touch(TouchPhase::Began, {0, 0});
                      wait(0.8);
                      Touch(TouchPhase::Ended, {0, 0});
                  }},
                 {"his finger trembles, and the cover is gone for good",
                  [&](Object* cover) {
                      Tap({110, 0});
                      cover->DestroyNow();
                  },
                  80},
                 {"a button has refused him, and gone",
                  [&](Object* cover) {
                      cover->Get<InteractableElement>()->spends = true;
                      throbber->SetSiblingIndex(int(canvas->Children().size()) - 1);
                      tapOnThrobber(0, 0.6);
                      Tap({0, 0});
                      EXPECT_TRUE(cover->IsActive());
                      wait(0.2);
                      cover->DestroyNow();
                  }},
                 {"he taps during a long frame",
                  [&](Object*) {
                      Tap({0, 0});
                      Input::FeedTouch(1, TouchPhase::Began, OnScreen({0, 0}));
                      Input::FeedTouch(1, TouchPhase::Ended, OnScreen({0, 0}));
                      Frames(1, 1.3);
                  }},
                 {"the mouse's other button clicks elsewhere", [&](Object*) {
                      Tap({0, 0});
                      Input::FeedPointer(OnScreen({0, 500}));
                      for (bool isDown : {true, false}) {
                          Input::FeedButton(PointerButton::Right, isDown);
                          Frames(1);
                      }
                  }}};
    for (const Case& each : cases) {
        throbber->SetActive(false);
        Ref<Object> cover = Add("Cover", canvas, {400, 400});
        cover->Add<ProImage>();
        cover->Add<InteractableElement>()->pointerClick.Add(
            &listener, [&](PointerEventData*, bool) { cover->SetActive(false); });
        wait(2);
        clicks = 0;
        each.begin(cover);
        wait(0.3);
        Tap({each.next, 0});
        EXPECT_EQ(clicks, 0) << each.what;
        wait(1.5);
        Tap({each.next, 0});
        EXPECT_EQ(clicks, 1) << each.what << ", and then calmly";
        if (cover) cover->DestroyNow();
    }

    wait(2);
    clicks = 0;
    Tap({0, 70});
    wait(0.3);
    Tap({0, 40});
    EXPECT_EQ(clicks, 1) << "he has missed it, and taps again at once";

    // He comes from elsewhere, and taps here before the throbber has gone.
    Object* window = Add("Window", canvas, {900, 900});
    window->Add<ProImage>();
    Object* other = Add("Other", canvas, {400, 400});
    other->Add<ProImage>();
    other->Add<InteractableElement>();
    struct Early {
        const char* what;
        int taps;
        bool isThere, isCovered;  // as long as the throbber is
        int counted;
    } early[] = {{"too early", 1, true, false, 1},
                 {"too early three times", 3, true, false, 1},
                 {"another one stood there", 1, false, false, 0},
                 {"a window has hidden it", 1, true, true, 0}};
    for (const Early& each : early) {
        element->object->SetActive(each.isThere);
        other->SetActive(!each.isThere);
        window->SetActive(each.isCovered);
        wait(2);
        clicks = 0;
        Tap({0, 500});
        for (int taps = 0; taps < each.taps; ++taps) tapOnThrobber(0.5, 0);
        element->object->SetActive(true);
        other->SetActive(false);
        window->SetActive(false);
        wait(0.3);
        Tap({0, 0});
        EXPECT_EQ(clicks, each.counted) << each.what;
    }
}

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
    control->SetNavigation({.mode = VIDaz::Navigation::Mode::None});
    Tap({0, 0});
    EXPECT_EQ(EventSystem::Selected(), nullptr);
}

TEST_F(Elements, SelectablesShowANewLookAtOnce) {
    using Transition = VIDaz::Selectable::Transition;
    const Sprite* locked = Sprite::Find("kit/tab");
    auto* control = element->object->Add<VIDaz::Selectable>();
    auto* image = element->Get<ProImage>();
    control->SetColors({.normal = {1, 0, 0, 1}, .disabled = {0, 0, 1, 1}, .fadeTime = 0});
    EXPECT_EQ(image->Tint(), (Color{1, 0, 0, 1}));
    control->SetInteractable(false);
    control->SetSpriteState({.disabled = locked});
    control->SetTransition(Transition::SpriteSwap);
    EXPECT_EQ(image->overrideSprite, locked);
    control->SetSpriteState({});
    EXPECT_EQ(image->overrideSprite, nullptr);

    auto* other = Add("Other", canvas, {100, 100})->Add<Image>();
    control->SetTransition(Transition::ColorTint);
    control->SetTargetGraphic(other);
    EXPECT_EQ(other->Tint(), (Color{0, 0, 1, 1}));
}

TEST_F(Elements, ArrowKeysLeadToTheNearestSelectable) {
    auto* left = element->object->Add<VIDaz::Selectable>();
    auto* right = AddElement({300, 0})->object->Add<VIDaz::Selectable>();
    auto* above = AddElement({0, 300})->object->Add<VIDaz::Selectable>();
    auto* disabled = AddElement({0, 150})->object->Add<VIDaz::Selectable>();
    disabled->SetInteractable(false);
    EXPECT_EQ(left->FindSelectableOnRight(), right);
    EXPECT_EQ(left->FindSelectableOnUp(), above);
    EXPECT_EQ(left->FindSelectableOnDown(), nullptr);
    left->SetNavigation({.mode = VIDaz::Navigation::Mode::Horizontal});
    EXPECT_EQ(left->FindSelectable(MoveDirection::Up), nullptr);
    left->SetNavigation({VIDaz::Navigation::Mode::Explicit, right, nullptr, nullptr, nullptr});
    EXPECT_EQ(left->FindSelectable(MoveDirection::Up), right);
    EXPECT_EQ(left->FindSelectableOnLeft(), nullptr);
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
    Touch(TouchPhase::Began, {0, 0});
    EXPECT_FLOAT_EQ(scale(), 2);
    Touch(TouchPhase::Ended, {0, 0});
    Frames(5);
    EXPECT_NEAR(scale(), 2.2f, 0.1f);  // a short pop says no
    Frames(10);
    EXPECT_FLOAT_EQ(scale(), 2);
}

TEST_F(Elements, AGrowingButtonLeavesItsRowAsItIs) {
    Object* row = Add("Row", canvas, {500, 100}, {0, 300});
    row->Add<HorizontalLayout>();
    Object* buttons[2];
    for (Object*& button : buttons) button = Resources::Template("UI/Button")->Copy(row);
    Frames(2);
    Vector2 first = buttons[0]->Rect()->WorldCenter(), second = buttons[1]->Rect()->WorldCenter();
    Touch(TouchPhase::Began, {-100, 300});
    Frames(2);
    EXPECT_FLOAT_EQ(buttons[0]->LocalScale().x, 1.1f);
    EXPECT_EQ(Vector2(buttons[0]->Rect()->WorldCenter()), first);
    EXPECT_EQ(Vector2(buttons[1]->Rect()->WorldCenter()), second);
}

namespace {
struct OfferPanel : ViewOf<UIPanelDM, UIPanel> {
    void SetupInactiveButtonClickKeyGenerators() override {
        UIPanel::SetupInactiveButtonClickKeyGenerators();
        _keyGenerators["Buy"] = [] { return "FT_GENERIC_INACTIVE_CLICK"; };
        _keyGenerators["Broken"] = [] { return ""; };
    }
    BOOST_DESCRIBE_CLASS(OfferPanel, (UIPanel), (), (), ())
};
}  // namespace
REGISTER(OfferPanel);

TEST_F(Elements, ATapOnALockedButtonTellsWhy) {
    using enum InactiveClickWorkMode;
    auto* panel = canvas->Add<OfferPanel>();
    panel->Init(nullptr);
    auto* context = canvas->Add<BindingContext>();
    context->SetDataInstance(Value(panel));
    Text* shown = Resources::Template("UI/FloatingText")->Copy(canvas)->FindInChildren<Text>(true);
    Object* object = Resources::Template("UI/Button")->CopyAsleep(canvas);
    object->Add<InteractableElementBinder>();
    object->Wake();
    auto* button = object->Get<ProButton>();
    button->SetInteractable(false);

    const std::string text = "Not available right now";
    struct {
        InactiveClickFTSettings settings;
        std::string shown, error;
    } cases[] = {{{Disabled, "", "", ""}, "", ""},
                 {{DefaultText, "", "", ""}, text, ""},
                 {{CustomText, "Texts", "FT_GENERIC_INACTIVE_CLICK", ""}, text, ""},
                 {{CustomText, "", "KEY", ""}, "", "'customTextLocFile' is null or empty!"},
                 {{CustomText, "Texts", "", ""}, "", "'customTextLocKey' is null or empty!"},
                 {{Conditional, "", "", "Buy"}, text, ""},
                 {{Conditional, "", "", ""}, "", "'buttonID' is null or empty!"},
                 {{Conditional, "", "", "Broken"}, "", "'locKey' not found"}};
    for (const auto& [settings, expected, error] : cases) {
        shown->SetText("");
        button->inactiveClickFTSettings = settings;
        Tap({0, 0});
        EXPECT_EQ(shown->GetText(), expected);
        std::vector<std::string> logged = TakeErrors();
        EXPECT_EQ(logged.size(), error.empty() ? 0u : 1u);
        for (const std::string& line : logged) EXPECT_NE(line.find(error), std::string::npos) << line;
    }

    button->inactiveClickFTSettings.workMode = DefaultText;
    button->IEBinder()->displayedEventsMask = 0;  // it doesn't take clicks at all
    shown->SetText("");
    Tap({0, 0});
    EXPECT_EQ(shown->GetText(), "");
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

TEST_F(Elements, ASwitchSlidesToItsOtherSide) {
    auto* toggle = Resources::Template("UI/Switch")->Copy(canvas)->Get<CustomToggle>();
    auto isOn = [&] {
        float x = toggle->onPositionRect->AnchoredPosition().x;
        bool isRight = std::abs(toggle->knob->AnchoredPosition().x - x) < 0.01f;
        EXPECT_EQ(isRight, toggle->background->GetColor() == toggle->onColor);
        return isRight;
    };
    toggle->SetInstant(true);
    EXPECT_TRUE(isOn());
    toggle->SetAnimated(false);
    Frames(12);
    float x = toggle->knob->AnchoredPosition().x;
    EXPECT_TRUE(x > toggle->offPositionRect->AnchoredPosition().x && x < 38) << x;
    toggle->SetAnimated(true);  // flipped again on its way
    Frames(30);
    EXPECT_TRUE(isOn());
}

TEST_F(Elements, ImagesShowADynamicColorWithoutLosingTheirOwn) {
    auto* image = element->Get<ProImage>();
    image->SetDynamicColor({0, 1, 0, 1});
    EXPECT_EQ(image->GetColor(), (Color{0, 1, 0, 1}));
    image->SetDynamicMaterial();
    EXPECT_EQ(image->DynamicColor(), (Color{1, 1, 1, 1}));
    image->SetDynamicColor({1, 1, 1, 0.5f});
    EXPECT_EQ(image->GetColor(), (Color{0, 1, 0, 1}));
    EXPECT_EQ(image->material->GetColor("_Color"), (Color{1, 1, 1, 0.5f}));

    // A copy gets a material of its own.
    auto* copy = element->object->Copy(canvas)->Get<ProImage>();
    copy->SetDynamicColor({});
    EXPECT_EQ(image->DynamicColor(), (Color{1, 1, 1, 0.5f}));

    // One that shows nothing gets none before it is coloured.
    image->isEmptyImage = true;
    copy = element->object->Copy(canvas)->Get<ProImage>();
    EXPECT_EQ(copy->material, image->material);
    copy->SetDynamicColor({});
    EXPECT_EQ(image->DynamicColor(), (Color{1, 1, 1, 0.5f}));
}

TEST_F(Elements, ImagesShowWhatTheyWereGivenLast) {
    const Sprite* sprite = Sprite::Find("kit/tab");
    const Texture *texture = Texture::Create(4, 2), *other = Texture::Create(1, 1);
    Material colored, own;
    colored.shader = UIGlobal::DefaultUIShader;
    own.shader = "Grayscale";
    struct Case {
        Material* material;
        std::string withTexture, withSprite;  // its shaders
    } cases[] = {{nullptr, UIGlobal::DefaultUITextureShader, ""},
                 {&colored, UIGlobal::DefaultUITextureShader, ""},
                 {&own, "Grayscale", "Grayscale"}};
    auto* image = element->Get<ProImage>();
    auto shader = [&] { return image->material ? image->material->shader : ""; };
    for (auto& [material, withTexture, withSprite] : cases) {
        image->material = material;
        for (const Texture* next : {texture, texture, other, texture}) {
            image->SetTexture(next);
            EXPECT_EQ(image->GetTexture(), next);
            EXPECT_EQ(image->Shown()->texture, next);
            EXPECT_EQ(image->GetSprite(), nullptr);
            EXPECT_EQ(image->material->GetTexture("_MainTex"), next);
            EXPECT_EQ(shader(), withTexture);
            image->sprite = sprite;  // as binders do
            EXPECT_EQ(image->GetTexture(), nullptr);
        }
        image->SetSprite(sprite);
        EXPECT_EQ(image->GetSprite(), sprite);
        EXPECT_EQ(shader(), withSprite);
        image->SetTexture(nullptr);
        EXPECT_EQ(image->Shown(), nullptr);
        image->SetColor({1, 0, 0, 1});
        EXPECT_EQ(image->DynamicColor(), (Color{1, 0, 0, 1})) << "it has a material, but no second colour";
    }
    EXPECT_FALSE(own.HasTexture("_MainTex")) << "others keep their look";
}

TEST_F(Elements, ImagesTellShadersWhereTheirCornersAre) {
    auto* image = element->Get<ProImage>();
    std::vector<Vector2> second;
    image->onMeshPopulated.Add(&listener, [&](Quads* quads) { second = quads->second; });
    auto draw = [&](ProImage::SecondaryUvMode mode) {
        image->secondaryUvMode = mode;
        Batch batch;
        batch.Begin(camera->GetView());
        image->Draw(batch);
    };
    draw(ProImage::SecondaryUvMode::ZeroOnMiddle);
    EXPECT_EQ(second, (std::vector<Vector2>{{-1, -1}, {1, -1}, {-1, 1}, {1, 1}}));
    draw(ProImage::SecondaryUvMode::ZeroOnLeftBot);
    EXPECT_EQ(second, (std::vector<Vector2>{{0, 0}, {1, 0}, {0, 1}, {1, 1}}));

    int raised = 0;
    image->onMeshPopulated.Add(&listener, [&](Quads*) { ++raised; });
    for (bool ProImage::*hidden : {&ProImage::blockRendering, &ProImage::isEmptyImage}) {
        image->*hidden = true;
        draw(ProImage::SecondaryUvMode::ZeroOnMiddle);
        image->*hidden = false;
    }
    EXPECT_EQ(raised, 0);
}
