/*
 * Tests lists that reuse their row objects, first through ProList alone and then through RowList,
 * which creates rows only for the visible part of a long list. The fixture builds a 300 by 300
 * scroll area and a sleeping row, 90 high, as the template that the helper copies. Tests scroll by
 * moving the content and then let a frame pass, so that the rows can follow.
 */
#include "base/register.h"
#include "engine/scenes/resources.h"
#include "engine/ui/image.h"
#include "engine/ui/scroll_rect.h"
#include "tests/engine/ui_test.h"
#include "ui/elements/row_list.h"

namespace {
struct ListedPlayer : ViewOf<ProListElementDM, ProListElement> {
    // The fill callback writes the index here; -1 marks a row that has not been filled.
    int shown = -1, recycled = 0;
    void OnRecycle() override { ++recycled; }
    BOOST_DESCRIBE_CLASS(ListedPlayer, (ProListElement), (), (), ())
};

class RecycledList : public UiTest {
protected:
    Object* content;
    ProListHelper* helper;

    void SetUp() override {
        UiTest::SetUp();
        Object* list = Add("List", canvas, {300, 300});
        list->Add<Image>();
        content = Add("Content", list, {300, 300});
        // Pivot and anchors at the top middle make an anchored y of 0 the start of the list, and a
        // larger y scrolls further down.
        content->Rect()->SetPivot({0.5f, 1});
        content->Rect()->SetAnchors({0.5f, 1}, {0.5f, 1});
        content->Rect()->SetAnchoredPosition({0, 0});
        list->Add<ScrollRect>()->content = content->Rect();
        Object* row = Object::CreateAsleep("Row");
        row->Add<RectTransform>()->SetSizeDelta({300, 90});
        row->Add<ListedPlayer>();
        helper = content->Add<ProListHelper>();
        helper->elementTemplate = row;
    }
};
}  // namespace
REGISTER(ListedPlayer);

TEST_F(RecycledList, RowsWaitForTheirNextUse) {
    ProList<ListedPlayer> list(helper);
    ListedPlayer* first = list.AddNew({10, 20}, 90);
    ListedPlayer* second = list.AddNew();
    EXPECT_EQ(Vector2(first->object->LocalPosition()), Vector2(10, 20));
    EXPECT_EQ(first->object->LocalAngle(), 90);
    first->Init(nullptr);
    second->Init(nullptr);

    list.Recycle(first);
    EXPECT_FALSE(first->object->IsActive());
    EXPECT_EQ(list.Count(), 1);
    // The waiting row is reused and joins the end of the list. It is still initialised and ignores
    // the position given here.
    EXPECT_EQ(list.AddNew({50, 50}), first);
    EXPECT_TRUE(first->object->IsActive() && first->IsInit());
    EXPECT_EQ(list.ToArray(), (std::vector{second, first}));
    EXPECT_EQ(Vector2(first->object->LocalPosition()), Vector2(10, 20));  // its owner places it

    list.RecycleAll();
    EXPECT_EQ(list.Count(), 0);
    EXPECT_EQ(list.AddNew(), second);
    // Unlike Recycle above, RecycleAll also ends the initialised state.
    EXPECT_FALSE(second->IsInit());
    second->Init(nullptr);
    list.Recycle(second);
    // Dispose must also reach rows that are only waiting for reuse, such as this one.
    list.Dispose();
    EXPECT_FALSE(second->IsInit());
}

TEST_F(RecycledList, ARowOfAnotherListIsLeftAlone) {
    ProList<ListedPlayer> list(helper), other(helper);
    ListedPlayer* row = other.AddNew();
    // With true as second argument the list leaves a row it doesn't hold; with false, below, it
    // removes it all the same. The frame after each call lets a deferred removal take effect
    // before the count.
    list.Remove(row, true, true);
    Frames(1);
    EXPECT_EQ(content->Children().size(), 1u);
    list.Remove(row, false, true);
    Frames(1);
    EXPECT_EQ(content->Children().size(), 0u);
}

TEST_F(RecycledList, TheKitsLongListShowsItsRowsFromTheTop) {
    // Copied asleep so that the row template can be exchanged before anything in the list wakes
    // and uses it.
    Object* list = Resources::Template("UI/LongList")->CopyAsleep(canvas);
    Object* longContent = list->FindChild("View/Content");
    longContent->Get<ProListHelper>()->elementTemplate = helper->elementTemplate;
    list->Wake();
    longContent->Get<RowList>()->Show(100, [](ProListElement*, int) {});
    EXPECT_EQ(longContent->Children().size(), 6u);  // 600 high, a row and its gap 104
    Rect first = longContent->Children()[0]->Rect()->RectIn(list->Rect());
    // The list is 600 high and measured from its centre, so its top edge lies at 300.
    EXPECT_NEAR(first.y + first.height, 300, 0.01f);
    EXPECT_NEAR(first.width, 800, 0.01f);
}

TEST_F(RecycledList, AThousandRowsNeedOnlyThoseThatAreSeen) {
    auto* rows = content->Add<RowList>();
    rows->spacing = 10;
    rows->Show(1000, [](ProListElement* row, int index) { static_cast<ListedPlayer*>(row)->shown = index; });
    auto seen = [&] {  // from the top down, with their places checked
        std::string all;
        std::map<int, ListedPlayer*> byIndex;
        for (auto* row : content->FindAllInChildren<ListedPlayer>()) byIndex[row->shown] = row;
        for (auto [index, row] : byIndex) {
            all += std::to_string(index) + " ";
            // Rows repeat every 100, 90 high plus a gap of 10, and are placed by their centres:
            // row 2 lies at -45 - 200 = -245.
            EXPECT_NEAR(row->object->Rect()->AnchoredPosition().y, -45 - index * 100, 0.01f);
        }
        return all;
    };
    EXPECT_EQ(seen(), "0 1 2 ");
    // The window is 300 high. At 50 it cuts rows 0 and 3, so four are needed; at 95 row 0, which
    // ends at 90, is gone. The content is 1000 * 100 - 10 = 99990 high, so 99690 is the very end.
    struct {
        float y;
        std::string seen;
    } cases[] = {{50, "0 1 2 3 "},        {95, "1 2 3 "},          {200, "2 3 4 "},
                 {70095, "701 702 703 "}, {99690, "997 998 999 "}, {0, "0 1 2 "}};
    for (const auto& [y, expected] : cases) {
        content->Rect()->SetAnchoredPosition({0, y});
        Frames(1);
        EXPECT_EQ(seen(), expected) << "at " << y;
    }
    // Four is the most that one position needs, so even the long jumps must have reused rows.
    EXPECT_LE(content->Children().size(), 4u);
    rows->Show(2, [](ProListElement* row, int index) { static_cast<ListedPlayer*>(row)->shown = index; });
    EXPECT_EQ(seen(), "0 1 ");
}
