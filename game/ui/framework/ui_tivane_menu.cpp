/*
 * Slides a camera over a row of pages and keeps one of them current. A drag moves the camera
 * freely; its release, a swipe or Open picks the page, and each of these goes through
 * SnapToCurrentMenu to EndSnap, which flattens the other pages and raises onMenuChanged. Two flags
 * guard this path: the static PageDragging marks a drag and _isSnapping the slide, during which no
 * new drag, swipe or Open is taken. OnInit must have found a camera and pages before the rest can
 * work.
 */
#include "ui/framework/ui_tivane_menu.h"
#include <algorithm>
#include <cfloat>
#include <cmath>
#include "base/log.h"
#include "base/register.h"
#include "core/sound/play_sound.h"
#include "engine/motion/tween.h"
#include "engine/ui/canvas.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/event_system.h"
#include "engine/ui/rect_transform.h"
#include "ui/binding/visibility_binder.h"
#include "ui/framework/loading_throbber.h"
#include "ui/framework/ui_popup.h"
#include "ui/framework/ui_scene_controller.h"

namespace {
constexpr size_t startPage = 2;
constexpr float currentPageDistance = 1.25f;           // the page that is left counts as farther away
constexpr const char* barTag = "OutgameControlPanel";  // no page is dragged from the page bar

std::shared_ptr<UIDataModel> NewDataModel(const UIMenu* menu) {
    return CreateNew<UIDataModel>(menu->DataModelType());
}
float PlaceOf(const UIMenu* menu) { return menu->RTransform()->AnchoredPosition().x; }
}  // namespace

Ref<UITivaneMenuGroup> UITivaneMenuGroup::_instance;
float UITivaneMenuGroup::_normalizedPosition = 0;

int UITivanMenu::MenuIndex() const {
    auto* dataModel = dynamic_cast<UITivanMenuDM*>(DataModel().get());
    return dataModel ? dataModel->MenuIndex() : 0;
}

VisibilityBinder* UITivanMenu::VisibilityBinder() const { return Get<::VisibilityBinder>(); }

void UITivanMenu::UpdateHierarchyIndex() {
    if (VisibilityBinder()) VisibilityBinder()->OnBindingRefresh();
    // The middle rounds down: with 5 pages 1000 wide the places run from -2000 to 2000, with 4
    // from -1000 to 2000.
    int middle = (int(object->Parent()->Children().size()) - 1) / 2;
    RTransform()->SetAnchoredPosition({RTransform()->Width() * float(object->SiblingIndex() - middle), 0});
}

void UITivanMenu::UpdateHierarchyIndexWithAllSiblings() {
    for (UITivanMenu* menu : object->Parent()->FindAllInChildren<UITivanMenu>()) menu->UpdateHierarchyIndex();
}

bool UITivanMenu::IsLastElementInHierarchy() const {
    return object->SiblingIndex() + 1 == int(object->Parent()->Children().size());
}

// ---- The group

bool UITivaneMenuGroup::Open(const std::shared_ptr<UIMenuDM>& dataModel) {
    if (_instance) return _instance->TryOpen(dataModel, false, {});
    LogError("UITivaneMenuGroup instance is null");
    return false;
}

void UITivaneMenuGroup::SetVisible(bool visible) {
    if (!_instance) return LogError("UITivaneMenuGroup instance is null");
    visible ? _instance->Show() : _instance->Hide();
}

void UITivaneMenuGroup::SetInTutorial(bool inTutorial) {
    if (_instance) _instance->_inTutorial = inTutorial;
}

void UITivaneMenuGroup::OnInit() {
    UICanvasController* controller = Parent()->CanvasController();
    if (!controller || !controller->CanvasCamera())
        return LogError("A swipe menu needs a canvas with a camera of its own: ", object->Path());
    // The pages' widths must be settled before PlacePages turns them into places, and the sort
    // below needs those places. On the first setup _camera is still empty here, so PlacePages
    // leaves it alone.
    Canvas::LayOutNow();
    PlacePages();
    for (UIMenu* menu : FindAllInChildren<UIMenu>()) _menus.push_back(menu);
    std::stable_sort(_menus.begin(), _menus.end(),
                     [](const auto& a, const auto& b) { return PlaceOf(a) < PlaceOf(b); });
    if (_menus.empty()) return LogError("A swipe menu has no pages: ", object->Path());
    for (const Ref<UIMenu>& menu : _menus) {
        menu->Init(this);
        menu->Prepare(NewDataModel(menu));
        menu->UpdateView();
    }
    _currentMenu = _menus[std::min(startPage, _menus.size() - 1)];
    _canvas = controller->Canvas();
    _camera = controller->CanvasCamera()->object;
    EndSnap();
    RTransform()->onResized.Add(this, &UITivaneMenuGroup::PlacePages);

    if (PointerController* pointers = PointerController::Instance()) {
        pointers->onPointerDragStart.Add(this, &UITivaneMenuGroup::OnPointerDragStart);
        pointers->onPointerDragMove.Add(this, &UITivaneMenuGroup::OnPointerDragMove);
        pointers->onPointerDragStop.Add(this, &UITivaneMenuGroup::OnPointerDragStop);
        pointers->onPointerSwipeHorizontalGesture.Add(this, &UITivaneMenuGroup::OnHorizontalSwipe);
    }
}

void UITivaneMenuGroup::OnDeInit() {
    RTransform()->onResized.RemoveAll(this);
    if (PointerController* pointers = PointerController::Instance()) {
        pointers->onPointerDragStart.RemoveAll(this);
        pointers->onPointerDragMove.RemoveAll(this);
        pointers->onPointerDragStop.RemoveAll(this);
        pointers->onPointerSwipeHorizontalGesture.RemoveAll(this);
    }
}

// Pages that are as wide as the screen find their places by themselves, also when a window changes its size.
void UITivaneMenuGroup::PlacePages() {
    for (UITivanMenu* page : FindAllInChildren<UITivanMenu>())
        if (page->RTransform()->AnchorMin().x < page->RTransform()->AnchorMax().x)
            page->UpdateHierarchyIndex();
    // A running snap reads the page's place at each step, and a drag comes to rest on a page
    // later, so both take in a new size without this.
    if (_camera && !_isSnapping && !IsDragging()) SetCameraX(PlaceOf(_currentMenu));
}

void UITivaneMenuGroup::OnDestroy() {
    UIGroup::OnDestroy();
    // The flag is static and outlives the group: left set, it would make the next menu believe
    // that a drag is on.
    ScrollRectNested::PageDragging = false;
}

void UITivaneMenuGroup::Update() {
    if (_menus.empty() || !_camera) return;
    float first = PlaceOf(_menus.front()), last = PlaceOf(_menus.back());
    // A drag may pull the camera past either end, hence the clamp. With places from -2000 to 2000
    // and the camera at 1000 this gives 3000 / 4000 = 0.75. A single page gives 0 instead of a
    // division by zero.
    _normalizedPosition = first == last ? 0 : std::clamp((CameraX() - first) / (last - first), 0.f, 1.f);
}

int UITivaneMenuGroup::IndexOf(const UIMenu* menu) const {
    auto at = std::find(_menus.begin(), _menus.end(), menu);
    return at == _menus.end() ? -1 : int(at - _menus.begin());
}

float UITivaneMenuGroup::CameraX() const { return _camera->LocalPosition().x; }

void UITivaneMenuGroup::SetCameraX(float x) { _camera->SetLocalPosition({x, 0, _camera->LocalPosition().z}); }

// Asked at the start and each move of a drag and for a swipe, but not at the drag's stop and not
// by TryOpen: a popup or a tutorial holds back fingers, not Open.
bool UITivaneMenuGroup::IsDraggingDisabled() const {
    return !_canDrag || ScrollRectNested::Dragging || UIPopupGroup::IsPopupOpen() || _inTutorial ||
           GlobalLoadingThrobber::IsShown();
}

void UITivaneMenuGroup::SetScrollBlock(bool isOn) {
    if (_scrollBlock) _scrollBlock->SetActive(isOn);
}

// ---- Which pages are seen

void UITivaneMenuGroup::ShowBetween(int from, int to) {
    // The ends may come in either order and may lie outside the strip: on page 0 the neighbours -1
    // to 1 become 0 to 1.
    for (int i = std::max(std::min(from, to), 0); i <= std::max(from, to) && i < int(_menus.size()); ++i)
        _menus[size_t(i)]->object->SetLocalScale({1, 1, 1});
}

void UITivaneMenuGroup::ShowNeighbours() {
    int current = IndexOf(_currentMenu);
    ShowBetween(current - 1, current + 1);
}

// A drag may lead farther than to the neighbours.
void UITivaneMenuGroup::ShowAroundCamera() {
    for (const Ref<UIMenu>& menu : _menus)
        if (std::abs(PlaceOf(menu) - CameraX()) < menu->RTransform()->Width())
            menu->object->SetLocalScale({1, 1, 1});
}

void UITivaneMenuGroup::RestOnCurrent() {
    SetCameraX(PlaceOf(_currentMenu));
    // Scale 0 in x makes a page flat while its object stays active. ShowBetween or
    // ShowAroundCamera must scale it back before it can be seen again.
    for (const Ref<UIMenu>& menu : _menus)
        menu->object->SetLocalScale({menu == _currentMenu ? 1.f : 0.f, 1, 1});
    SetScrollBlock(false);
}

// ---- Fingers

// Raised by the pointer service before the interface itself hears of the movement.
void UITivaneMenuGroup::OnPointerDragStart(Pointer* pointer) {
    Vector2 way = pointer->PositionDeltaSinceDown();
    if (std::abs(way.x) < std::abs(way.y) || _isSnapping || IsDraggingDisabled()) return;
    if (SidewaysControlOf(pointer->uiObjectsHit)) return;
    bool isOnBar = std::any_of(pointer->uiObjectsHit.begin(), pointer->uiObjectsHit.end(),
                               [](const Ref<Object>& hit) { return hit && hit->tag == barTag; });
    pointer->isDragging = !isOnBar;
    if (isOnBar) return;  // another finger's drag goes on
    ScrollRectNested::PageDragging = true;
    ShowNeighbours();
    SetScrollBlock(true);
    EndPresses();
}

void UITivaneMenuGroup::OnPointerDragMove(Pointer* pointer) {
    if (!IsDragging() || IsDraggingDisabled()) return;
    // Pixels become canvas units: 100 pixels of a view 1000 wide, on a canvas 2000 wide, are 200
    // units. The camera goes the other way, so that the pages follow the finger.
    float way = pointer->MoveDelta().x / _canvas->PixelRect().width * _canvas->object->Rect()->Width();
    SetCameraX(CameraX() - _scrollSpeed * way);
    ShowAroundCamera();
}

// Comes at every release. A drag that a popup or a tutorial has interrupted must come to rest as well.
void UITivaneMenuGroup::OnPointerDragStop(Pointer*) {
    // A swipe of the same release has already cleared the flag through its snap. Without this test
    // the closest page would replace the one that the swipe chose.
    if (!IsDragging()) return;
    SetClosestAsCurrentMenu();
    PrepareAndSnap();
}

// Comes before the drag stop of the same release.
void UITivaneMenuGroup::OnHorizontalSwipe(Pointer* pointer) {
    if (IsDraggingDisabled() || _isSnapping || SidewaysControlOf(pointer->uiObjectsHit)) return;
    ShowNeighbours();
    // A finger moving right brings the page on the left. At the ends the clamp picks the current
    // page again, which is then prepared anew and snapped back.
    int next = IndexOf(_currentMenu) + (pointer->swipe.x > 0 ? -1 : 1);
    _currentMenu = _menus[size_t(std::clamp(next, 0, int(_menus.size()) - 1))];
    EndPresses();
    PrepareAndSnap();
}

// What was pressed moves away under the finger: it must not be clicked.
void UITivaneMenuGroup::EndPresses() {
    for (PointerEventData* pointer : std::vector(EventSystem::Pointers()))
        if (pointer->IsDown()) EventSystem::EndPress(pointer);
}

void UITivaneMenuGroup::SetClosestAsCurrentMenu() {
    const UIMenu* left = _currentMenu;
    float closest = FLT_MAX;
    for (const Ref<UIMenu>& menu : _menus) {
        // With pages 1000 apart and the camera 400 away from the current one, 400 * 1.25 = 500 is
        // less than 600 and it stays; at 450 its 562.5 loses to 550.
        float distance = std::abs(PlaceOf(menu) - CameraX()) * (menu == left ? currentPageDistance : 1);
        if (distance >= closest) continue;
        closest = distance;
        _currentMenu = menu;
    }
}

void UITivaneMenuGroup::PrepareAndSnap() {
    // Filled before the slide, so the page moves in with its new contents. It gets a new data
    // model even when the page has not changed.
    _currentMenu->Prepare(NewDataModel(_currentMenu));
    _currentMenu->UpdateView();
    SnapToCurrentMenu();
}

void UITivaneMenuGroup::SnapToCurrentMenu() {
    ScrollRectNested::PageDragging = false;
    _isSnapping = true;
    // The way counts in pages, whose width and places may change meanwhile.
    float pages = (CameraX() - PlaceOf(_currentMenu)) / _currentMenu->RTransform()->Width();
    auto follow = [this](float pagesLeft) {
        SetCameraX(PlaceOf(_currentMenu) + pagesLeft * _currentMenu->RTransform()->Width());
        ShowAroundCamera();
    };
    // Short ways take less time: with a _snapTime of 0.3 seconds, 0.2 pages take 0.12, and half a
    // page or more takes the full 0.3.
    ValueTo(this, pages, 0, std::min(_snapTime, 2 * _snapTime * std::abs(pages)), follow)
        .WithEase(Ease::OutSine)
        .OnDone([this] { EndSnap(); });
    PlaySound(SoundId::menu_tab_slide);
}

void UITivaneMenuGroup::EndSnap() {
    // Cleared before the event, so that a listener of onMenuChanged may call Open at once; TryOpen
    // refuses while it is set.
    _isSnapping = false;
    RestOnCurrent();
    onMenuChanged(_currentMenu->DataModelType());
}

// ---- Opening

bool UITivaneMenuGroup::IsDataModelAvailable(const Type& dataModelType) const {
    return std::any_of(_menus.begin(), _menus.end(),
                       [&](const Ref<UIMenu>& menu) { return &menu->DataModelType() == &dataModelType; });
}

bool UITivaneMenuGroup::TryOpen(const std::shared_ptr<UIDataModel>& dataModel, bool, std::function<void()>) {
    if (!dataModel || !dataModel->IsMenuDM() || _isSnapping) return false;
    auto target = std::find_if(_menus.begin(), _menus.end(),
                               [&](const Ref<UIMenu>& menu) { return menu->Shows(*dataModel); });
    if (target == _menus.end()) return false;

    // The camera passes over the pages in between, so they must be seen too. This has to come
    // before _currentMenu changes, because that is where the way starts.
    ShowBetween(IndexOf(_currentMenu), int(target - _menus.begin()));
    _currentMenu->FlushView();
    _currentMenu = *target;
    onMenuChange(_currentMenu->DataModelType());
    _currentMenu->Prepare(dataModel);
    _currentMenu->UpdateView();
    SnapToCurrentMenu();
    Show();
    return true;
}

void UITivaneMenuGroup::Show() {
    if (std::exchange(_visible, true)) return;
    _canDrag = true;
    if (!_canvasGroup) return;
    _canvasGroup->SetAlpha(1);
    _canvasGroup->SetInteractable(true);
}

void UITivaneMenuGroup::Hide() {
    if (!std::exchange(_visible, false)) return;
    _canDrag = false;
    // A drag in progress is dropped at once, without a snap: _currentMenu is still the page it
    // began on, and the later release finds no drag to end.
    if (std::exchange(ScrollRectNested::PageDragging, false)) RestOnCurrent();
    if (!_canvasGroup) return;
    _canvasGroup->SetAlpha(0);
    _canvasGroup->SetInteractable(false);
}

REGISTER(UITivanMenuDM);
REGISTER(UITivanMenu);
REGISTER(UITivaneMenuGroup);
