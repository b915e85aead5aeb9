/*
 * Checks layout widgets by the numbers they produce: columns, rows and grids that place children,
 * scalers for the safe area, a sliding text, an element as high as its text, and a bound value
 * inside a localized sentence. The container tests put a widget on a 330 by 50 object, add
 * children and compare positions and sizes, also after Refresh(), which lays out anew and may give
 * another size than adding did. The later tests change an input, run frames where the widget needs
 * them, and read the result back.
 */
#include <gmock/gmock.h>
#include "base/register.h"
#include "engine/ui/layout.h"
#include "engine/ui/text.h"
#include "spare/ui/widgets/bounding_text.h"
#include "spare/ui/widgets/localize_format_string.h"
#include "spare/ui/widgets/text_height_layout.h"
#include "tests/engine/ui_test.h"
#include "ui/binding/binding_context.h"
#include "ui/binding/observable_object.h"
#include "ui/binding/text_binder.h"
#include "ui/localization/localization_service.h"
#include "ui/widgets/safe_area.h"
#include "ui/widgets/stacked_content.h"

using testing::ElementsAre;

namespace {
class LayoutWidgets : public UiTest {
protected:
    template <class Content>
    Content* AddContainer() {
        return Add("Container", canvas, {330, 50})->Add<Content>();
    }
    // Static, so that the lambdas of the case table, which capture nothing and become function
    // pointers, can call it. The child hangs below the container but is not in contentObjects
    // until AddObject() or one of its kin takes it.
    static RectTransform* AddChild(Behaviour* container, Vector2 size = {100, 100}) {
        return Add("Child", container->object, size)->Rect();
    }
    // Folds both axes into one number, so that one helper serves columns, which go down, and rows,
    // which go left: (0, -115) gives 115 and (-65, 0) gives 65. A step to the right would lower
    // the number.
    static std::vector<float> Offsets(const ContentObjects& objects) {
        std::vector<float> offsets;
        for (const auto& object : objects)
            offsets.push_back(-object->AnchoredPosition().y - object->AnchoredPosition().x);
        return offsets;
    }
};
}  // namespace

TEST_F(LayoutWidgets, AColumnGrowsWithItsChildren) {
    auto* column = AddContainer<GUIVerticalContent>();
    column->spacing = 10;
    column->AddObject(AddChild(column));
    column->AddObject(AddChild(column));
    EXPECT_EQ(column->Height(), 210);
    column->Refresh();
    EXPECT_EQ(column->Height(), 220) << "a refresh counts the last spacing, too";

    // The new padding reaches the first child with the next Refresh(). Until then an insertion
    // moves what stands from index 1 on, to 5 + 100 + 10 = 115 and 115 + 40 + 10 = 165, while the
    // first child stays at 0.
    column->paddingTop = 5;
    RectTransform *low = AddChild(column, {100, 40}), *first = AddChild(column, {100, 20});
    column->AddObjectAt(low, 1);
    EXPECT_THAT(Offsets(column->contentObjects), ElementsAre(0, 115, 165));
    column->Refresh();
    column->AddObjectAsFirst(first);
    EXPECT_THAT(Offsets(column->contentObjects), ElementsAre(5, 35, 145, 195));
    // The last child ends at 195 + 100 = 295; the other 10 are the last spacing, which the
    // Refresh() before has counted in.
    EXPECT_EQ(column->Height(), 305);
    EXPECT_EQ(column->GetObjectPosition(low), 145);
    EXPECT_EQ(column->GetCurrentConcentSize(true), 305);

    column->RemoveObject(first);
    EXPECT_THAT(Offsets(column->contentObjects), ElementsAre(5, 115, 165));
    // The two errors counted below fit this question about a child that is gone and the second
    // attempt to remove it.
    EXPECT_EQ(column->GetObjectNormalizedPosition(first), -1);
    column->RemoveObject(first);
    EXPECT_EQ(TakeErrors().size(), 2);

    low->object->DestroyNow();  // screens clear their children themselves
    column->Refresh();
    EXPECT_THAT(Offsets(column->contentObjects), ElementsAre(5, 115));
    column->contentObjects[0]->object->SetActive(false);
    column->Refresh();
    // 5 + 100 + 10 + 100 + 10, the same as with both children active.
    EXPECT_EQ(column->Height(), 225) << "an inactive child keeps its place";
    column->contentObjects[1]->object->SetActive(false);
    column->Refresh();
    // With no active child left even the padding of 5 is dropped.
    EXPECT_EQ(column->Height(), 0);
}

TEST_F(LayoutWidgets, ChildrenCloseUpWhereOneWasDestroyed) {
    using Column = GUIVerticalContent;
    struct Case {
        void (*change)(Column* column, RectTransform* last);
        std::vector<float> offsets;
    } cases[] = {
        {[](Column* column, RectTransform* last) { column->RemoveObject(last); }, {0, 110}},
        {[](Column* column, RectTransform*) { column->AddObject(AddChild(column)); }, {0, 110, 220, 330}},
        {[](Column* column, RectTransform*) { column->AddObjectAt(AddChild(column), 1); },
         {0, 110, 220, 330}},
        {[](Column* column, RectTransform*) { column->AddObjectAsFirst(AddChild(column)); },
         {0, 110, 220, 330}}};
    // The first of four children is destroyed without RemoveObject(), so the next change has to
    // notice it. Three are left for 0, 110 and 220: removing the last gives two offsets, and
    // adding one gives four, wherever it goes in. The message on failure is the index of the case.
    for (const Case& c : cases) {
        auto* column = AddContainer<Column>();
        column->spacing = 10;
        for (int i = 0; i < 4; ++i) column->AddObject(AddChild(column));
        column->contentObjects[0]->object->DestroyNow();
        // Nothing has dropped the dead entry yet, so index 3 is still the last child.
        c.change(column, column->contentObjects[3]);
        EXPECT_EQ(Offsets(column->contentObjects), c.offsets) << &c - cases;
    }

    auto* row = AddContainer<GUIHorizontalContent>();
    auto* grid = AddContainer<GUIGridContent>();
    for (int i = 0; i < 2; ++i) {
        row->AddObject(AddChild(row));
        grid->AddObject(AddChild(grid));
    }
    grid->rowHeight = 50;
    for (ContentObjects* objects : {&row->contentObjects, &grid->contentObjects})
        objects->front()->object->DestroyNow();
    row->AddObject(AddChild(row));
    grid->AddObject(AddChild(grid));
    EXPECT_THAT(Offsets(row->contentObjects), ElementsAre(0, 100));
    // One child to a row: the second stands one rowHeight of 50 lower.
    EXPECT_THAT(Offsets(grid->contentObjects), ElementsAre(0, 50));
}

TEST_F(LayoutWidgets, ARowIsFilledFromTheRight) {
    auto* row = AddContainer<GUIHorizontalContent>();
    row->spacing = 10;
    row->paddingLeft = 5;
    row->AddObject(AddChild(row));
    row->AddObjectAsFirst(AddChild(row, {50, 20}));
    // The row starts at its right edge, and paddingLeft is applied there: 5, then 5 + 50 + 10 =
    // 65. The width is 65 + 100 = 165 until Refresh() adds a last spacing.
    EXPECT_THAT(Offsets(row->contentObjects), ElementsAre(5, 65));
    EXPECT_EQ(row->RTransform()->Width(), 165);
    EXPECT_EQ(row->RTransform()->Height(), 50);
    row->Refresh();
    EXPECT_EQ(row->RTransform()->Width(), 175);
}

TEST_F(LayoutWidgets, AGridPutsItsChildrenIntoRows) {
    auto* grid = AddContainer<GUIGridContent>();
    grid->paddingTop = 20;
    grid->paddingLeft = 30;
    grid->spacingVertical = 4;
    grid->spacingHorizontal = 6;
    grid->rowHeight = 50;
    grid->objectsInRow = 3;
    grid->Refresh();
    // The height is the padding plus 56 for a row with its spacing, less one spacing: 20 + 0 * 56
    // - 6 = 14 for the empty grid, and 20 + 2 * 56 - 6 = 126 for five children in rows of three.
    EXPECT_EQ(grid->RTransform()->Height(), 14);
    for (int i = 0; i < 5; ++i) grid->AddObject(AddChild(grid));
    // Index 4 is the second place of the second row. spacingVertical parts the columns and
    // spacingHorizontal the rows, so the 4 goes into x and the 6 into y.
    EXPECT_EQ(grid->contentObjects[4]->AnchoredPosition(), (Vector2{30 + 100 + 4, -(20 + 50 + 6)}));
    EXPECT_EQ(grid->RTransform()->Height(), 126);

    auto* shared = AddContainer<GUIContentRow>();
    shared->maxCount = 2;
    shared->spacing = 30;
    RectTransform* children[] = {AddChild(shared), AddChild(shared), AddChild(shared)};
    for (RectTransform* child : children) shared->AddObject(child);
    // 330 less the spacing of 30 leaves 150 for either of two children, so the second is at -(150
    // + 30 + 150). The third is refused with an error.
    EXPECT_EQ(children[0]->AnchoredPosition().x, -150);
    EXPECT_EQ(children[1]->AnchoredPosition().x, -330);
    EXPECT_THAT(TakeErrors(), ElementsAre("Cant add more objects to row."));
}

TEST_F(LayoutWidgets, TheInterfaceStaysOutOfTheNotch) {
    // The expected shares fit a screen 960 high: 48 / 960 = 0.05, (48 + 816) / 960 = 0.9 and 816 /
    // 960 = 0.85. Anchors take the lower and upper edge, the viewport takes an edge and a height.
    Input::SetSafeArea({0, 48, 540, 816});
    Object* safe = Add("Safe", canvas, {});
    safe->Add<UINotchScaler>();
    Frames(1);
    EXPECT_EQ(safe->Rect()->AnchorMin(), (Vector2{0, 0.05f}));
    EXPECT_EQ(safe->Rect()->AnchorMax(), (Vector2{1, 0.9f}));

    camera->object->Add<SafeAreaScaler>();
    EXPECT_EQ(camera->viewport, (Rect{0, 0.05f, 1, 0.85f}));
}

TEST_F(LayoutWidgets, ATextThatIsTooWideSlidesBackAndForth) {
    Object* frame = Add("Frame", canvas, {200, 50});
    Object* text = Add("Text", frame, {180, 50}, {0, 7});
    text->Add<BoundingText>();
    auto place = [&] { return text->Rect()->AnchoredPosition(); };
    Frames(60);
    EXPECT_EQ(place(), (Vector2{0, 7})) << "it fits";

    text->Rect()->SetWidth(300);  // 50 to each side, a second's way
    Frames(16);
    EXPECT_EQ(place().x, 0) << "it waits a moment";
    Frames(64);
    EXPECT_EQ(place(), (Vector2{-50, 7}));
    // A rest of 18 frames at the end, then 60 for the 50 units back to the middle, give or take 5.
    // The next 62 reach the other end.
    Frames(18 + 60);
    EXPECT_NEAR(place().x, 0, 5);
    Frames(62);
    EXPECT_EQ(place().x, 50);
}

TEST_F(LayoutWidgets, ALayoutElementIsAsHighAsItsText) {
    Object* label = Add("Label", canvas, {400, 50});
    auto* text = label->Add<Text>();
    text->SetText("one<br>two");
    // Asleep, so that the fields can be filled before Wake().
    Object* row = Object::CreateAsleep("Row", canvas);
    auto* element = row->Add<LayoutElement>();
    auto* follower = row->Add<TextHeightLayout>();
    follower->Text = text;
    follower->Element = element;
    follower->BaseHeight = 20;
    row->Wake();
    Frames(2);
    float two = text->PreferredSize().y;
    EXPECT_EQ(element->preferredHeight, two + 20);
    text->SetText("one");
    // No frame runs after SetText(), so the height has to follow at once. One line plus 20 must be
    // less than two lines.
    EXPECT_LT(element->preferredHeight, two);
}

namespace {
struct ArenaNumber : ObservableObject {
    int Number = 3;
    BOOST_DESCRIBE_CLASS(ArenaNumber, (ObservableObject), (Number), (), ())
};
}  // namespace

TEST_F(LayoutWidgets, AValueStandsInASentenceOfThePresentLanguage) {
    LocalizationService* service = LocalizationService::Instance();
    service->SetLanguage(LanguageInfo::English);
    Object* label = Object::CreateAsleep("Label", canvas);
    auto* text = label->Add<Text>();
    auto* binder = label->Add<TextBinder>();
    // The binder finds the member by this string through the description of ArenaNumber, so it
    // must match the field's name.
    binder->LabelBinding.MemberName = "Number";
    auto* pattern = label->Add<LocalizeFormatString>();
    pattern->File = "Texts";
    pattern->Key = "FT_INVENTORY_AVATAR_FROM_HIGHER_ARENA_LOCKED";
    label->Wake();
    ArenaNumber arena;
    binder->SetModel(&arena);
    EXPECT_EQ(text->GetText(), "This champion waits for you in arena 3.");
    service->SetLanguage(LanguageInfo::Polish);
    // Checked by its end and by not being the English sentence, so the Polish wording may change
    // as long as the number stands last.
    EXPECT_THAT(text->GetText(), testing::EndsWith(" 3."));
    EXPECT_THAT(text->GetText(), testing::Not(testing::StartsWith("This")));
    service->SetLanguage(LanguageInfo::English);
}

REGISTER(ArenaNumber);
