/*
 * Moves scroll lists with simulated touches and checks where their content ends up. AddList builds
 * a list and points the shared content member at what it scrolls. Drag puts a finger down and
 * moves it but doesn't lift it, so tests look at the state in mid drag and then send
 * TouchPhase::Ended themselves. The drag flags of ScrollRectNested are static, so they belong to
 * no single list.
 */
#include "engine/ui/image.h"
#include "tests/engine/ui_test.h"
#include "ui/elements/scroll_rects.h"

namespace {
// A list of 300 x 300 units in the middle, with a content of 300 x 900 that begins at its top.
class Scrolling : public UiTest {
protected:
    // The content of the list that AddList made last; a test with two lists must save the first
    // one's before it adds the second.
    RectTransform* content;

    template <class T>
    T* AddList(Object* parent, Vector2 contentSize = {300, 900}) {
        Object* list = Add("List", parent, {300, 300});
        list->Add<Image>();
        auto* scroll = list->Add<T>();
        content = Add("Content", list, contentSize)->Rect();
        // With pivot and anchors at the top, y is 0 at the top and grows as the list scrolls down.
        // 900 units in a list of 300 end at y = 600.
        content->SetPivot({0.5f, 1});
        content->SetAnchors({0.5f, 1}, {0.5f, 1});
        content->SetAnchoredPosition({0, 0});
        scroll->content = content;
        scroll->inertia = false;
        return scroll;
    }
    // Movement before the list takes the touch as a drag may be lost, so tests demand less than
    // the full way, such as more than 40 of 100.
    void Drag(Vector2 by) {
        Touch(TouchPhase::Began, {0, 0});
        Touch(TouchPhase::Moved, by / 2);
        Touch(TouchPhase::Moved, by);
    }
};
}  // namespace

TEST_F(Scrolling, OvershootEndsAtItsLimit) {
    auto* list = AddList<ProScrollRect>(canvas);
    list->horizontal = false;
    list->limitElasticityVertical = true;
    list->verticalElasticOffset = 20;
    Drag({0, -280});
    // The finger pulls 280 beyond the top, but the content follows no further than the offset of
    // 20.
    EXPECT_NEAR(content->AnchoredPosition().y, -20, 0.01f);
    Touch(TouchPhase::Ended, {0, -280});
    Frames(60);
    EXPECT_NEAR(content->AnchoredPosition().y, 0, 0.5f);

    content->SetHeight(100);  // smaller than the list: it can't move at all
    list->verticalElasticOffset = 0;
    Drag({0, -280});
    EXPECT_NEAR(content->AnchoredPosition().y, 0, 0.01f);
}

TEST_F(Scrolling, AListInsideAnotherLeavesItTheOtherDirection) {
    auto* outer = AddList<ScrollRect>(canvas, {900, 300});
    outer->vertical = false;
    // The next AddList overwrites content.
    RectTransform* outerContent = content;
    auto* inner = AddList<ScrollRectNested>(outerContent->object);
    inner->horizontal = false;
    inner->parentScrollRect = outer;

    // Mostly sideways, so the outer list moves. The inner content must stay at exactly 0 although
    // the finger also went up by 40.
    Drag({-100, 40});
    EXPECT_TRUE(ScrollRectNested::Dragging);
    EXPECT_LT(outerContent->AnchoredPosition().x, -40);
    EXPECT_EQ(content->AnchoredPosition().y, 0);
    Touch(TouchPhase::Ended, {-100, 40});
    EXPECT_FALSE(ScrollRectNested::Dragging);

    float x = outerContent->AnchoredPosition().x;
    // Now mostly upwards: the inner list scrolls and the outer one keeps its place.
    Drag({60, 100});
    EXPECT_EQ(outerContent->AnchoredPosition().x, x);
    EXPECT_GT(content->AnchoredPosition().y, 40);
    inner->object->SetActive(false);  // in the middle of the drag
    EXPECT_FALSE(ScrollRectNested::Dragging);
    Touch(TouchPhase::Ended, {60, 100});
}

TEST_F(Scrolling, AListOnAPageLeavesItTheSwipes) {
    auto* list = AddList<ScrollRectNested>(canvas);
    list->detectVerticalMoveOnly = true;
    Drag({100, 20});
    EXPECT_FALSE(ScrollRectNested::Dragging);
    Touch(TouchPhase::Ended, {100, 20});

    // While a page is dragged the list refuses even a vertical drag, which it would otherwise
    // take.
    ScrollRectNested::PageDragging = true;
    Drag({0, 100});
    EXPECT_FALSE(ScrollRectNested::Dragging);
    EXPECT_EQ(content->AnchoredPosition(), Vector2());
}

TEST_F(Scrolling, AGlideEndsAtTheBottomAndUnderAFinger) {
    auto* list = AddList<ScrollRectNested>(canvas);
    // The target is far beyond the end, so it is cut to 900 - 300 = 600. The glide of 0.45 seconds
    // takes 27 frames at 60 a second.
    list->ScrollTo(5000, 0.45f);
    Frames(40);
    EXPECT_FLOAT_EQ(content->AnchoredPosition().y, 600);
    list->ScrollTo(0, 0.45f);
    Frames(10);
    // Ten frames into the glide the content is still on its way, so a touch that failed to stop it
    // would show as a different y.
    Touch(TouchPhase::Began, {0, 0});
    float y = content->AnchoredPosition().y;
    EXPECT_GT(y, 0);
    Frames(10);
    EXPECT_EQ(content->AnchoredPosition().y, y);
}

TEST_F(Scrolling, ItemsOutsideTheListAreSwitchedOff) {
    auto* list = AddList<ScrollRect>(canvas);
    // Scrolled by 200, the list shows the content from -200 to -500. The second item spans -100 to
    // -200 and just touches that; the last one begins at -501.
    struct Item {
        Vector2 size;
        float y;  // of its middle, from the content's top
        bool isSeen;
    } items[] = {{{300, 100}, -50, false},    // 200 of the content have left at the top
                 {{300, 100}, -150, true},    // its edge touches the list's
                 {{300, 800}, -400, true},    // larger than the list
                 {{300, 100}, -551, false}};  // just below
    std::vector<RectTransform*> views;
    for (const Item& item : items) {
        Object* object = Add("Item", content->object, item.size);
        object->Rect()->SetAnchors({0.5f, 1}, {0.5f, 1});
        object->Rect()->SetAnchoredPosition({0, item.y});
        views.push_back(Add("View", object, item.size)->Rect());
        // The component sits on the item and switches the child, so it stays active itself and can
        // bring the view back.
        object->Add<ScrollItemDisabler>()->view = views.back();
    }
    Frames(1);
    content->SetAnchoredPosition({0, 200});
    Frames(1);
    for (size_t i = 0; i < views.size(); ++i)
        EXPECT_EQ(views[i]->object->IsActive(), items[i].isSeen) << "item " << i;
    list->SetVerticalNormalizedPosition(1);
    Frames(1);
    EXPECT_TRUE(views[0]->object->IsActive());
}

TEST_F(Scrolling, AListOnAFlattenedPageStaysAtItsTop) {
    Object* page = Add("Page", canvas, {500, 500});
    // A scale of zero can't be inverted, so positions converted into this page's space have no
    // sensible value; the content must not take one over.
    page->SetLocalScale({0, 0, 0});
    AddList<ScrollRectNested>(page);
    Frames(10);
    EXPECT_EQ(content->AnchoredPosition(), Vector2());
}

TEST_F(Scrolling, ARectIsFoundOnTheScreen) {
    RectTransform* item = Add("Item", canvas, {40, 20})->Rect();
    Frames(1);
    // Points one unit inside two opposite corners must hit the item and one just outside must
    // miss, which pins down both place and size.
    const Rect seen = ScrollItemDisabler::RectTransformToScreenSpace(*item);
    EXPECT_TRUE(item->Contains({seen.x + 1, seen.y + 1}));
    EXPECT_TRUE(item->Contains({seen.x + seen.width - 1, seen.y + seen.height - 1}));
    EXPECT_FALSE(item->Contains({seen.x - 1, seen.y + 1}));
}
