#pragma once
#include "engine/app/per_run.h"
#include "engine/motion/tween.h"
#include "engine/ui/scroll_rect.h"

// A scroll rect whose content gives way only so far when it is pulled beyond its ends.
class ProScrollRect : public ScrollRect {
public:
    bool limitElasticityHorizontal = false, limitElasticityVertical = false;
    float horizontalElasticOffset = 0, verticalElasticOffset = 0;  // canvas units
    bool scrollToTopOnEnable = false;

    void OnEnable() override;
    void Start() override;
    // Spare from here on: no caller in the game yet.
    void ScrollToLeft();
    void StopScrolling() { StopMovement(); }

private:
    void CheckElasticityLimits(Vector2 normalizedPosition);

    BOOST_DESCRIBE_CLASS(ProScrollRect, (ScrollRect),
                         (limitElasticityHorizontal, horizontalElasticOffset, limitElasticityVertical,
                          verticalElasticOffset, scrollToTopOnEnable, ScrollToLeft, StopScrolling),
                         (), ())
};

// A list inside another scroll rect, or on a page that can be swiped: it scrolls along its own axis and
// leaves the other one to what is around it.
class ScrollRectNested : public ScrollRect {
public:
    static inline bool Dragging = false;              // a list is being dragged: pages stand still
    static inline PerRun<bool> PageDragging = false;  // a page is being swiped: lists stand still

    Ref<ScrollRect> parentScrollRect;     // the one around it, if any
    bool detectVerticalMoveOnly = false;  // on pages: sideways drags are none of this list's business

    void ScrollTo(float position, float time);  // the content's anchored y; seconds

    void OnDisable() override;
    void OnPotentialDrag(PointerEventData* event) override;
    void OnBeginDrag(PointerEventData* event) override;
    void OnDrag(PointerEventData* event) override;
    void OnEndDrag(PointerEventData* event) override;

private:
    bool _routeToParent = false;  // this drag belongs to the outer one
    bool _isDragged = false;      // `Dragging` is this list's
    Tween _currentTween;

    ScrollRect* Outer() const { return _routeToParent ? parentScrollRect.Get() : nullptr; }

    BOOST_DESCRIBE_CLASS(ScrollRectNested, (ScrollRect), (parentScrollRect, detectVerticalMoveOnly, ScrollTo),
                         (), ())
};

// The slider or sideways list that a press has met, by the elements under it, the topmost first. Its drags
// and swipes turn no page.
Behaviour* SidewaysControlOf(const std::vector<Ref<Object>>& elementsHit);

// Switches the looks of a list's item off while it lies outside the viewport, from the first scroll on.
class ScrollItemDisabler : public Behaviour {
public:
    Ref<RectTransform> view;  // below this object
    bool isVertical = true;
    Event<bool> onVisibilityChanged;

    static Rect RectTransformToScreenSpace(const RectTransform& rect);

    void Start() override;

private:
    Ref<ScrollRect> _scrollRect;

    void OnScrolled(Vector2 normalizedPosition);

    BOOST_DESCRIBE_CLASS(ScrollItemDisabler, (Behaviour), (view, isVertical), (), ())
};
