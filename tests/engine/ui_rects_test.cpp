/*
 * Checks where rects end up: from anchors, pivots and margins, through changes of parent, screen
 * and camera, from scene files, and under layout groups and tweens. Most tests build a small tree
 * on the canvas, change one thing and compare positions and sizes worked out by hand. Some changes
 * show at once, while layout groups, tweens and a canvas following its camera are given frames to
 * run.
 */
#include <gmock/gmock.h>
#include "engine/app/input.h"
#include "engine/draw/camera.h"
#include "engine/motion/animated_member.h"
#include "engine/scenes/scene.h"
#include "engine/ui/canvas.h"
#include "engine/ui/layout.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text.h"
#include "engine/ui/tweens.h"
#include "tests/engine/content_test.h"
#include "tests/engine/ui_test.h"

using testing::ElementsAre;
using testing::HasSubstr;

using Rects = UiTest;

TEST_F(Rects, StandWhereTheirAnchorsAndPivotSay) {
    Object* parent = Add("parent", canvas, {400, 200});
    RectTransform* child = Add("child", parent, {100, 50})->Rect();
    // A size delta adds to the span between the anchors. The third case spans all of 400 x 200, so
    // -50 and -20 leave 350 x 180, and its left edge is 200 + 5 - 175 = 30.
    struct Case {
        Vector2 anchorMin, anchorMax, pivot, position, sizeDelta;
        Rect expected;  // from the parent's lower left corner
    } cases[] = {
        {{0.5f, 0.5f}, {0.5f, 0.5f}, {0.5f, 0.5f}, {0, 0}, {100, 50}, {150, 75, 100, 50}},
        {{0, 1}, {0, 1}, {0, 1}, {10, -20}, {100, 50}, {10, 130, 100, 50}},
        {{0, 0}, {1, 1}, {0.5f, 0.5f}, {5, 0}, {-50, -20}, {30, 10, 350, 180}},
        {{0, 0}, {1, 0}, {0.5f, 0}, {0, 0}, {0, 60}, {0, 0, 400, 60}},
    };
    for (const Case& c : cases) {
        child->SetAnchors(c.anchorMin, c.anchorMax);
        child->SetPivot(c.pivot);
        child->SetSizeDelta(c.sizeDelta);
        child->SetAnchoredPosition(c.position);
        Rect own = child->GetRect();
        // The own rect counts from the pivot and the local position from the parent's middle.
        // Adding half of 400 x 200 makes both count from the lower left corner.
        Vector2 corner = Vector2(child->object->LocalPosition()) + Vector2{own.x + 200, own.y + 100};
        EXPECT_EQ((Rect{corner.x, corner.y, own.width, own.height}), c.expected);
        EXPECT_EQ(child->AnchoredPosition(), c.position);
    }
}

TEST_F(Rects, FollowTheirParentAtOnceAndKeepTheirOwnMembers) {
    Object* parent = Add("parent", canvas, {400, 200});
    RectTransform* corner = Add("corner", parent, {100, 50})->Rect();
    corner->SetAnchors({1, 1}, {1, 1});
    corner->SetAnchoredPosition({-60, -30});
    RectTransform* filling = Add("filling", parent, {})->Rect();
    filling->Stretch(10, 20, 30, 40);
    int resized = 0;
    // Added after Stretch, so that only the parent's change is counted.
    filling->onResized.Add(filling, [&] { ++resized; });

    parent->Rect()->SetSize({600, 300});
    // No frame has run yet. The anchor is now the corner (300, 150) of the wider parent, and -60
    // and -30 from there give (240, 120).
    EXPECT_EQ(Vector2(corner->object->LocalPosition()), (Vector2{240, 120}));
    EXPECT_EQ(corner->AnchoredPosition(), (Vector2{-60, -30}));
    // The margins stay: 600 - 10 - 30 = 560 and 300 - 20 - 40 = 240.
    EXPECT_EQ(filling->Size(), (Vector2{560, 240}));
    EXPECT_EQ(resized, 1);

    corner->object->SetLocalPosition({0, 0});  // moved as an object, such as by a tween
    // The parent's middle is (-300, -150) away from its upper right corner. From here on this is
    // the kept member, and the next resize leaves it as it is.
    EXPECT_EQ(corner->AnchoredPosition(), (Vector2{-300, -150}));
    parent->Rect()->SetSize({400, 200});
    EXPECT_EQ(corner->AnchoredPosition(), (Vector2{-300, -150}));
}

TEST_F(Rects, KeepTheirWorldPlaceOrTheirMembersInAnotherParent) {
    Object* left = Add("left", canvas, {200, 200});
    left->Rect()->SetAnchoredPosition({-100, 0});
    Object* right = Add("right", canvas, {400, 400});
    right->Rect()->SetAnchoredPosition({200, 0});
    Object* child = Add("child", left, {50, 50});
    child->Rect()->SetAnchors({1, 1}, {1, 1});
    child->Rect()->SetAnchoredPosition({-10, -10});
    Vector2 place = child->Position();
    child->SetParent(right);
    EXPECT_NEAR(child->Position().x, place.x, 1e-4f);
    // The place in the world stays, so the member takes up the difference. The upper right corner
    // of the left parent is at x = 0, that of the right one at 200 + 200 = 400, and -10 becomes
    // -410.
    EXPECT_NEAR(child->Rect()->AnchoredPosition().x, -10 - 400 + 0.f, 0.01f);
    child->Rect()->SetAnchoredPosition({-10, -10});
    // With false the members are kept and the place may change. Back under the first parent, the
    // same members give the first place again.
    child->SetParent(left, false);
    EXPECT_EQ(child->Rect()->AnchoredPosition(), (Vector2{-10, -10}));
    EXPECT_NEAR(child->Position().x, place.x, 1e-4f);
}

TEST_F(Rects, CopiesFitIntoTheirNewParent) {
    Object* original = Add("original", canvas, {});
    original->Rect()->Stretch(10, 10, 10, 10);
    Object* inner = Add("inner", original, {});
    inner->Rect()->Stretch();
    // The margins are copied, not the size: 120 x 70 less 10 on each side is 100 x 50, and the
    // inner rect has to follow in the same call.
    Object* copy = original->Copy(Add("box", canvas, {120, 70}));
    EXPECT_EQ(copy->Rect()->Size(), (Vector2{100, 50}));
    EXPECT_EQ(copy->FindChild("inner")->Rect()->Size(), (Vector2{100, 50}));
}

TEST_F(Rects, MapPointsOfTheScreen) {
    RectTransform* box = Add("box", canvas, {200, 100})->Rect();
    box->SetAnchoredPosition({0, 960 - 50});  // the upper edge of the screen
    Vector2 local;
    EXPECT_TRUE(box->ScreenToLocal({270, 960}, local));  // a screen of half the size
    EXPECT_NEAR(local.x, 0, 0.01f);
    EXPECT_NEAR(local.y, 50, 0.01f);
    // The left edge is at 270 - 100 / 2 = 220 pixels and the lower one at 480 + 860 / 2 = 910.
    EXPECT_TRUE(box->Contains({220.5f, 911}));
    EXPECT_FALSE(box->Contains({219, 911}));
    // A width scaled to zero cannot be mapped back. The call then fails and also clears the point,
    // which still held the earlier result.
    box->object->SetLocalScale({0, 1, 1});
    EXPECT_FALSE(box->ScreenToLocal({270, 960}, local));
    EXPECT_EQ(local, Vector2());
}

TEST_F(Rects, CanvasFillsItsCameraAtAnyShapeOfTheScreen) {
    // A match of 0 keeps the width of 1080 and 1 the height of 1920. A negative one takes
    // whichever leaves neither side smaller than that. The camera sees a height of 19.2 world
    // units throughout, so 2400 units make 19.2 / 2400 = 0.008 each.
    struct Case {
        int width, height;
        float match;
        Vector2 size;
        float unit;  // world units of a canvas unit
    } cases[] = {{1080, 1920, 0, {1080, 1920}, 0.01f},
                 {540, 1200, 0, {1080, 2400}, 0.008f},
                 {1536, 2048, 1, {1440, 1920}, 0.01f},
                 {540, 1200, -1, {1080, 2400}, 0.008f},
                 {1536, 2048, -1, {1440, 1920}, 0.01f}};
    for (const Case& c : cases) {
        Input::SetScreen(c.width, c.height);
        canvas->Get<Canvas>()->match = c.match;
        Canvas::LayOutNow();
        EXPECT_NEAR(canvas->Rect()->Width(), c.size.x, 0.01f);
        EXPECT_NEAR(canvas->Rect()->Height(), c.size.y, 0.01f);
        EXPECT_NEAR(canvas->Scale().x, c.unit, 1e-6f);
        auto corners = canvas->Rect()->WorldCorners();
        // The corner at index 2 is the upper right one, so it has to meet the screen's full width
        // and height.
        Vector2 pixels = camera->WorldToScreen(corners[2]);
        EXPECT_NEAR(pixels.x, float(c.width), 0.1f);
        EXPECT_NEAR(pixels.y, float(c.height), 0.1f);
    }
}

TEST_F(Rects, CanvasFollowsItsCameraUnlessItCarriesIt) {
    camera->object->SetPosition({3, 4, -5});
    Frames(1);
    EXPECT_EQ(Vector2(canvas->Position()), (Vector2{3, 4}));
    // If the canvas went on following a camera that it carries, each step would move the camera
    // too, and neither would come to rest.
    camera->object->SetParent(canvas);
    camera->object->SetLocalPosition({1080, 0, 0});  // the next page
    Frames(1);
    EXPECT_EQ(Vector2(canvas->Position()), (Vector2{3, 4}));
    // A page of 1080 units at 0.01 is 10.8 in the world, counted from the canvas that stayed at 3.
    EXPECT_NEAR(camera->object->Position().x, 3 + 10.8f, 1e-4f);
}

namespace {
class RectFiles : public ContentTest {};
}  // namespace

TEST_F(RectFiles, AreReadFromScenes) {
    Write("scenes/Menu.json", R"([{"name": "Canvas", "Canvas": {}, "children": [
        {"name": "Bar", "rect": {"anchor": "bottom", "stretchX": [10, 20], "size": [0, 220], "at": [0, 5]}},
        {"name": "Close", "rect": {"anchor": "topRight", "at": [-20, -30], "size": [100, 90]}},
        {"name": "Free", "rect": {"anchor": [0.25, 0, 0.75, 1], "pivot": [0, 0], "size": [0, -100]}}]}])");
    Scenes::Load("Menu");
    auto rect = [](const char* name) {
        RectTransform* found = Scenes::FindObject(name)->Rect();
        Rect own = found->GetRect();
        // Half of the canvas, 540 x 960, is added to count from its lower left corner.
        Vector2 corner = Vector2(found->object->LocalPosition()) + Vector2{own.x, own.y} + Vector2{540, 960};
        return Rect{corner.x, corner.y, own.width, own.height};
    };
    // Bar is 1080 - 10 - 20 = 1050 wide. Close hangs by its own upper right corner, so it starts
    // at 1080 - 20 - 100 = 960 and 1920 - 30 - 90 = 1800. Free spans 0.25 to 0.75 of 1080, from
    // 270 on.
    EXPECT_EQ(rect("Bar"), (Rect{10, 5, 1050, 220}));
    EXPECT_EQ(rect("Close"), (Rect{960, 1800, 100, 90}));
    EXPECT_EQ(rect("Free"), (Rect{270, 0, 540, 1820}));

    Write("scenes/Wrong.json", R"([{"name": "Box", "rect": {"anchor": "middle", "size": [1], "at": [1, 2, 3],
        "stretch": 4, "width": 5}}])");
    Scenes::Load("Wrong");
    // One wrong member does not stop the reading: each of the five is reported, in this order.
    EXPECT_THAT(TakeErrors(),
                ElementsAre(HasSubstr("scenes/Wrong.json: Box: anchor must be"), HasSubstr("size must"),
                            HasSubstr("at must"), HasSubstr("stretch must"), HasSubstr("width")));
}

namespace {
// The rect of an object counted from its parent's lower left corner. It subtracts the parent's own
// corner, so the parent's pivot does not matter.
Rect PlaceOf(Object* object) {
    Rect own = object->Rect()->GetRect(), parent = object->Rect()->Parent()->GetRect();
    Vector2 place = object->LocalPosition();
    return {place.x + own.x - parent.x, place.y + own.y - parent.y, own.width, own.height};
}
}  // namespace

TEST_F(Rects, LayoutGroupsPlaceTheirActiveChildren) {
    Object* row = Add("row", canvas, {500, 100});
    auto* line = row->Add<HorizontalLayout>();
    line->spacing = 10;
    line->padding = {20, 0, 20, 0};
    Object* first = Add("first", row, {100, 40});
    Object* hidden = Add("hidden", row, {100, 40});
    hidden->SetActive(false);
    Object* second = Add("second", row, {50, 60});
    // The hidden child takes neither room nor spacing: the second stands at 20 + 100 + 10 = 130.
    // Across the row they are centred, at (100 - 40) / 2 = 30 and (100 - 60) / 2 = 20.
    line->LayOutNow();
    EXPECT_EQ(PlaceOf(first), (Rect{20, 30, 100, 40}));
    EXPECT_EQ(PlaceOf(second), (Rect{130, 20, 50, 60}));

    line->along = Align::End;
    hidden->SetActive(true);
    Frames(1);
    // From the end, the second begins at 500 - 20 - 50 = 430. The child that was hidden now stands
    // between, which puts the first at 430 - 10 - 100 - 10 - 100 = 210.
    EXPECT_EQ(PlaceOf(second), (Rect{430, 20, 50, 60}));
    EXPECT_EQ(PlaceOf(first), (Rect{210, 30, 100, 40}));

    line->controlSize = line->stretchAcross = true;
    // The only flexible child takes what is left: 500 - 40 of padding - 20 of spacing - 200 for
    // the other two = 240.
    second->Add<LayoutElement>()->flexibleWidth = 1;
    Frames(1);
    EXPECT_EQ(PlaceOf(second), (Rect{240, 0, 240, 100}));
}

TEST_F(Rects, ListsGrowWithTheirTexts) {
    Object* list = Add("list", canvas, {400, 0});
    auto* lines = list->Add<VerticalLayout>();
    lines->fitHeight = lines->controlSize = lines->stretchAcross = true;
    lines->spacing = 10;
    auto* words = Add("words", list, {400, 0})->Add<Text>();
    words->SetText("short");
    Object* below = Add("below", list, {400, 0});
    below->Add<LayoutElement>()->preferredHeight = 50;
    Frames(1);
    float line = words->object->Rect()->Height();
    EXPECT_GT(line, 40);
    // The list is as high as its children: the text's line, 10 of spacing and 50 for the child
    // below.
    EXPECT_FLOAT_EQ(list->Rect()->Height(), line + 60);
    words->SetText("much longer, so that it needs more lines than this one");
    Frames(1);
    float lineCount = words->object->Rect()->Height() / line;
    EXPECT_GE(lineCount, 3);
    EXPECT_FLOAT_EQ(list->Rect()->Height(), line * lineCount + 60);
    EXPECT_FLOAT_EQ(PlaceOf(below).y, 0);
    EXPECT_FLOAT_EQ(PlaceOf(words->object).y, 60);
}

TEST_F(Rects, GridsFillRowsFromTheUpperLeft) {
    Object* box = Add("box", canvas, {350, 0});
    auto* grid = box->Add<GridLayout>();
    grid->cellSize = {100, 80};
    grid->spacing = {10, 20};
    grid->fitHeight = true;
    std::vector<Object*> cells;
    for (int i = 0; i < 5; ++i) cells.push_back(Add("cell", box, {1, 1}));
    Frames(1);
    // Three columns need 3 * 100 + 2 * 10 = 320 of the 350, and a fourth would not fit. Five cells
    // thus fill two rows, 2 * 80 + 20 = 180 high, and the last one is second in the lower row.
    EXPECT_EQ(box->Rect()->Height(), 180);
    EXPECT_EQ(PlaceOf(cells[0]), (Rect{0, 100, 100, 80}));
    EXPECT_EQ(PlaceOf(cells[4]), (Rect{110, 0, 100, 80}));
}

TEST_F(Rects, AreMovedByTweensAndClips) {
    Object* box = Add("box", canvas, {100, 100});
    box->Rect()->SetAnchors({0.5f, 1}, {0.5f, 1});
    MoveAnchoredTo(box->Rect(), {0, -300}, 0.5f);
    ResizeTo(box->Rect(), {200, 100}, 0.5f);
    // The exact comparisons below need both tweens to have ended, so these frames must outlast
    // their duration of 0.5.
    Frames(31);
    EXPECT_EQ(box->Rect()->AnchoredPosition(), (Vector2{0, -300}));
    EXPECT_EQ(box->Rect()->Size(), (Vector2{200, 100}));
    // The path names the object below the canvas, then the member and its part. Writing y must
    // leave x alone.
    AnimatedMember member = AnimatedMember::Find(canvas, "box:anchoredPosition.y");
    member.Write({{-50}});
    EXPECT_EQ(box->Rect()->AnchoredPosition(), (Vector2{0, -50}));
    EXPECT_EQ(member.Read().numbers[0], -50);
}
