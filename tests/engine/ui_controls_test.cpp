/*
 * Drives buttons, toggles, sliders, input fields and dropdowns with touches, keys and typed text,
 * and checks their values, their callbacks and what they show. AddControl puts each control on an
 * object with an image, at a place measured from the middle of the canvas. Keys and text that are
 * fed directly take effect when a frame runs, so the tests run frames between feeding and
 * checking.
 */
#include <gmock/gmock.h>
#include "engine/app/window.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/event_system.h"
#include "engine/ui/image.h"
#include "engine/ui/input_field.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "engine/ui/toggle.h"
#include "spare/engine/ui/dropdown.h"
#include "tests/engine/ui_test.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::StartsWith;

namespace {
class Controls : public UiTest {
protected:
    // The image gives pointers something to hit and a button something to tint. Place and size
    // come in the opposite order to that of Add.
    template <class T>
    static T* AddControl(const char* name, Object* parent, Vector2 at = {}, Vector2 size = {200, 100}) {
        Object* object = Add(name, parent, size, at);
        object->Add<Image>();
        return object->Add<T>();
    }
};
}  // namespace

TEST_F(Controls, ButtonsClickAndShowTheirState) {
    auto* button = AddControl<Button>("button", canvas);
    auto* image = button->Get<Image>();
    int clicks = 0;
    button->onClick.Add(button, [&] { ++clicks; });
    Touch(TouchPhase::Began, {0, 0});
    Frames(30);
    EXPECT_EQ(image->Tint(), button->colors.pressed);
    Touch(TouchPhase::Ended, {0, 0});
    Frames(30);
    EXPECT_EQ(image->Tint(), button->colors.normal);
    EXPECT_EQ(image->GetColor(), Color()) << "the colour itself stays";
    EXPECT_EQ(clicks, 1);

    button->SetInteractable(false);
    Frames(3);
    // Three frames are too few for the fade to end, so the alpha lies between full and disabled.
    float fading = image->Tint().a;
    EXPECT_LT(fading, 1);
    EXPECT_GT(fading, button->colors.disabled.a);
    Tap({0, 0});
    button->Click();
    EXPECT_EQ(clicks, 1);
}

TEST_F(Controls, AreDisabledByGroupsAbove) {
    Object* page = Add("page", canvas, {1000, 1000});
    auto* group = page->Add<CanvasGroup>();
    Object* part = Add("part", page, {1000, 1000});
    auto* button = AddControl<Button>("button", part);
    group->SetInteractable(false);
    EXPECT_FALSE(button->IsInteractable());
    Frames(30);
    EXPECT_EQ(button->Get<Image>()->Tint(), button->colors.disabled);
    // A group that ignores its parents cuts the button off from the page's group, for interaction
    // as well as for alpha: the 0.5 set on the page below does not reach the image.
    part->Add<CanvasGroup>()->ignoreParentGroups = true;
    EXPECT_TRUE(button->IsInteractable());
    // Resets the tint at once; what is left of the disabled tint would otherwise count in
    // TotalAlpha.
    button->Get<Image>()->FadeTint(Color(), 0);
    group->SetAlpha(0.5f);
    EXPECT_EQ(button->Get<Image>()->TotalAlpha(), 1);
    part->Get<CanvasGroup>()->ignoreParentGroups = false;
    part->Get<CanvasGroup>()->SetAlpha(0.5f);
    button->Get<Image>()->FadeTint(Color(), 0);
    // With the groups joined again both count: 0.5 * 0.5 = 0.25.
    EXPECT_EQ(button->Get<Image>()->TotalAlpha(), 0.25f);
}

TEST_F(Controls, TogglesOfAGroupHaveOneOn) {
    auto* group = Add("group", canvas, {})->Add<ToggleGroup>();
    auto* first = AddControl<Toggle>("first", canvas, {-200, 0});
    auto* second = AddControl<Toggle>("second", canvas, {200, 0});
    std::vector<std::string> told;
    for (Toggle* toggle : {first, second}) {
        toggle->group = group;
        toggle->mark = Add("mark", toggle->object, {10, 10});
        // The toggle is captured by value, because the loop variable is gone when the callback
        // runs.
        toggle->onValueChanged.Add(toggle, [&told, toggle](bool on) {
            told.push_back(toggle->object->name + (on ? " on" : " off"));
        });
    }
    first->SetIsOn(true);
    Tap({200, 0});
    // The toggle that was on is turned off, and tells so, before the tapped one tells that it is
    // on.
    EXPECT_THAT(told, ElementsAre("first on", "first off", "second on"));
    EXPECT_FALSE(first->mark->IsActive());
    EXPECT_TRUE(second->mark->IsActive());
    told.clear();
    Tap({200, 0});
    second->SetIsOn(true);
    EXPECT_THAT(told, IsEmpty()) << "one stays on";
}

TEST_F(Controls, SlidersJumpToTheFingerAndFollowIt) {
    auto* slider = AddControl<Slider>("slider", canvas, {}, {400, 40});
    Object* track = Add("track", slider->object, {});
    track->Rect()->Stretch();
    slider->handle = Add("handle", track, {40, 40})->Rect();
    slider->handle->object->Add<Image>();
    slider->SetMaxValue(10);
    std::vector<float> values;
    slider->onValueChanged.Add(slider, [&](float value) { values.push_back(value); });

    Touch(TouchPhase::Began, {100, 0});
    // The slider reaches from -200 to 200, so a touch at 100 is (100 + 200) / 400 = 0.75 of the
    // way, or 7.5 of 10.
    EXPECT_FLOAT_EQ(slider->Value(), 7.5f);
    EXPECT_FLOAT_EQ(slider->handle->AnchorMin().x, 0.75f);
    Touch(TouchPhase::Moved, {102, 0});
    EXPECT_NEAR(slider->Value(), 7.55f, 1e-4f) << "without a threshold";
    Touch(TouchPhase::Moved, {900, 0});
    Touch(TouchPhase::Moved, {950, 0});
    Touch(TouchPhase::Ended, {950, 0});
    EXPECT_EQ(slider->Value(), 10);
    // The three are 7.5, 7.55 and 10; the move from 900 to 950 stays at the maximum and tells
    // nothing.
    EXPECT_EQ(values.size(), 3u) << "only real changes are told";

    Touch(TouchPhase::Began, {195, 0});  // at the edge of the handle, which stays under the finger
    EXPECT_EQ(slider->Value(), 10);
    // The handle's middle is at 200 and the finger took it 5 to the left of that. The offset is
    // kept, so a finger at 155 puts the middle at 160, which is 360 / 400 or 9. Without it the
    // press alone would have changed the value to 9.875.
    Touch(TouchPhase::Moved, {155, 0});
    EXPECT_NEAR(slider->Value(), 9, 1e-4f);
    Touch(TouchPhase::Ended, {155, 0});
}

TEST_F(Controls, SlidersKeepToTheirRange) {
    auto* slider = AddControl<Slider>("slider", canvas);
    slider->SetMaxValue(100);
    slider->SetValue(250);
    EXPECT_EQ(slider->Value(), 100);
    // A lower maximum pulls the value down with it. The range is now empty, and a division by its
    // length would give no usable number.
    slider->SetMaxValue(0);
    EXPECT_EQ(slider->Value(), 0);
    EXPECT_EQ(slider->NormalizedValue(), 0) << "also from 0 to 0";
}

TEST_F(Controls, InputFieldsTakeWhatIsTyped) {
    auto* field = AddControl<InputField>("field", canvas);
    field->label = Add("label", field->object, {200, 100})->Add<Text>();
    std::vector<std::string> ended;
    field->onEndEdit.Add(field, [&](const std::string& text) { ended.push_back(text); });
    auto press = [&](const char* key) {
        Input::FeedKey(key, true);
        Frames(1);
        Input::FeedKey(key, false);
        Frames(1);
    };
    // No field is being edited yet, so this text must go nowhere.
    Input::FeedText("ignored");
    Frames(1);
    Tap({0, 0});
    Frames(1);
    Input::FeedText("Zażó<b>");
    Frames(1);
    // The caret starts behind ">". One step left and a Backspace take the "b", another step and a
    // Backspace take the "ó", which must go as one character though it has two bytes. The caret is
    // then left between "ż" and "<".
    press("Left");
    press("Backspace");
    press("Left");
    press("Backspace");
    EXPECT_EQ(field->GetText(), "Zaż<>");
    field->characterLimit = 6;
    // Five characters are there and six are allowed, so only the "ł" gets in, at the caret.
    Input::FeedText("łść");
    Frames(1);
    press("Return");
    EXPECT_EQ(field->GetText(), "Zażł<>");
    // The label reads markup, so a typed "<" is shown through "<lt>", while the field's own text
    // stays as typed.
    EXPECT_EQ(field->label->GetText(), "Zażł<lt>>");
    EXPECT_THAT(ended, ElementsAre("Zażł<>"));

    Tap({0, 0});
    Frames(1);
    for (int i = 0; i < 3; ++i) {  // a held key repeats
        Input::FeedKey("Backspace", true);
        Frames(2);
    }
    Input::FeedKey("Backspace", false);
    Frames(1);
    // A new edit starts with the caret at the end, so the three strikes take ">", "<" and "ł".
    EXPECT_EQ(field->GetText(), "Zaż");
    press("Escape");
    EXPECT_EQ(field->GetText(), "Zażł<>");
    // Escape gives back the text from before the edit but tells an end, too. With that entry
    // removed one is left, and the tap elsewhere below makes it two.
    ended.pop_back();

    Tap({0, 0});
    Input::FeedText("!");
    Frames(1);
    Tap({0, 400});  // elsewhere
    EXPECT_EQ(ended.size(), 2u);
    EXPECT_FALSE(field->IsEditing());
}

TEST_F(Controls, ATapOnItsOwnButtonLeavesAFieldItsCursor) {
    auto* field = AddControl<InputField>("field", canvas);
    // A press on this object does not end the edit. If it did, the letters after the first tap on
    // it would be lost.
    field->button = AddControl<Button>("button", canvas, {0, -200})->object;
    Tap({0, 0});
    for (const char* letter : {"A", "d", "a"}) {
        Input::FeedText(letter);
        Frames(1);
        Tap({0, -200});
    }
    EXPECT_EQ(field->GetText(), "Ada");
    Tap({0, 400});  // elsewhere
    EXPECT_FALSE(field->IsEditing());
}

TEST_F(Controls, InputFieldsCopyAndPaste) {
    auto* field = AddControl<InputField>("field", canvas);
    field->label = Add("label", field->object, {200, 100})->Add<Text>();
    field->characterLimit = 8;
    auto press = [&](const char* with, const char* key) {
        for (bool isDown : {true, false}) {
            // The modifier is fed before its key, and both are down in the same frame, so the
            // field sees them together.
            Input::FeedKey(with, isDown);
            Input::FeedKey(key, isDown);
            Frames(1);
        }
    };
    Tap({0, 0});
    Input::FeedText("Ola");
    Frames(1);
    // The two characters of the line break become one blank, as the field has a single line: three
    // letters and four pasted characters make 7 of 8. The next paste has room for its first letter
    // only.
    Window::SetClipboard("żó\r\nł");
    press("Left Ctrl", "V");
    EXPECT_EQ(field->GetText(), "Olażó ł");
    press("Left Shift", "Insert");
    EXPECT_EQ(field->GetText(), "Olażó łż") << "as much as there is room for";

    press("Left Ctrl", "A");
    EXPECT_THAT(field->label->GetText(), StartsWith("<color=")) << "it is seen";
    press("Right Ctrl", "C");
    EXPECT_EQ(Window::Clipboard(), "Olażó łż");
    // Everything is still selected, so the typed character replaces the whole text.
    Input::FeedText("!");
    Frames(1);
    EXPECT_EQ(field->GetText(), "!");
    // Nothing has been selected anew, yet the cut takes the whole text and puts it on the
    // clipboard.
    press("Left Ctrl", "X");
    EXPECT_EQ(field->GetText(), "");
    press("Left Ctrl", "C");
    EXPECT_EQ(Window::Clipboard(), "!") << "nothing is no copy";
}

TEST_F(Controls, ALongTextIsSeenAroundItsCaret) {
    auto* field = AddControl<InputField>("field", canvas);
    field->label = Add("label", field->object, {200, 100})->Add<Text>();
    field->label->wraps = false;
    field->label->minSize = 24;
    field->label->ellipsis = true;
    auto seen = [&] { return field->label->GetText(); };
    Tap({0, 0});
    Input::FeedText(std::string(300, '.') + "end");
    Frames(1);
    EXPECT_THAT(seen(), HasSubstr("end|"));
    // The label is 200 wide; the 1 is for rounding. The text must be cut at its front to keep the
    // caret at its end in view.
    EXPECT_LE(field->label->PreferredSize().x, 201);
    Input::FeedKey("Home", true);
    Frames(1);
    EXPECT_THAT(seen(), StartsWith("|...."));
}

TEST_F(Controls, DropdownsLetChoose) {
    auto* dropdown = AddControl<Dropdown>("dropdown", canvas, {0, 300});
    dropdown->list = Add("list", canvas, {200, 300});
    auto* row = AddControl<Button>("row", dropdown->list, {}, {200, 100});
    Add("words", row->object, {200, 100})->Add<Text>();
    dropdown->row = row->object;
    dropdown->caption = Add("caption", dropdown->object, {200, 100})->Add<Text>();
    dropdown->icon = Add("icon", dropdown->object, {50, 50})->Add<Image>();
    Sprite star;
    // The icon shows this very sprite later, so the star has to outlive its use by the dropdown.
    // The first option has none, which hides the icon.
    dropdown->SetOptions({"one", "two", "three"}, {nullptr, &star, nullptr});
    EXPECT_FALSE(dropdown->icon->object->IsActive());
    dropdown->Close();
    row->object->SetActive(false);
    EXPECT_EQ(dropdown->caption->GetText(), "one");
    std::vector<int> values;
    dropdown->onValueChanged.Add(dropdown, [&](int value) { values.push_back(value); });
    Tap({0, 300});
    ASSERT_TRUE(dropdown->IsOpen());
    auto buttons = dropdown->list->FindAllInChildren<Button>();
    ASSERT_EQ(buttons.size(), 3u);
    buttons[1]->Click();
    Frames(1);
    EXPECT_THAT(values, ElementsAre(1));
    EXPECT_EQ(dropdown->caption->GetText(), "two");
    EXPECT_EQ(dropdown->icon->sprite, &star);
    EXPECT_FALSE(dropdown->IsOpen());
    // Index 1 no longer exists with a single option, so the choice falls back to 0, and that
    // change is told like one made by hand.
    dropdown->SetOptions({"only"});
    EXPECT_THAT(values, ElementsAre(1, 0));
}

TEST_F(Controls, KeysMoveTheSelection) {
    auto* left = AddControl<Button>("left", canvas, {-300, 0});
    auto* right = AddControl<Button>("right", canvas, {300, 0});
    auto* above = AddControl<Button>("above", canvas, {-300, 300});
    EXPECT_EQ(left->FindSelectableOnRight(), right);
    EXPECT_EQ(left->FindSelectableOnUp(), above);
    EXPECT_EQ(left->FindSelectableOnDown(), nullptr);
    left->Select();
    Input::FeedKey("Right", true);
    Frames(1);
    EXPECT_EQ(EventSystem::Selected(), right->object);
    // A selected object that is disabled loses the selection, and the search for neighbours passes
    // over it.
    right->SetInteractable(false);
    EXPECT_EQ(EventSystem::Selected(), nullptr);
    EXPECT_EQ(left->FindSelectableOnRight(), nullptr);
}
