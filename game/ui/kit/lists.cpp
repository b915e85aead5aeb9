#include "ui/kit/lists.h"
#include <algorithm>
#include <cmath>
#include "base/register.h"
#include "engine/app/time.h"
#include "engine/objects/object.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "engine/ui/layout.h"
#include "engine/ui/rect_transform.h"

namespace {
constexpr float shortestThumb = 70;  // canvas units
constexpr float snapSpeed = 14;      // the rest of the way shrinks by e so many times a second
constexpr float flickTime = 0.3f;    // seconds that a released list is thought to glide on
constexpr float restDistance = 1;    // canvas units
constexpr float nearDistance = 8;    // canvas units: it hardly moves any more, and its card takes taps again
constexpr double swipePause = 0.15;  // seconds without a scroll, after which another page may follow
constexpr float swipeLength = 0.5f;  // steps of a wheel
constexpr Color litDot{1, 0.85f, 0.29f, 1}, dimDot{1, 1, 1, 0.35f};
}  // namespace

// ---- Scroll bar

void ScrollBar::LateUpdate() {
    if (!_list || !_list->content) return;
    auto axis = Axis();
    float seen = _list->Viewport()->Size().*axis;
    float all = _list->content->Size().*axis * Vector2(_list->content->object->LocalScale()).*axis;
    bool isNeeded = all > seen + 1;
    auto* group = Get<CanvasGroup>();
    group->SetAlpha(isNeeded);
    group->blocksPointers = isNeeded;
    if (!isNeeded) return;

    float length = object->Rect()->Size().*axis;
    Vector2 size = _thumb->Size(), place;
    size.*axis = std::min(length, std::max(length * seen / all, shortestThumb));
    place.*axis = (std::clamp(_list->NormalizedPosition().*axis, 0.f, 1.f) - 0.5f) * (length - size.*axis);
    if (_thumb->Size() != size) _thumb->SetSize(size);
    if (_thumb->AnchoredPosition() != place) _thumb->SetAnchoredPosition(place);
}

float ScrollBar::FingerAt(const PointerEventData* event) const {
    Vector2 local;
    object->Rect()->ScreenToLocal(event->position, local);
    return (local - object->Rect()->GetRect().Center()).*Axis();
}

// A press beside the thumb fetches it.
void ScrollBar::OnPointerDown(PointerEventData* event) {
    _grip = FingerAt(event) - _thumb->AnchoredPosition().*Axis();
    if (std::abs(_grip) > _thumb->Size().*Axis() / 2) _grip = 0;
    OnDrag(event);
}

void ScrollBar::OnDrag(PointerEventData* event) {
    float room = (object->Rect()->Size() - _thumb->Size()).*Axis();
    if (room <= 0) return;
    Vector2 position = _list->NormalizedPosition();
    position.*Axis() = std::clamp((FingerAt(event) - _grip) / room + 0.5f, 0.f, 1.f);
    _list->StopMovement();
    _list->SetNormalizedPosition(position);
}

// ---- Snapping list

int SnapList::Page() const { return int(std::lround(Limited(_target))); }

void SnapList::GoTo(int page) {
    FindCards();
    _target = Limited(float(page));
}

void SnapList::JumpTo(float page) {
    _target = page;  // its cards may be still to come
    _jumps = true;
}

void SnapList::OnEnable() {
    ScrollRectNested::OnEnable();
    _jumps = true;
    _toldPage = -1;
}

// A flick leads on to the next card, but never past it.
void SnapList::OnEndDrag(PointerEventData* event) {
    const bool wasDragged = IsDragging();
    ScrollRectNested::OnEndDrag(event);  // knows how fast the finger was in the end
    if (!wasDragged || _cards.empty()) return;
    float place = Place(), glide = -velocity.x * flickTime / Step();
    GoTo(int(std::clamp(std::round(place + glide), std::floor(place), std::ceil(place))));
}

// A touchpad sends a swipe in many small parts, often for a while after the fingers have left it, and some
// desktops make quick steps of a wheel of them. So whatever comes without a pause turns one page.
void SnapList::OnScroll(PointerEventData* event) {
    const double lastFrame = Time::SinceStart() - Time::UnscaledDelta();  // a long frame is no pause
    if (lastFrame - std::exchange(_lastScroll, Time::SinceStart()) > swipePause) _scrolled = {};
    const bool hasTurned = _scrolled.Length() >= swipeLength;
    _scrolled += event->scroll;
    if (hasTurned || _scrolled.Length() < swipeLength) return;
    const bool isSideways = std::abs(_scrolled.x) > std::abs(_scrolled.y);
    GoTo(Page() + ((isSideways ? _scrolled.x : -_scrolled.y) > 0 ? 1 : -1));
}

void SnapList::LateUpdate() {
    FindCards();
    if (_cards.empty()) return;
    if (!IsDragging()) Approach();
    ScrollRectNested::LateUpdate();
    ShowPlace();
    bool hasCome = !IsDragging() && std::abs(Place() - float(Page())) * Step() < nearDistance;
    if (hasCome && std::exchange(_toldPage, Page()) != Page()) onPageChanged(Page());
}

// Makes room at both ends, so that the first and the last card can stand in the middle, too.
void SnapList::FindCards() {
    size_t count = _cards.size();
    _cards.clear();
    for (Object* child : content->object->Children())
        if (child->IsActiveSelf()) _cards.push_back(child->Rect());
    if (_cards.empty() || (_cards.size() == count && _laidOutWidth == Viewport()->Width())) return;
    _laidOutWidth = Viewport()->Width();
    auto* layout = content->Get<HorizontalLayout>();
    layout->padding.left = layout->padding.right = (_laidOutWidth - _cards[0]->Width()) / 2;
    layout->LayOutNow();
}

float SnapList::Step() const { return _cards[0]->Width() + content->Get<HorizontalLayout>()->spacing; }
float SnapList::Place() const { return _cards.empty() ? 0 : -content->AnchoredPosition().x / Step(); }
float SnapList::Limited(float page) const { return std::max(0.f, std::min(page, float(_cards.size()) - 1)); }

void SnapList::Approach() {
    StopMovement();
    Vector2 place = content->AnchoredPosition();
    float end = -Limited(_target) * Step();
    float rest =
        std::exchange(_jumps, false) ? 0 : (place.x - end) * std::exp(-snapSpeed * Time::UnscaledDelta());
    float x = std::abs(rest) < restDistance ? end : end + rest;
    if (x != place.x) content->SetAnchoredPosition({x, place.y});
}

void SnapList::ShowPlace() {
    auto nearness = [place = Place()](size_t page) {
        return std::max(0.f, 1 - std::abs(place - float(page)));
    };
    for (size_t page = 0; page < _cards.size(); ++page) {
        float scale = Lerp(sideScale, 1, nearness(page));
        if (_cards[page]->object->LocalScale().x != scale)
            _cards[page]->object->SetLocalScale({scale, scale, 1});
    }
    if (!_dots) return;
    while (_dots->Children().size() < _cards.size()) _dots->Children()[0]->Copy(_dots);
    for (size_t page = 0; Object * dot : _dots->Children()) {
        dot->SetActive(page < _cards.size() && _cards.size() > 1);
        dot->Get<Image>()->SetColor(Lerp(dimDot, litDot, nearness(page++)));
    }
}

REGISTER(ScrollBar);
REGISTER(SnapList);
