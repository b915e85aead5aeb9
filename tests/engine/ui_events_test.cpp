/*
 * Follows touches, mouse and wheel through the event system to the objects that handle them. The
 * handlers here write each event, with the name of their object, into one shared list; Told hands
 * the list over and empties it, so a check sees just what came since the call before. The later
 * fixture puts a scroll view on the same base and watches its content move. Places are given in
 * canvas units, of which two make a pixel on the screen.
 */
#include <gmock/gmock.h>
#include "engine/draw/sprite_renderer.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/event_system.h"
#include "engine/ui/image.h"
#include "engine/ui/mask.h"
#include "engine/ui/scroll_rect.h"
#include "tests/engine/ui_test.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {
// Shared by the handlers so that the order of events between different objects shows. SetUp
// empties it, or a test would find the events of the one before.
std::vector<std::string> told;

// Writes down what it is told.
struct Witness : Behaviour,
                 IPointerEnterHandler,
                 IPointerExitHandler,
                 IPointerDownHandler,
                 IPointerUpHandler,
                 IPointerClickHandler {
    void Say(const char* what) { told.push_back(object->name + " " + what); }
    void OnPointerEnter(PointerEventData*) override { Say("enter"); }
    void OnPointerExit(PointerEventData*) override { Say("exit"); }
    void OnPointerDown(PointerEventData* event) override {
        Say("down");
        pointer = event;
    }
    void OnPointerUp(PointerEventData*) override { Say("up"); }
    void OnPointerClick(PointerEventData*) override { Say("click"); }
    // The record of the last press, for reading its id and delta or ending it from a test. The
    // reference turns false once the record is gone, so check it after a touch has ended.
    Ref<PointerEventData> pointer;
};
// Handles no press or click, so these go to a Witness on a child while the drag comes here.
struct Draggable : Behaviour, IPotentialDragHandler, IBeginDragHandler, IDragHandler, IEndDragHandler {
    void Say(const char* what) { told.push_back(object->name + " " + what); }
    void OnPotentialDrag(PointerEventData*) override { Say("potential"); }
    void OnBeginDrag(PointerEventData*) override { Say("begin"); }
    void OnDrag(PointerEventData*) override { Say("drag"); }
    void OnEndDrag(PointerEventData*) override { Say("end"); }
};

class Pointers : public UiTest {
protected:
    void SetUp() override {
        UiTest::SetUp();
        told.clear();
    }
    static std::vector<std::string> Told() { return std::exchange(told, {}); }
    static Object* AddBox(const char* name, Object* parent, Vector2 size, Vector2 at = {}) {
        Object* box = Add(name, parent, size, at);
        box->Add<Image>();
        return box;
    }
    // Lists what lies under a point, topmost first, without sending any events.
    static std::vector<std::string> Names(Vector2 at) {
        std::vector<std::string> names;
        for (const auto& element : EventSystem::ElementsUnder(OnScreen(at))) names.push_back(element->name);
        return names;
    }
};
}  // namespace

TEST_F(Pointers, ATouchTellsEnterDownUpClickAndExit) {
    AddBox("button", canvas, {200, 100})->Add<Witness>();
    Touch(TouchPhase::Began, {0, 0});
    EXPECT_THAT(Told(), ElementsAre("button enter", "button down"));
    Frames(100);  // a long hold is a click, too
    Touch(TouchPhase::Ended, {0, 0});
    // A finger does not hover, so the exit follows the release at once.
    EXPECT_THAT(Told(), ElementsAre("button up", "button click", "button exit"));

    Touch(TouchPhase::Began, {0, 0});
    Touch(TouchPhase::Moved, {0, 300});
    Touch(TouchPhase::Ended, {0, 300});
    // Leaving the button before the release tells the exit first and gives no click, yet the up
    // still goes to the object that was pressed.
    EXPECT_THAT(Told(), ElementsAre("button enter", "button down", "button exit", "button up"));
}

TEST_F(Pointers, AMouseHoversAndPressesWithItsOwnIds) {
    auto* witness = AddBox("button", canvas, {200, 100})->Add<Witness>();
    Input::FeedPointer(OnScreen({0, 0}));
    Frames(1);
    EXPECT_THAT(Told(), ElementsAre("button enter"));
    Input::FeedButton(PointerButton::Left, true);
    Frames(1);
    EXPECT_EQ(witness->pointer->id, -1);
    Input::FeedPointer(OnScreen({20, 10}));
    Frames(1);
    // A move by 20 and 10 canvas units is one by 10 and 5 pixels. In the next frame the mouse
    // rests, and the delta must go back to zero and not keep its last value.
    EXPECT_EQ(witness->pointer->delta, (Vector2{10, 5}));
    Frames(1);
    EXPECT_EQ(witness->pointer->delta, Vector2());
    Input::FeedButton(PointerButton::Left, false);
    Frames(1);
    EXPECT_THAT(Told(), ElementsAre("button down", "button up", "button click"));
    Input::FeedButton(PointerButton::Right, true);
    Frames(1);
    // The left button has the id -1 and the right one -2, apart from the ids of touches.
    EXPECT_EQ(witness->pointer->id, -2);
}

TEST_F(Pointers, MeetTheTopmostElementAndItsAncestors) {
    Object* below = AddBox("below", canvas, {400, 400});
    below->Add<Witness>();
    Object* panel = AddBox("panel", canvas, {200, 200});
    Object* button = AddBox("button", panel, {100, 100});
    button->Add<Witness>();
    AddBox("label", button, {50, 50});
    EXPECT_THAT(Names({0, 0}), ElementsAre("label", "button", "panel", "below"));
    // The label is on top but has no handler, so the events climb to the button, its nearest
    // ancestor with one.
    Tap({0, 0});
    EXPECT_THAT(Told(),
                ElementsAre("button enter", "button down", "button up", "button click", "button exit"));
    // At 90 the point is outside the button, which reaches to 50, but on the panel, which reaches
    // to 100.
    Tap({90, 0});
    EXPECT_THAT(Told(), IsEmpty()) << "the panel hides what is behind it";

    // Without raycastTarget the panel's own image lets pointers through; its children can still be
    // hit, as the next check at the middle shows.
    panel->Get<Image>()->raycastTarget = false;
    EXPECT_THAT(Names({90, 0}), ElementsAre("below"));
    // The first sibling is drawn first, so the panel and its children now lie under "below".
    panel->SetSiblingIndex(0);
    EXPECT_THAT(Names({0, 0}), ElementsAre("below", "label", "button"));
    auto* group = below->Add<CanvasGroup>();
    group->blocksPointers = false;
    EXPECT_THAT(Names({0, 0}), ElementsAre("label", "button"));
    button->SetActive(false);
    EXPECT_THAT(Names({0, 0}), IsEmpty());
}

TEST_F(Pointers, AreCutOffByMasks) {
    Object* window = Add("window", canvas, {100, 100});
    window->Add<Mask>();
    AddBox("long", window, {300, 50});
    // The window reaches to 50 and its child to 150: a point at 40 is inside both, one at 60 only
    // in the part that is cut off.
    EXPECT_THAT(Names({40, 0}), ElementsAre("long"));
    EXPECT_THAT(Names({60, 0}), IsEmpty());
}

TEST_F(Pointers, ACanvasInsideAnotherLiftsItsElements) {
    Object* lifted = AddBox("lifted", canvas, {100, 100});
    AddBox("cover", canvas, {400, 400});
    // Later siblings lie on top, so the cover wins until the other gets a canvas with a sorting
    // layer of its own.
    EXPECT_THAT(Names({0, 0}), ElementsAre("cover", "lifted"));
    auto* own = lifted->Add<Canvas>();
    own->overrideSorting = true;
    own->sortingLayer = SortingLayer::Tutorial;
    Frames(1);
    EXPECT_THAT(Names({0, 0}), ElementsAre("lifted", "cover"));
    own->takesPointers = false;
    EXPECT_THAT(Names({0, 0}), ElementsAre("cover"));
    // Without its own canvas the element must go back to its place among its siblings. The frames
    // let the destruction take effect.
    Object::Destroy(own);
    Frames(2);
    EXPECT_THAT(Names({0, 0}), ElementsAre("cover", "lifted"));
}

TEST_F(Pointers, ADragTakesThePressOver) {
    Object* list = AddBox("list", canvas, {600, 600});
    list->Add<Draggable>();
    AddBox("row", list, {400, 100})->Add<Witness>();
    Touch(TouchPhase::Began, {0, 0});
    // 16 units are 8 pixels, which is still a press; the 18 units below are 9 pixels and begin the
    // drag.
    Touch(TouchPhase::Moved, {0, 16});
    EXPECT_THAT(Told(), ElementsAre("row enter", "row down", "list potential"))
        << "8 pixels are not yet a drag";
    Touch(TouchPhase::Moved, {0, 18});
    // The row gets its up when the drag begins, so the release brings it no click, only the exit.
    EXPECT_THAT(Told(), ElementsAre("list begin", "row up", "list drag"));
    Touch(TouchPhase::Ended, {0, 18});
    EXPECT_THAT(Told(), ElementsAre("list end", "row exit"));
}

TEST_F(Pointers, APressCanBeEndedOrCancelled) {
    auto* witness = AddBox("button", canvas, {200, 100})->Add<Witness>();
    Touch(TouchPhase::Began, {0, 0});
    // An ended press tells its up at once and the later release gives no click. A cancelled one,
    // as below, does not even tell the up.
    EventSystem::EndPress(witness->pointer);
    Touch(TouchPhase::Ended, {0, 0});
    EXPECT_THAT(Told(), ElementsAre("button enter", "button down", "button up", "button exit"));
    Touch(TouchPhase::Began, {0, 0});
    EventSystem::CancelPress(witness->pointer);
    Touch(TouchPhase::Ended, {0, 0});
    EXPECT_THAT(Told(), ElementsAre("button enter", "button down", "button exit"));
    EXPECT_FALSE(witness->pointer) << "the record ends with its touch";
}

TEST_F(Pointers, ADoubleClickBelongsToWhatItBeganOn) {
    // The first tap swaps the button for a popup or the other way round; the case says whether a
    // second tap may click what has appeared. It counts after 0.6 seconds or 150 units away, but
    // not when it is both soon and near, where it may be the rest of a double click. The tap at
    // 300 misses both boxes, which reach to 200.
    struct Case {
        const char* what;
        float pause;  // seconds
        Vector2 second;
        bool counts;
    } cases[] = {{"a fast double click", 0.1f, {0, 0}, false},
                 {"a slow one", 0.4f, {0, 0}, false},
                 {"by a thumb", 0.25f, {30, -20}, false},
                 {"a click of its own", 0.6f, {0, 0}, true},
                 {"a quick answer elsewhere", 0.1f, {0, 150}, true},
                 {"beside everything", 0.1f, {0, 300}, false}};
    Object* button = AddBox("button", canvas, {400, 400});
    button->Add<Witness>();
    Object* popup = AddBox("popup", canvas, {400, 400});
    popup->Add<Witness>();
    auto* layer = popup->Add<Canvas>();
    layer->overrideSorting = true;
    layer->sortingLayer = SortingLayer::Popups;
    // Each case runs at 60 and 15 frames a second, with the button staying or vanishing under the
    // popup, and with the popup closing to bare the button.
    for (auto [what, pause, second, counts] : cases)
        for (auto [rate, isGone, closes] :
             {std::tuple{60, false, false}, {60, true, false}, {15, false, false}, {60, false, true}}) {
            SCOPED_TRACE(Concat(what, " at ", rate, " frames a second", closes ? ", closing" : ""));
            // Feeds the touches itself instead of using Tap, since each frame must last as long as
            // the rate says.
            auto tap = [&, rate = rate](Vector2 at) {
                for (TouchPhase phase : {TouchPhase::Began, TouchPhase::Ended}) {
                    Input::FeedTouch(1, phase, OnScreen(at));
                    Frames(1, 1.0 / rate);
                }
            };
            button->SetActive(true);
            popup->SetActive(closes);
            // Time passes here so that the last tap of one round is not taken for the start of a
            // double click in the next.
            Frames(60);
            tap({0, 0});
            EXPECT_EQ(std::ranges::count(Told(), closes ? "popup click" : "button click"), 1);
            button->SetActive(!isGone);
            popup->SetActive(!closes);
            // A tap takes two frames, which come off so that the pause runs from press to press:
            // 0.4 seconds at 60 frames a second are 24 frames, 22 of them here.
            Frames(int(std::lround(pause * float(rate))) - 2, 1.0 / rate);
            tap(second);
            EXPECT_EQ(std::ranges::count(Told(), closes ? "button click" : "popup click"), counts);
        }
}

TEST_F(Pointers, QuickClicksOnWhatStaysAllCount) {
    AddBox("left", canvas, {60, 60}, {-30, 0})->Add<Witness>();
    AddBox("right", canvas, {60, 60}, {30, 0})->Add<Witness>();
    // The boxes meet at 0, so -5 hits the left one and 5 the right. Both were there all along, so
    // even a quick tap on the neighbour counts.
    for (float x : {-5, -5, 5, -5}) Tap({x, 0});
    std::vector<std::string> clicks = Told();
    std::erase_if(clicks, [](const std::string& event) { return !event.ends_with("click"); });
    EXPECT_THAT(clicks, ElementsAre("left click", "left click", "right click", "left click"));
}

TEST_F(Pointers, ALostFocusIsNoClick) {
    AddBox("button", canvas, {200, 100})->Add<Witness>();
    Touch(TouchPhase::Began, {0, 0});
    App::SetFocused(false);
    Frames(1);
    // The press ends with its up and exit but without a click, though the finger was on the
    // button.
    EXPECT_THAT(Told(), ElementsAre("button enter", "button down", "button up", "button exit"));
}

namespace {
struct Chosen : Behaviour, ISelectHandler, IDeselectHandler {
    void OnSelect(EventData*) override {
        // A "?" in the list would show that IsSelecting was false during the callback.
        told.push_back(object->name + (EventSystem::IsSelecting() ? " selected" : "?"));
    }
    void OnDeselect(EventData*) override { told.push_back(object->name + " deselected"); }
};
}  // namespace

TEST_F(Pointers, OneObjectIsSelectedUntilAPressElsewhere) {
    Object* first = AddBox("first", canvas, {100, 100});
    Object* second = AddBox("second", canvas, {100, 100}, {200, 0});
    first->Add<Chosen>();
    second->Add<Chosen>();
    EventSystem::Select(first);
    EventSystem::Select(second);
    EXPECT_THAT(Told(), ElementsAre("first selected", "first deselected", "second selected"));
    // The object is selected already, so this tap adds nothing to the list; the next check would
    // show it.
    Tap({200, 0});
    EXPECT_EQ(EventSystem::Selected(), second);
    Tap({0, 300});
    EXPECT_THAT(Told(), ElementsAre("second deselected"));
    EXPECT_EQ(EventSystem::Selected(), nullptr);
}

namespace {
// A view 400 high over content 1000 high, so the content can move by 600. Anchor and pivot are at
// the top: its position is 0 at the start and grows as the list scrolls down.
class Lists : public Pointers {
protected:
    ScrollRect* list;
    RectTransform* content;
    std::vector<Vector2> values;

    void SetUp() override {
        Pointers::SetUp();
        Object* view = AddBox("view", canvas, {400, 400});
        content = AddBox("content", view, {400, 1000})->Rect();
        content->SetAnchors({0.5f, 1}, {0.5f, 1});
        content->SetPivot({0.5f, 1});
        list = view->Add<ScrollRect>();
        list->content = content;
        list->horizontal = false;
        list->onValueChanged.Add(list, [this](Vector2 value) { values.push_back(value); });
        // The first frame may tell the starting position; clearing the values after it lets tests
        // count only their own changes.
        Frames(1);
        values.clear();
    }
    // Moves in ten equal steps and leaves the finger down, so that a test can look at the content
    // before it sends the end itself.
    void Drag(Vector2 from, Vector2 to) {
        Touch(TouchPhase::Began, from);
        for (int step = 1; step <= 10; ++step) Touch(TouchPhase::Moved, Lerp(from, to, float(step) / 10));
    }
};
}  // namespace

TEST_F(Lists, FollowTheFingerAndGlideOn) {
    Drag({0, 0}, {0, 100});
    // Each step is 10 units or 5 pixels. The first is too short for a drag, the second starts it
    // and moves the content, so 90 of the 100 arrive.
    EXPECT_NEAR(content->AnchoredPosition().y, 100 - 10, 0.1f) << "with the step that was noticed as a drag";
    EXPECT_FALSE(values.empty());
    float speed = list->velocity.y;
    EXPECT_GT(speed, 100);
    Touch(TouchPhase::Ended, {0, 100});
    Frames(30);
    EXPECT_GT(content->AnchoredPosition().y, 100);
    EXPECT_LT(list->velocity.y, speed);
    Frames(300);
    EXPECT_EQ(list->velocity.y, 0);
    Touch(TouchPhase::Began, {0, 0});
    Touch(TouchPhase::Ended, {0, 0});
}

TEST_F(Lists, ATapThatStopsThemPressesNothing) {
    AddBox("row", content->object, {400, 1000})->Add<Witness>();
    // At a speed of 600 the tap only stops the list; at 40 the list hardly moves, so the row gets
    // its click. The speed must be zero afterwards in both cases.
    for (bool isSeenToGlide : {true, false}) {
        list->velocity = {0, isSeenToGlide ? 600.f : 40.f};
        Frames(2);
        Told();
        Tap({0, 0});
        EXPECT_EQ(std::ranges::count(Told(), "row click"), !isSeenToGlide);
        EXPECT_EQ(list->velocity.y, 0);
    }
}

TEST_F(Lists, FollowTheWheelWhereTheMouseIs) {
    Input::FeedPointer(OnScreen({0, 0}));
    Frames(1);
    // The touch must not change where the mouse is taken to be, or the wheel would miss the list.
    Tap({0, 600});  // by a finger, beside the list
    Input::FeedWheel(-0.5f);
    Frames(1);
    EXPECT_NEAR(content->AnchoredPosition().y, list->wheelStep / 2, 0.1f);
}

TEST_F(Lists, GiveWayAtTheirEndsAndComeBack) {
    Drag({0, 100}, {0, -100});
    float pulled = content->AnchoredPosition().y;
    // The list is at its top already, so it follows the finger's 200 units only in part, and
    // springs back after the release. With clamped edges it does not move at all.
    EXPECT_LT(pulled, -40);
    EXPECT_GT(pulled, -120);
    Touch(TouchPhase::Ended, {0, -100});
    Frames(120);
    EXPECT_NEAR(content->AnchoredPosition().y, 0, 0.5f);

    list->edges = ScrollEdges::Clamped;
    Drag({0, 100}, {0, -100});
    EXPECT_NEAR(content->AnchoredPosition().y, 0, 0.01f);
}

TEST_F(Lists, KnowTheirNormalizedPosition) {
    EXPECT_NEAR(list->NormalizedPosition().y, 1, 1e-4f);
    list->SetVerticalNormalizedPosition(0);
    // 1 is the top and 0 the bottom, which is 1000 - 400 = 600. So 0.25 gives 0.75 * 600 = 450.
    EXPECT_NEAR(content->AnchoredPosition().y, 600, 0.1f);
    Frames(1);
    ASSERT_EQ(values.size(), 1u) << "told also when code moves the content";
    EXPECT_NEAR(values[0].y, 0, 1e-4f);
    list->SetVerticalNormalizedPosition(0.25f);
    EXPECT_NEAR(content->AnchoredPosition().y, 450, 0.1f);
    // Content shorter than the view has nowhere to scroll and must return to the top from 450.
    content->SetHeight(300);  // smaller than what is seen
    Frames(60);
    EXPECT_NEAR(content->AnchoredPosition().y, 0, 0.5f);
}
