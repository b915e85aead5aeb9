/*
 * Checks the binders that carry values and commands between UI controls and the members of a
 * model, which are found by name. The fixture hangs one Settings object on the canvas through a
 * BindingContext and prepares an inactive control; a test adds its binder, names the members and
 * then activates the control, which is when the bindings take hold. From there values run both
 * ways: the model's changes reach the control, and taps, keys or calls on the control write back.
 * The tests of states, sprites, materials and visibility leave the model out and hand values
 * straight to a binding's Action.
 */
#include <gmock/gmock.h>
#include "base/register.h"
#include "core/sound/sound_manager.h"
#include "engine/audio/audio_listener.h"
#include "engine/draw/sorting_layers.h"
#include "engine/scenes/resources.h"
#include "engine/ui/event_system.h"
#include "spare/ui/binding/animation_binders.h"
#include "spare/ui/binding/audio_2d.h"
#include "spare/ui/binding/button_binders.h"
#include "spare/ui/binding/dropdown_binder.h"
#include "spare/ui/binding/input_binders.h"
#include "spare/ui/binding/material_binder.h"
#include "spare/ui/binding/state_binders.h"
#include "tests/engine/ui_test.h"
#include "ui/binding/focus.h"
#include "ui/binding/observable_collection.h"
#include "ui/binding/observable_object.h"

using testing::ElementsAre;

namespace {
// The model of these tests. Setters pass the member's name to Set along with the value, so a
// change can be matched to the bindings of that name. Commands append to calls, where their order
// and arguments can be compared.
class Settings : public ObservableObject {
public:
    float Smallest = 10, Largest = 20;
    ObservableCollection<std::string> Names;
    std::vector<std::string> calls;
    std::vector<std::shared_ptr<ObservableObject>> Friends;
    std::shared_ptr<ObservableObject> Friend;
    std::vector<std::shared_ptr<Color>> Colors;
    std::shared_ptr<Color> Favourite;

    void Save(const Value& argument) { calls.push_back("save " + argument.ToText()); }
    // Logs the name as it stands at this moment, which lets a test prove that a text was written
    // before its submit.
    void Submit() { calls.push_back("submit " + _name); }
    float Volume() const { return _volume; }
    void SetVolume(float volume) { Set(_volume, volume, "Volume"); }
    bool Music() const { return _music; }
    void SetMusic(bool on) { Set(_music, on, "Music"); }
    const std::string& Name() const { return _name; }
    void SetName(const std::string& name) { Set(_name, name, "Name"); }
    int Index() const { return _index; }
    void SetIndex(int index) { Set(_index, index, "Index"); }

private:
    float _volume = 15;
    bool _music = true;
    std::string _name = "Orvex";
    int _index = 1;

    // Binders refer to members by the names listed here, so a new bindable member has to be added
    // to the list too. The private fields stay out and are reached through their getters and
    // setters.
    BOOST_DESCRIBE_CLASS(Settings, (ObservableObject),
                         (Smallest, Largest, Names, Save, Submit, Volume, SetVolume, Music, SetMusic, Name,
                          SetName, Index, SetIndex, Friends, Friend, Colors, Favourite),
                         (), ())
};
}  // namespace
REGISTER(Settings);

class InputBinders : public UiTest {
protected:
    Settings settings;
    Object* control;

    void SetUp() override {
        UiTest::SetUp();
        auto* context = canvas->Add<BindingContext>();
        context->ContextMode = BindingContextMode::MockBinding;
        context->SetDataInstance(&settings);
        control = Add("Control", canvas, {400, 100});
        control->Add<Image>();
        // Stays inactive until the test has named its members, because the binders take the names
        // up on activation.
        control->SetActive(false);
    }
    // One full press of a key. The frame that sees it go down lasts as long as after says, so that
    // is roughly the time since the previous press; letting go adds another 0.001.
    void Release(const char* key, float after = 0) {
        Input::FeedKey(key, true);
        Frames(1, after);
        Input::FeedKey(key, false);
        Frames(1, 0.001);
    }
};

TEST_F(InputBinders, AClickSendsACommandWithItsArgument) {
    auto* button = control->Add<Button>();
    auto* parameter = control->Add<ButtonParamater>();
    parameter->StaticParamater = "now";
    control->Add<ButtonBinder>()->OnClickBinding.MemberName = "Save";
    control->SetActive(true);
    Tap({0, 0});
    parameter->ParameterType = ParameterTypeEnum::Binding;
    parameter->ParameterBinding.MemberName = "Name";
    Tap({0, 0});
    // Sends the binding context itself, so Save receives the model, whose text is "Settings".
    parameter->ParameterType = ParameterTypeEnum::Context;
    Tap({0, 0});
    button->SetInteractable(false);
    Tap({0, 0});
    // Call is tried as well as the tap. Neither may send while the button is not interactable, so
    // the list ends at three entries.
    control->Get<ButtonBinder>()->Call();
    EXPECT_THAT(settings.calls, ElementsAre("save now", "save Orvex", "save Settings"));
}

TEST_F(InputBinders, AKeyPressedTwiceWithinAMomentSendsOnce) {
    auto* binder = control->Add<KeyBinder>();
    binder->CommandBinding.MemberName = "Submit";
    binder->Key = "Escape";
    binder->RequireDouble = true;
    control->SetActive(true);
    // The first press only starts the wait. The second, 0.15 later, sends and uses up the pair, so
    // the third sends nothing although it follows after 0.1. The next two come 0.25 apart, which
    // is too late, but a late press still begins a new pair: the last one, 0.1 after it, sends
    // again.
    struct Case {
        float after;
        size_t calls;
    } cases[] = {{0.1f, 0}, {0.15f, 1}, {0.1f, 1}, {0.25f, 1}, {0.25f, 1}, {0.1f, 2}};
    for (auto [after, calls] : cases) {
        Release("Escape", after);
        EXPECT_EQ(settings.calls.size(), calls) << after;
    }
}

TEST_F(InputBinders, TogglesShowAndChangeAFlagOrSendTheirOwnValue) {
    auto* toggle = control->Add<Toggle>();
    auto* binder = control->Add<ToggleBinder>();
    binder->ValueBinding.MemberName = "Music";
    binder->StaticValueBinding.MemberName = "Name";
    binder->StaticValue = "Felisko";
    control->SetActive(true);
    EXPECT_TRUE(toggle->IsOn());
    Tap({0, 0});
    EXPECT_FALSE(settings.Music());
    // From here the toggle stands for its own value and no longer follows Music, which is why it
    // stays off after the next change.
    binder->UseStaticValue = true;
    settings.SetMusic(true);
    EXPECT_FALSE(toggle->IsOn());
    Tap({0, 0});
    EXPECT_EQ(settings.Name(), "Felisko");
    // Overwritten so that a second send would show. This does not move the toggle, which is still
    // on, so the tap below switches it off.
    settings.SetName("");
    Tap({0, 0});
    EXPECT_EQ(settings.Name(), "") << "switching off sends nothing";
}

TEST_F(InputBinders, ControlsSoundAfterTheFirstMoment) {
    Resources::Template("SoundManager")->Copy();
    auto* toggle = control->Add<Toggle>();
    auto* binder = control->Add<ToggleBinder>();
    binder->ClickSound = AudioClip::Find("menu_click");
    control->SetActive(true);
    camera->object->Add<AudioListener>();
    // Sounds are counted as children of the 2D listener.
    auto sounds = [] { return Audio2DListener::GetInstance()->Children().size(); };
    toggle->SetIsOn(true);
    EXPECT_EQ(sounds(), 0) << "it only takes over the model's value";
    // One long frame of 0.6 takes the toggle past the silent moment that follows activation.
    Frames(1, 0.6);
    toggle->SetIsOn(false);
    EXPECT_EQ(sounds(), 1);
}

TEST_F(InputBinders, ARangeNeverChangesTheModel) {
    auto* slider = control->Add<Slider>();  // 0 to 1
    auto* binder = control->Add<SliderBinder>();
    binder->MinValue.MemberName = "Smallest";
    binder->MaxValue.MemberName = "Largest";
    binder->ValueBinding.MemberName = "Volume";
    control->SetActive(true);
    // The limits have to be in place for this: within the slider's own 0 to 1, the 15 would be cut
    // to 1.
    EXPECT_EQ(slider->Value(), 15);
    // Raises only the notice; the field Largest stays 20. The slider is cut to 12, but the cut
    // must not be written back, or the model's 15 would be lost by the time the range grows again.
    settings.RaiseBindingUpdate("Largest", 12.0f);
    EXPECT_EQ(slider->Value(), 12);
    EXPECT_EQ(settings.Volume(), 15);
    settings.RaiseBindingUpdate("Largest", 20.0f);
    EXPECT_EQ(slider->Value(), 15) << "the model's value fits again";
    // A change made on the control, unlike a cut by the limits, does reach the model.
    slider->SetValue(18);
    EXPECT_EQ(settings.Volume(), 18);
}

TEST_F(InputBinders, ATextWithATabIsSentAFrameLaterWithoutIt) {
    auto* field = control->Add<InputField>();
    control->Add<InputFieldBinder>()->TextBinding.MemberName = "Name";
    control->SetActive(true);
    field->SetText("Bo\tb");
    Frames(1);
    EXPECT_EQ(field->GetText(), "Bob");
    // The cleaned text is shown first and sent a frame later, so for one frame the model still
    // holds the old name.
    EXPECT_EQ(settings.Name(), "Orvex");
    Frames(1);
    EXPECT_EQ(settings.Name(), "Bob");
}

TEST_F(InputBinders, TheLastLetterArrivesBeforeTheSubmit) {
    auto* field = control->Add<InputField>();
    auto* binder = control->Add<InputFieldBinder>();
    binder->TextBinding.MemberName = "Name";
    binder->SubmitBinding.MemberName = "Submit";
    control->SetActive(true);
    EXPECT_EQ(field->GetText(), "Orvex");
    Tap({0, 0});
    // The text and the Return key arrive in the same frame. A text with a tab is otherwise sent a
    // frame late, so the submit has to push it out first, or the log would read "submit Orvex".
    Input::FeedText("\t!");
    Input::FeedKey("Return", true);
    Frames(1);
    EXPECT_EQ(field->GetText(), "Orvex!");
    EXPECT_THAT(settings.calls, ElementsAre("submit Orvex!"));

    // The emptied text still reaches the model, but the end of editing must not call Submit, so
    // the log keeps its single entry.
    field->SetText("");
    field->StartEditing();
    field->EndEditing();
    EXPECT_EQ(settings.Name(), "");
    EXPECT_EQ(settings.calls.size(), 1) << "an empty text submits nothing";
}

TEST_F(InputBinders, ADropdownFollowsItsItemsAndKeepsTheChoiceOfTheModel) {
    settings.Names.Add({"a", "b", "c"});
    settings.SetIndex(2);
    auto* dropdown = control->Add<Dropdown>();
    auto* binder = control->Add<DropdownBinder>();
    binder->ItemsBinding.MemberName = "Names";
    binder->ValueBinding.MemberName = "Index";
    control->SetActive(true);
    EXPECT_THAT(dropdown->Options(), ElementsAre("a", "b", "c"));
    EXPECT_EQ(dropdown->Value(), 2);
    // With two options left, index 2 points past the end. Whatever the dropdown now shows must not
    // be written to the model, which keeps its 2 until a choice is made.
    settings.Names.Remove("b");
    EXPECT_THAT(dropdown->Options(), ElementsAre("a", "c"));
    EXPECT_EQ(settings.Index(), 2) << "fewer options are no choice of the player's";
    dropdown->SetValue(0);
    EXPECT_EQ(settings.Index(), 0);

    binder->SelectedBinding.MemberName = "Name";
    // Names of bindings are taken up on activation, so after a change the control is switched off
    // and on.
    control->SetActive(false);
    control->SetActive(true);
    // The options are now "a" and "c", so 1 means "c". SelectedBinding receives the item while
    // ValueBinding goes on receiving the index.
    dropdown->SetValue(1);
    EXPECT_EQ(settings.Name(), "c") << "both are written";
    EXPECT_EQ(settings.Index(), 1);

    settings.Friends = {std::make_shared<ObservableObject>(), std::make_shared<ObservableObject>()};
    binder->ItemsBinding.MemberName = "Friends";
    binder->SelectedBinding.MemberName = "Friend";
    control->SetActive(false);
    control->SetActive(true);
    // The index was left at 1, so 0 is a real change and causes a write. What arrives must be the
    // very object from the list, not a copy.
    dropdown->SetValue(0);
    EXPECT_TRUE(settings.Friend);
    EXPECT_EQ(settings.Friend, settings.Friends[0]);

    // Both colours are equal in value, so only a comparison of pointers can tell which one was
    // chosen. The index stands at 0 here, so choosing 1 is a change again.
    settings.Colors = {std::make_shared<Color>(), std::make_shared<Color>()};
    binder->ItemsBinding.MemberName = "Colors";
    binder->SelectedBinding.MemberName = "Favourite";
    control->SetActive(false);
    control->SetActive(true);
    dropdown->SetValue(1);
    EXPECT_EQ(settings.Favourite, settings.Colors[1]);
    EXPECT_EQ(settings.GetValue("Favourite"), settings.Colors[1]) << "the same one, not one that looks alike";
    // The model outlives the control, so a handler left on Names would later call a binder that is
    // gone. The frame gives the destruction time to happen.
    control->Destroy();
    Frames(1);
    EXPECT_FALSE(settings.Names.onObjectAdd.HasHandlers());
}

TEST_F(InputBinders, TabMovesTheFocus) {
    auto* first = Add("First", canvas, {300, 80}, {0, 200})->Add<Selectable>();
    auto* second = Add("Second", canvas, {300, 80}, {0, 0})->Add<Selectable>();
    canvas->Add<TabNavigation>()->Default = first;
    // Nothing is selected at first, so Tab goes to Default. The next press moves to the second,
    // and from there it wraps round to the first.
    for (Selectable* next : {first, second, first}) {
        Release("Tab");
        EXPECT_EQ(EventSystem::Selected(), next->object) << next->object->name;
    }
}

// ---- States

TEST_F(InputBinders, StatesShowTheirObjects) {
    Object *one = Object::Create("One", canvas), *none = Object::Create("None", canvas);
    auto* binder = control->Add<VisualStatesBinder>();
    binder->Targets = {{one, "1"}, {none, "0"}};
    control->SetActive(true);
    auto shown = [&](const Value& value) {
        // Runs the binding's action directly, so neither the context nor a member of the model
        // takes part.
        binder->ValueBinding.Action(value);
        return std::pair(one->IsActive(), none->IsActive());
    };
    EXPECT_EQ(shown(1), std::pair(true, false));
    EXPECT_EQ(shown({}), std::pair(false, false));
    // Without conversion an empty value matches no target and hides both objects. With it, empty
    // becomes 0 and matches the target "0".
    binder->IntConvert = true;
    EXPECT_EQ(shown({}), std::pair(false, true)) << "none counts as 0";
    // A flag, a text, a sorting layer and a number must all come down to the same "1".
    for (const Value& value : {Value(true), Value(std::string("1")), Value(SortingLayer::Default), Value(1)})
        EXPECT_EQ(shown(value), std::pair(true, false)) << value.ToText();

    auto* single = control->Add<VisualStateBinder>();
    single->Targets = {one};
    single->ValueBinding.Action(true);
    EXPECT_TRUE(one->IsActive());
    single->ValueBinding.Action(Value());
    EXPECT_FALSE(one->IsActive());
}

TEST_F(InputBinders, TheSelectedButtonHasAnotherSprite) {
    const Sprite *normal = Sprite::Find("icon/coin"), *selected = Sprite::Find("icon/buck");
    auto* image = control->Get<Image>();
    image->sprite = normal;
    auto* binder = control->Add<SelectedButtonStateBinder>();
    // The number at which this button counts as selected: 2 matches and shows the selected sprite,
    // 1 does not and brings back the sprite the image had before.
    binder->objectIntValue = 2;
    control->SetActive(true);
    binder->OnSelectedBinding.Action(selected);
    EXPECT_EQ(image->sprite, normal) << "only stored";
    binder->IntValueBinding.Action(2);
    EXPECT_EQ(image->sprite, selected);
    binder->BoolValueBinding.Action(false);
    EXPECT_EQ(image->sprite, selected) << "the number came first, and counts";
    binder->IntValueBinding.Action(1);
    EXPECT_EQ(image->sprite, normal);
}

TEST_F(InputBinders, AMaterialsNumberWaitsForItsFlag) {
    Material shared;
    shared.SetFloat("_Progress", 0.2f);
    auto* image = control->Get<Image>();
    image->material = &shared;
    auto* binder = control->Add<MaterialBinder>();
    binder->flagDependent = true;
    control->SetActive(true);
    // Reads through the image each time, because the binder may give it a material of its own
    // while the shared one stays as it was.
    auto shown = [&] { return image->material->GetFloat("_Progress"); };
    // The number is kept but not shown, since no flag has arrived yet. It need not be sent again
    // once the flag is true.
    binder->ValueBinding.Action(0.7f);
    EXPECT_EQ(shown(), 0.2f);
    binder->FlagBinding.Action(true);
    EXPECT_EQ(shown(), 0.7f);
    binder->FlagBinding.Action(false);
    EXPECT_EQ(shown(), 0.2f) << "what the image came with";
    binder->FlagBinding.Action(true);
    EXPECT_EQ(shared.GetFloat("_Progress"), 0.2f) << "others keep their look";
}

TEST_F(InputBinders, ObjectsOpenedAgainWhileTheyCloseStay) {
    Object* panel = Object::Create("Panel", canvas);
    auto* player = panel->Add<ClipPlayer>();
    Clip close;
    close.name = "Close";
    // Two frames fall within this length and twelve go past it; the checks below depend on that.
    close.length = 0.1f;
    player->Add(close);
    auto* binder = control->Add<AnimatedVisibilityBinder>();
    binder->Animators = {player};
    binder->CloseClip = "Close";
    control->SetActive(true);
    binder->ValueBinding.Action(false);
    Frames(2);
    // Opening again while the clip runs must cancel the hiding that was due at its end. Ten frames
    // later that moment has passed, so a leftover hide would be noticed.
    binder->ValueBinding.Action(true);
    Frames(10);
    EXPECT_TRUE(panel->IsActive());
    binder->ValueBinding.Action(false);
    Frames(2);
    EXPECT_TRUE(panel->IsActive());
    Frames(10);
    EXPECT_FALSE(panel->IsActive());
}

TEST_F(InputBinders, AButtonGrowsUnderThePointer) {
    control->Add<Button>();
    control->Add<PointerScaleTween>();
    control->SetActive(true);
    Input::FeedPointer(OnScreen({0, 0}));
    Frames(20);
    EXPECT_FLOAT_EQ(control->LocalScale().x, 1.1f);
    // Switching off resets the scale at once, with no frame in between, so the control does not
    // come back enlarged.
    control->SetActive(false);
    EXPECT_FLOAT_EQ(control->LocalScale().x, 1);
}
