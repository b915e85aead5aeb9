/*
 * Keeps scrolling content within set limits, shares drags between nested scroll rects, and
 * switches list items off outside the viewport. A nested list decides once, when a drag begins,
 * whether it or the rect around it gets the events, and keeps to that until the drag ends or the
 * list is disabled. Two static flags keep lists and pages apart: a nested list raises Dragging,
 * and stands still while PageDragging is set. The elastic limits and the item visibility hang on
 * onValueChanged, to which Start subscribes them.
 */
#include "ui/elements/scroll_rects.h"
#include <algorithm>
#include <cmath>
#include "base/register.h"
#include "engine/objects/object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/slider.h"

void ProScrollRect::OnEnable() {
    ScrollRect::OnEnable();
    if (scrollToTopOnEnable && content) content->SetAnchoredPosition({content->AnchoredPosition().x, 0});
}

void ProScrollRect::Start() { onValueChanged.Add(this, &ProScrollRect::CheckElasticityLimits); }

void ProScrollRect::CheckElasticityLimits(Vector2) {
    // The lower edge of the content may lie this far inside the viewport, and so may the upper one. A content
    // that is smaller than the viewport counts as equally large.
    auto limited = [&](float Vector2::*axis, float offset) {
        float view = Viewport()->Size().*axis;
        float length = std::max(content->Size().*axis, view);
        float position = content->AnchoredPosition().*axis;
        // toEdge leads from the anchored position to the content's lower edge, measured from the
        // viewport's. With anchor and pivot at 1, a view of 100 and a length of 300 it is -200. An
        // offset of 20 lets the edge lie between -220 and 20, so a position of 250 (edge 50) comes
        // back as 220. The offset must not be negative, or the bounds of the clamp could cross.
        float toEdge = content->AnchorMin().*axis * view - content->Pivot().*axis * length;
        return std::clamp(position + toEdge, view - offset - length, offset) - toEdge;
    };
    if (!content || !Viewport()) return;
    Vector2 position = content->AnchoredPosition();
    if (limitElasticityHorizontal) position.x = limited(&Vector2::x, horizontalElasticOffset);
    if (limitElasticityVertical) position.y = limited(&Vector2::y, verticalElasticOffset);
    if (position != content->AnchoredPosition()) content->SetAnchoredPosition(position);
}

void ProScrollRect::ScrollToLeft() {
    if (content) content->SetAnchoredPosition({0, content->AnchoredPosition().y});
}

void ScrollRectNested::OnPotentialDrag(PointerEventData* event) {
    _currentTween.Cancel();
    if (parentScrollRect) parentScrollRect->OnPotentialDrag(event);
    ScrollRect::OnPotentialDrag(event);
}

void ScrollRectNested::OnBeginDrag(PointerEventData* event) {
    if (PageDragging) return;
    Vector2 way = event->position - event->pressPosition;  // one frame's movement is a poor guide
    float sideways = std::abs(way.x), upright = std::abs(way.y);
    if (detectVerticalMoveOnly && sideways > upright) return;
    _currentTween.Cancel();
    // A list that only scrolls vertically hands a drag of (30, 10) to its parent and keeps one of
    // (10, 30); equal parts stay here. Without a parent Outer() is null, and the list takes the
    // drag after all.
    _routeToParent = (!horizontal && sideways > upright) || (!vertical && sideways < upright);
    if (Outer())
        Outer()->OnBeginDrag(event);
    else
        ScrollRect::OnBeginDrag(event);
    Dragging = _isDragged = true;
}

void ScrollRectNested::OnDrag(PointerEventData* event) {
    if (PageDragging || !_isDragged) return;
    if (Outer())
        Outer()->OnDrag(event);
    else
        ScrollRect::OnDrag(event);
}

void ScrollRectNested::OnEndDrag(PointerEventData* event) {
    // PageDragging is not asked here: a drag that has begun must end, or Dragging would stay set.
    if (!_isDragged) return;
    if (Outer())
        Outer()->OnEndDrag(event);
    else
        ScrollRect::OnEndDrag(event);
    Dragging = _isDragged = _routeToParent = false;
}

// A list that goes in the middle of a drag must not hold the pages for ever.
void ScrollRectNested::OnDisable() {
    if (_isDragged) {
        // Outer() reads _routeToParent, so this call comes before the flags are cleared.
        if (Outer()) Outer()->OnEndDrag(nullptr);
        Dragging = _isDragged = _routeToParent = false;
    }
    ScrollRect::OnDisable();
}

void ScrollRectNested::ScrollTo(float position, float time) {
    if (!content) return;
    StopMovement();
    _currentTween.Cancel();
    _currentTween = ValueTo(content->object, content->AnchoredPosition().y, position, time, [this](float y) {
                        content->SetAnchoredPosition({content->AnchoredPosition().x, y});
                        // Below zero the content has run past its end: a target that lies too far
                        // stops there.
                        if (NormalizedPosition().y >= 0) return;
                        SetVerticalNormalizedPosition(0);
                        _currentTween.Cancel();
                    }).WithEase(Ease::InOutCubic);
}

Behaviour* SidewaysControlOf(const std::vector<Ref<Object>>& elementsHit) {
    for (Object* at = elementsHit.empty() ? nullptr : elementsHit[0].Get(); at; at = at->Parent()) {
        if (auto* slider = at->Get<Slider>(); slider && slider->IsInteractable()) return slider;
        auto* list = at->Get<ScrollRect>();
        // A list whose content fits has nothing to scroll sideways, so the search goes on upwards.
        if (list && list->IsEnabled() && list->horizontal && list->content &&
            list->content->Width() > list->Viewport()->Width())
            return list;
    }
    return nullptr;
}

Rect ScrollItemDisabler::RectTransformToScreenSpace(const RectTransform& rect) {
    const auto corners = rect.WorldCorners();
    const Canvas& canvas = *rect.RootCanvas();
    const Vector2 low = canvas.WorldToScreen(corners[0]), high = canvas.WorldToScreen(corners[2]);
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

void ScrollItemDisabler::Start() {
    _scrollRect = FindInParents<ScrollRect>();
    if (_scrollRect) _scrollRect->onValueChanged.Add(this, &ScrollItemDisabler::OnScrolled);
}

// Any overlap counts, a touch too: an item may be larger than the viewport.
void ScrollItemDisabler::OnScrolled(Vector2) {
    if (!view) return;
    Rect item = object->Rect()->RectIn(_scrollRect->Viewport()), seen = _scrollRect->Viewport()->GetRect();
    bool isVisible = isVertical ? item.y + item.height >= seen.y && item.y <= seen.y + seen.height
                                : item.x + item.width >= seen.x && item.x <= seen.x + seen.width;
    // The view's own switch is compared, so the event comes only when the visibility changes.
    if (view->object->IsActiveSelf() == isVisible) return;
    view->object->SetActive(isVisible);
    onVisibilityChanged(isVisible);
}

REGISTER(ProScrollRect);
REGISTER(ScrollRectNested);
REGISTER(ScrollItemDisabler);
