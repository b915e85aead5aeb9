#pragma once
#include <vector>
#include "ui/elements/scroll_rects.h"

// Shows where a list stands, and moves it when it is dragged. It is gone while all of the list is seen.
class ScrollBar : public Behaviour, public IPointerDownHandler, public IDragHandler {
public:
    void LateUpdate() override;
    void OnPointerDown(PointerEventData* event) override;
    void OnDrag(PointerEventData* event) override;

private:
    Ref<ScrollRect> _list;  // upright if that scrolls vertically
    Ref<RectTransform> _thumb;
    float _grip = 0;  // from the thumb's middle to the finger, canvas units

    float Vector2::*Axis() const { return _list->vertical ? &Vector2::y : &Vector2::x; }
    float FingerAt(const PointerEventData* event) const;  // from the bar's middle

    BOOST_DESCRIBE_CLASS(ScrollBar, (Behaviour), (), (), (_list, _thumb))
};

// A sideways list that comes to rest with one of its cards in the middle. Its pages are the active children
// of its content, which has a HorizontalLayout.
class SnapList : public ScrollRectNested {
public:
    float sideScale = 0.86f;  // of the cards beside the middle

    // The page that it has come to rest on. Also the first one, whenever the list is switched on.
    Event<int> onPageChanged;

    int Page() const;  // that it rests on, or is on its way to
    void GoTo(int page);
    void JumpTo(float page);  // at once. Between two pages it stays, and tells nothing, until it is sent on
    void Next() { GoTo(Page() + 1); }
    void Previous() { GoTo(Page() - 1); }

    void OnEnable() override;
    void LateUpdate() override;
    void OnEndDrag(PointerEventData* event) override;
    void OnScroll(PointerEventData* event) override;

private:
    Ref<Object> _dots;  // one for each page, copies of its first child; may be none
    std::vector<Ref<RectTransform>> _cards;
    Vector2 _scrolled;  // by the wheel or touchpad since it last stood still
    double _lastScroll = 0;
    float _laidOutWidth = 0;
    float _target = 0;  // in pages
    bool _jumps = true;
    int _toldPage = -1;

    void FindCards();
    float Step() const;   // from one card to the next, canvas units
    float Place() const;  // in pages
    float Limited(float page) const;
    void Approach();
    void ShowPlace();

    BOOST_DESCRIBE_CLASS(SnapList, (ScrollRectNested), (sideScale, GoTo, Next, Previous), (), (_dots))
};
