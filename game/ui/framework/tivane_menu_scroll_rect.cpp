/*
 * Moves a strip of menu pages sideways, by finger or by request, and makes the page it stops at
 * the current menu. A request ends in ShowOnlyElement when no page is current, and otherwise in
 * SnapToElement; drags and swipes lay out the neighbours and then snap. Snaps go through Snap and
 * its routine SnapToPosition, which leaves one page laid out at the end. Meanwhile _isSnapping
 * shuts out new requests and fingers. Places and page width must be measured before pages are
 * shown or hidden.
 */
#include "ui/framework/tivane_menu_scroll_rect.h"
#include <algorithm>
#include <cmath>
#include "base/register.h"
#include "engine/app/time.h"
#include "engine/objects/object.h"
#include "engine/ui/rect_transform.h"
#include "ui/elements/interactable_element.h"
#include "ui/elements/pro_image.h"
#include "ui/framework/loading_throbber.h"
#include "ui/framework/ui_popup.h"

namespace {
constexpr float longWay = 1.5f;  // snap times to a page that is no neighbour

UIMenu* MenuOf(const RectTransform* element) { return element ? element->Get<UIMenu>() : nullptr; }
}  // namespace

void TivaneMenuScrollRect::Start() {
    ProScrollRect::Start();
    Measure();
    // A go-to may have come before this start, and its page then stays. The default page gets a
    // new data model of its menu's own type.
    if (!_currentElement)
        if (UIMenu* menu = MenuOf(_tivaneMenuAnimation->DefaultElement()))
            GoToElement(menu->RTransform(), CreateNew<UIMenuDM>(menu->DataModelType()));
    onValueChanged.Add(this, &TivaneMenuScrollRect::OnScrolled);
    if (PointerController* pointers = PointerController::Instance()) {
        pointers->onPointerSwipeHorizontalGesture.Add(this, &TivaneMenuScrollRect::OnHorizontalSwipe);
        pointers->onPointerUp.Add(this, &TivaneMenuScrollRect::OnPointerUp);
    }
}

// The menu group may need the strip before its start.
void TivaneMenuScrollRect::Measure() {
    // Measures once: a later call finds the places taken. They must be read before HideElements,
    // which moves pages back to them. The first page's width stands for all.
    if (!_places.empty() || Elements().empty()) return;
    for (const Ref<RectTransform>& element : Elements()) _places.push_back(element->AnchoredPosition().x);
    _width = Elements()[0]->Width();
    HideElements();
}

void TivaneMenuScrollRect::OnDisable() {
    if (_isSnapping) _currentElement = nullptr;  // it ended between two pages: the next go-to shows its own
    _isSnapping = _isDragInitialized = _hasDragBegun = false;
    ProScrollRect::OnDisable();
}

int TivaneMenuScrollRect::IndexOf(const RectTransform* element) const {
    auto at = std::find(Elements().begin(), Elements().end(), element);
    return at == Elements().end() ? -1 : int(at - Elements().begin());
}

// Null past either end of the strip, and also without a current page, where IndexOf gives -1.
RectTransform* TivaneMenuScrollRect::Neighbour(int step) const {
    int current = IndexOf(_currentElement), index = current + step;
    return current >= 0 && index >= 0 && index < int(Elements().size()) ? Elements()[size_t(index)].Get()
                                                                        : nullptr;
}

// A positive distance shortens the way to a page turn in SnapByPosition. With 0.3 and a width of
// 1000 this gives 200, and the page turns after 300 instead of 500. Until this is called the
// distance is 0.
void TivaneMenuScrollRect::CalculateSnapDistance() {
    _snapDistance = -(_snapDistancePercentage - 0.5f) * _width;
}

// ---- Laying out

void TivaneMenuScrollRect::SetContentX(float x) {
    content->SetAnchoredPosition({x, content->AnchoredPosition().y});
}

void TivaneMenuScrollRect::SetPages(float count, float contentX) {
    content->SetWidth(count * _width);
    SetContentX(contentX);
}

void TivaneMenuScrollRect::ShowElement(RectTransform* element, float x) {
    if (!element) return;
    if (element->object->Parent() != _activeRoot) {
        element->object->SetParent(_activeRoot, false);
        element->object->SetActive(true);
    }
    element->object->SetLocalScale({1, 1, 1});
    element->SetAnchoredPosition({x, element->AnchoredPosition().y});
    if (content->object->Children().empty()) return;
    content->object->SetActive(true);
    if (_inputCatcher) _inputCatcher->object->SetActive(true);
}

// The page is only scaled to no width and stays active under its parent. It must be one of
// Elements(), since its index picks the place. Hiding a page also ends the neighbours' layout, so
// the next swipe makes its own.
void TivaneMenuScrollRect::HideElement(RectTransform* element) {
    if (!element || !element->object->IsActive()) return;
    _areNecessaryElementsVisible = false;
    element->object->SetLocalScale({0, 1, 1});
    element->SetAnchoredPosition({_places[size_t(IndexOf(element))], element->AnchoredPosition().y});
    if (!content->object->Children().empty()) return;
    content->object->SetActive(false);
    if (_inputCatcher) _inputCatcher->object->SetActive(false);
}

void TivaneMenuScrollRect::HideElements(const RectTransform* except) {
    for (const Ref<RectTransform>& element : Elements())
        if (element != except) HideElement(element);
}

void TivaneMenuScrollRect::HideAllElements() {
    // A drag or a snap that went on would end on a page that is no longer there.
    _snap.Stop();
    _isSnapping = _isDragInitialized = _hasDragBegun = false;
    OnEndDrag(nullptr);
    StopMovement();
    HideElements();
    // Without a current page, the next go-to shows its page at once instead of snapping to it.
    _currentElement = nullptr;
}

// With a width of 1000 and both neighbours, the content is 3000 wide at -1000, and the pages stand
// at -1000, 0 and 1000. With only a previous page it is 2000 wide at -1000, that page at -500 and
// the current one at 500. Either way the current page fills the viewport, so nothing jumps as the
// drag begins.
void TivaneMenuScrollRect::ShowNecessaryElements() {
    RectTransform *previous = Neighbour(-1), *next = Neighbour(1);
    if (previous && next) {
        SetPages(3, -_width);
        ShowElement(_currentElement, 0);
    } else if (previous || next) {
        SetPages(2, previous ? -_width : 0);
        ShowElement(_currentElement, previous ? _width / 2 : -_width / 2);
    }
    float distance = previous && next ? _width : _width / 2;
    ShowElement(previous, -distance);
    ShowElement(next, distance);
    _areNecessaryElementsVisible = true;
}

// ---- Going to a page

void TivaneMenuScrollRect::GoToElement(const std::shared_ptr<UIMenuDM>& dataModel) {
    for (const Ref<RectTransform>& element : Elements())
        if (UIMenu* menu = MenuOf(element); menu && menu->Shows(*dataModel))
            return GoToElement(element, dataModel);
    GoToElement(nullptr, dataModel);
}

void TivaneMenuScrollRect::GoToElement(int elementId) {
    if (elementId >= 0 && elementId < int(Elements().size()))
        GoToElement(Elements()[size_t(elementId)], nullptr);
}

void TivaneMenuScrollRect::GoToElement(RectTransform* element, std::shared_ptr<UIMenuDM> dataModel) {
    Measure();
    if (_currentElement)
        SnapToElement(element, dataModel);
    else
        ShowOnlyElement(element, dataModel);
}

void TivaneMenuScrollRect::ShowOnlyElement(RectTransform* element,
                                           const std::shared_ptr<UIMenuDM>& dataModel) {
    HideElements();
    SetPages(1, 0);
    ShowElement(element, 0);
    _currentElement = element;
    if (UIMenu* menu = MenuOf(element)) menu->SetAsCurrent(dataModel);
}

void TivaneMenuScrollRect::SnapToElement(RectTransform* element, const std::shared_ptr<UIMenuDM>& dataModel) {
    if (!element || _isSnapping) return;
    if (element == _currentElement) {  // it is there: show it what is new
        UIMenu* menu = MenuOf(element);
        if (!menu || !dataModel) return;
        menu->Prepare(dataModel);
        menu->UpdateView();
        return;
    }
    // From page 0 to page 3 with a width of 1000, the content is 3000 wide: page 0 stands at
    // -1000, page 3 at 1000, and page 2 fills the gap at 0. The strip runs from 0 to -2000, and
    // page 1 is left out. Leftwards it runs from -2000 to 0.
    int from = IndexOf(_currentElement), to = IndexOf(element);
    int way = to > from ? 1 : -1;
    bool skips = std::abs(to - from) >= 2;
    float distance = skips ? 2 * _width : _width;
    HideElements();
    content->SetWidth(distance + _width);
    ShowElement(_currentElement, float(-way) * distance / 2);
    ShowElement(element, float(way) * distance / 2);
    if (skips) ShowElement(Elements()[size_t(to - way)], 0);
    Snap(way > 0 ? 0 : -distance, way > 0 ? -distance : 0, skips ? longWay * _snapTime : _snapTime, element,
         dataModel);
}

void TivaneMenuScrollRect::Snap(float from, float to, float time, RectTransform* element,
                                std::shared_ptr<UIMenuDM> dataModel) {
    _snap.Stop();
    _snap = StartRoutine(SnapToPosition(from, to, time, element, std::move(dataModel)));
}

Routine TivaneMenuScrollRect::SnapToPosition(float from, float to, float time, Ref<RectTransform> element,
                                             std::shared_ptr<UIMenuDM> dataModel) {
    _isSnapping = true;
    // A time of 0 skips the loop and so is never divided by. The clamp cuts a curve that
    // overshoots, which would carry the content past the target page.
    for (double start = Time::Now(); Time::Now() < start + time;) {
        float share = std::clamp(_snapTimeCurve.At(float(Time::Now() - start) / time), 0.f, 1.f);
        StopMovement();  // the finger's swing would add to it
        SetContentX(Lerp(from, to, share));
        co_await EndOfFrame{};
    }
    StopMovement();
    _currentElement = element;
    // Cleared before the menu and the listeners of onDragEnded are told, so that they can ask for
    // another page at once.
    _isSnapping = false;
    HideElements(element);
    SetPages(1, 0);
    ShowElement(element, 0);
    if (UIMenu* menu = MenuOf(element)) menu->SetAsCurrent(dataModel);
    onDragEnded(IndexOf(element));
}

// ---- Fingers

void TivaneMenuScrollRect::OnPotentialDrag(PointerEventData* event) {
    if (!UIMenuGroup::IsTopMenuTivan() || UIPopupGroup::IsPopupOpen() || Elements().size() < 2) return;
    if (!InteractableElement::IsMainPointer(event) || _isDragInitialized || _isSnapping) return;
    ProScrollRect::OnPotentialDrag(event);
    _isDragInitialized = true;
}

void TivaneMenuScrollRect::OnBeginDrag(PointerEventData* event) {
    if (!InteractableElement::IsMainPointer(event) || !_isDragInitialized || _isSnapping) return;
    // Comes before the base's own begin, so that it starts from the widened content at its new
    // place.
    ShowNecessaryElements();
    _hasDragBegun = true;
    onDragStarted(IndexOf(_currentElement));
    ProScrollRect::OnBeginDrag(event);
}

void TivaneMenuScrollRect::OnDrag(PointerEventData* event) {
    if (_isDragInitialized && !_isSnapping) ProScrollRect::OnDrag(event);
}

bool TivaneMenuScrollRect::IsOnStrip(const Pointer* pointer) const {
    const auto& hit = pointer->uiObjectsHit;
    return _inputCatcher && std::find(hit.begin(), hit.end(), _inputCatcher->object) != hit.end();
}

void TivaneMenuScrollRect::OnPointerUp(Pointer* pointer) {
    if (!IsOnStrip(pointer)) return;
    if (_isDragInitialized && _hasDragBegun && !_isSnapping && pointer->PositionDeltaSinceDown() != Vector2{})
        SnapByPosition();
    _isDragInitialized = _hasDragBegun = false;
}

// A page changes when the finger has moved it by half.
void TivaneMenuScrollRect::SnapByPosition() {
    RectTransform *previous = Neighbour(-1), *next = Neighbour(1), *target = _currentElement;
    float x = content->AnchoredPosition().x, share = NormalizedPosition().x;
    // The content rests here with the current page in view, and goes back here unless a page
    // turns. With a width of 1000, a previous page and a snap distance of 0, rest is -1000: at
    // -500 or more the previous page comes and the content runs to 0, at -1500 or less the next
    // one comes and it runs to -2000.
    float rest = previous ? -_width : 0, to = rest;
    if (previous && x >= -0.5f * _width - _snapDistance && (next || share <= 1)) {
        target = previous;
        to = 0;
    } else if (next && x <= _snapDistance + rest - 0.5f * _width && (previous || share >= 0)) {
        target = next;
        to = rest - _width;
    }
    Snap(x, to, _snapTime, target, nullptr);
}

// Comes before the pointer up of the same release, which then finds the strip snapping.
void TivaneMenuScrollRect::OnHorizontalSwipe(Pointer* pointer) {
    if (!UIMenuGroup::IsTopMenuTivan() || UIPopupGroup::IsPopupOpen() || !IsOnStrip(pointer)) return;
    if (!_fastSwipe || _isSnapping || GlobalLoadingThrobber::IsShown()) return;
    // Another control under the finger that moves sideways keeps the swipe.
    if (Behaviour* control = SidewaysControlOf(pointer->uiObjectsHit); control && control != this) return;
    onDragStarted(IndexOf(_currentElement));
    // A swipe to the right brings the page on the left.
    int way = pointer->swipe.x >= 0 ? -1 : 1;
    RectTransform* target = Neighbour(way);
    if (!target) return;
    if (!_areNecessaryElementsVisible) {
        HideElements();
        SetPages(2, way < 0 ? -_width : 0);
        ShowElement(target, float(way) * _width / 2);
        ShowElement(_currentElement, float(-way) * _width / 2);
        return Snap(content->AnchoredPosition().x, way < 0 ? 0 : -_width, _snapTime, target, nullptr);
    }
    // After a drag the snap goes on from where the finger left the content. The next page is the
    // third of three if there is a previous one, otherwise the second of two.
    Snap(content->AnchoredPosition().x,
         way < 0         ? 0
         : Neighbour(-1) ? -2 * _width
                         : -_width,
         _snapTime, target, nullptr);
}

void TivaneMenuScrollRect::OnScrolled(Vector2 normalizedPosition) {
    float x = normalizedPosition.x;
    RectTransform* previous = Neighbour(-1);
    // With the previous page on the left of two, the current page rests at 1 and the previous one
    // at 0. This turns them into 0 and -1, so that listeners get negative values towards the
    // previous page.
    if (_activeRoot->Children().size() == 2 && previous && previous->object->IsActive()) x = -(1 - x);
    onPositionChanged(IndexOf(_currentElement), x);
}

REGISTER(TivaneMenuAnimation);
REGISTER(TivaneMenuScrollRect);
