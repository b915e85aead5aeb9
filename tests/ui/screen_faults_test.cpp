/*
 * Tests the search for layout and text mistakes on a screen. Each case starts from the same sound
 * screen, a button with a label and a hidden veil, spoils one thing and states which fault must be
 * found, or that there is none. Many cases come in pairs, one just inside the rule and one just
 * outside.
 */
#include "testing/screen_faults.h"
#include <gmock/gmock.h>
#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "engine/ui/layout.h"
#include "engine/ui/scroll_rect.h"
#include "engine/ui/text.h"
#include "tests/engine/ui_test.h"

namespace {
using ScreenFaults = UiTest;

TEST_F(ScreenFaults, EachIsFoundAndASoundScreenHasNone) {
    Object *button, *veil;
    Text* label;
    auto cover = [&](Vector2 size) {
        veil->Rect()->SetSize(size);
        veil->SetActive(true);
    };
    // Pictures are 150 wide in a line of 400: two take 300 and fit, three take 450 and stick out.
    auto addLine = [&](Object* frame, int count) {
        Object* line = Add("Line", frame, {400, 100});
        line->Add<HorizontalLayout>();
        for (int i = 0; i < count; ++i)
            Add("Picture", line, {150, 100})->Add<Image>()->sprite = Sprite::Find("kit/inset");
        return line;
    };
    // Reaches from 160 to 220, while the button ends at 200. Directly in the button this overhang
    // is accepted, but inside another part of it it is reported.
    auto addSmallButton = [&](Object* parent) { Add("Small", parent, {60, 60}, {190, 0})->Add<Button>(); };
    // A null fault means that nothing may be found. The functions capture by reference, so they
    // work on the objects built anew for each round.
    const std::pair<const char*, std::function<void()>> cases[] = {
        {nullptr, [] {}},
        {"leaves its box", [&] { label->SetText("Far more words than one button can ever hold"); }},
        {"leaves its box", [&] { label->wraps = false, label->SetText("One line that is too long"); }},
        {nullptr,
         [&] { label->minSize = 10, label->SetText("Far more words than one button can ever hold"); }},
        {"leaves the screen",
         [&] {
             // The label is 300 wide and reaches from 370 to 670, but the canvas ends at 540.
             label->object->Rect()->SetAnchoredPosition({520, 0});
         }},
        {"a key", [&] { label->SetText("CLAIM"); }},
        {"a key", [&] { label->SetText("NO_KEY"); }},
        {"a key", [&] { label->SetText("Win {0}"); }},
        {"acts as a tag", [&] { label->SetText("<b><b>Bea</b> won"); }},
        {nullptr, [&] { label->SetText(Concat("<b>", Text::Escape("<b>Bea"), "</b> won")); }},
        {"picture is missing", [&] { button->Get<Image>()->sprite = nullptr; }},
        {"off the screen",
         [&] {
             button->Rect()->SetAnchoredPosition({400, 0});
         }},
        {"lies under",
         [&] {
             // Hides only the middle of the button and counts as a fault, whereas a veil over the
             // whole screen, as in the next case, does not.
             cover({200, 200});
         }},
        {nullptr,
         [&] {
             cover({1080, 1920});
         }},
        {nullptr, [&] { label->SetText("CLAIM"), button->Add<CanvasGroup>()->SetAlpha(0); }},
        {nullptr, [&] { addLine(button, 2); }},
        {"Picture: it leaves Canvas/Button", [&] { addLine(button, 3); }},
        {nullptr,
         [&] {
             // The same three pictures as above, but as the content of a scroll area they may be
             // wider than the frame.
             Object* line = addLine(button, 3);
             line->Get<HorizontalLayout>()->fitWidth = true;
             button->Add<ScrollRect>()->content = line->Rect();
         }},
        {nullptr, [&] { addSmallButton(button); }},
        {"Small: it leaves Canvas/Button", [&] { addSmallButton(Add("Part", button, {})); }},
    };
    for (int index = 0; const auto& [fault, spoil] : cases) {
        SCOPED_TRACE(index++);
        button = Add("Button", canvas, {400, 100});
        button->Add<Image>()->sprite = Sprite::Find("kit/button_gold");
        button->Add<Button>();
        label = Add("Label", button, {300, 60})->Add<Text>();
        label->SetText("Claim");
        veil = Add("Veil", canvas, {});
        veil->Add<Image>()->SetColor({0, 0, 0, 0.5f});
        veil->SetActive(false);
        spoil();
        // Lets the layout settle, so that the search sees the final places.
        Frames(1);
        // Exactly one fault is expected, so a mistake that is reported twice fails too.
        if (fault)
            EXPECT_THAT(FindScreenFaults(), testing::ElementsAre(testing::HasSubstr(fault)));
        else
            EXPECT_THAT(FindScreenFaults(), testing::IsEmpty());
        // Removed at once, since the search covers the whole screen and would find leftovers in
        // the next round.
        button->DestroyNow();
        veil->DestroyNow();
    }
}
}  // namespace
