/*
 * Decides which lesson is shown, and owns the bands that dim the screen around it. Pages, menus
 * and popups report their changes; these are reduced to one focused view type, and a new one ends
 * the current tutorial and starts the first that fits. Nothing starts until TakeFirstFocus has
 * found a current page. The three bands cover the screen's height together, and travel to the
 * canvases of lifted controls and back to their root.
 */
#include "profile/tutorial_controller.h"
#include "base/register.h"
#include "engine/app/input.h"
#include "engine/motion/tween.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/rect_transform.h"
#include "profile/chests/chest_slots_system.h"
#include "screens/tutorial/outgame_tutorial.h"
#include "ui/framework/ui_popup.h"
#include "ui/framework/ui_tivane_menu.h"

namespace {
using enum TutorialController::BlendType;

constexpr float dimAlpha = 0.72f, dimTime = 0.25f;  // seconds
// The anchors run from -3 to 4, so a band is seven screens wide.
constexpr float stripWidth = 3;                     // screens to either side: the pages' camera slides

// Between two heights in shares of the screen. Its margins stay.
void PlaceBand(Object* band, float from, float to) {
    band->Rect()->SetAnchors({-stripWidth, from}, {1 + stripWidth, to});
}
}  // namespace

void TutorialController::Awake() {
    HideBlends();
    for (OutgameTutorial* tutorial : FindAllInChildren<OutgameTutorial>(true)) {
        // The order found here is the priority: OnFocusChanged takes the first match.
        _tutorials.push_back(tutorial);
        tutorial->Initialize(this);
        tutorial->object->SetActive(false);
    }
    UIMenuGroup::onMenuChanged.Add(this, [this](UIMenuDM* menu, int) {
        if (menu) OnMenuChanged(*TypeOfObject(*menu));
    });
    UITivaneMenuGroup::onMenuChanged.Add(this, &TutorialController::OnMenuChanged);
    UIPopupGroup::onPopupOpened.Add(this, &TutorialController::OnFocusChanged);
    UIPopupGroup::onPopupClosed.Add(this, &TutorialController::OnPopupClosed);
}

void TutorialController::Start() { StartRoutine(TakeFirstFocus()); }

void TutorialController::Dismiss() {
    for (OutgameTutorial* tutorial : _tutorials) tutorial->EndTutorial();
    // From here on OnFocusChanged ignores what the menus still report.
    _areScenesReady = false;
    object->SetActive(false);
}

ChestSlotsSystem* TutorialController::ChestSlotsSystem() const { return _chestSlotsSystem; }

// ---- The focus

// The pages have told of their first one before this scene was loaded.
Routine TutorialController::TakeFirstFocus() {
    do co_await EndOfFrame{};
    while (!UITivaneMenuGroup::Instance() || !UITivaneMenuGroup::Instance()->CurrentMenuType());
    _areScenesReady = true;
    // A menu change during the wait has already set this, and is newer than what would be read
    // here.
    if (!_lastMenuType) _lastMenuType = UITivaneMenuGroup::Instance()->CurrentMenuType();
    if (!UIPopupGroup::IsPopupOpen()) OnFocusChanged(*_lastMenuType);
}

void TutorialController::OnMenuChanged(const Type& type) {
    _lastMenuType = &type;
    if (!UIPopupGroup::IsPopupOpen()) OnFocusChanged(type);  // a page may come to rest under one
}

void TutorialController::OnPopupClosed(const Type&) {
    // Closing the upper of two popups changes nothing here; after the last one the focus returns
    // to the page below.
    if (_lastMenuType && !UIPopupGroup::IsPopupOpen()) OnFocusChanged(*_lastMenuType);
}

void TutorialController::OnFocusChanged(const Type& type) {
    // While the scenes aren't ready the exchange is skipped, so an early report isn't remembered
    // and can't make the first real one look like a repeat. Later, the same type twice in a row is
    // dropped.
    if (!_areScenesReady || std::exchange(_lastDataModelType, &type) == &type) return;
    // An ongoing tutorial is let go as the current one but not ended, and the search below passes
    // over it while it lasts.
    if (Ref<OutgameTutorial> left = std::exchange(_currentTutorial, nullptr); left && !left->Ongoing()) {
        // It must hear of the new view before it ends, and before the search: a step that it
        // completes here can decide what CanShow() answers below.
        left->OnEnterView(type);
        left->EndTutorial();
    }
    for (OutgameTutorial* tutorial : _tutorials)
        if (&tutorial->ViewType() == &type && tutorial->CanShow() && !tutorial->Ongoing())
            return ShowTutorial(tutorial);
}

void TutorialController::ShowTutorial(OutgameTutorial* tutorial) {
    if (tutorial->RequiresBlends()) ShowBlends();
    tutorial->object->SetActive(true);
    tutorial->StartTutorial();
    _currentTutorial = tutorial;
}

// ---- The bands

Object* TutorialController::GetBlend(BlendType type) const {
    return type == Top ? _blendTop : type == Middle ? _blendMiddle : _blendBottom;
}

void TutorialController::MoveBlend(Object* target, BlendType type) {
    // Without a root canvas the band stays where it is.
    Canvas* canvas = target->Rect() ? target->Rect()->RootCanvas() : nullptr;
    if (canvas) GetBlend(type)->SetParent(canvas->object, false);
}

void TutorialController::ResetBlends() {
    for (BlendType type : {Top, Middle, Bottom}) GetBlend(type)->SetParent(_root, false);
}

void TutorialController::ShowBlends() {
    Rect safe = Input::SafeArea();
    float height = float(Input::ScreenHeight());
    // On a screen 2000 high with a safe area from 100 to 1900, low is 0.05 and high 0.95: the
    // bottom band gets the lowest 5 %, the top one the highest 5 %.
    float low = safe.y / height, high = (safe.y + safe.height) / height;
    PlaceBand(_blendBottom, 0, low);
    PlaceBand(_blendMiddle, low, high);
    PlaceBand(_blendTop, high, 1);
    for (BlendType type : {Top, Middle, Bottom}) {
        GetBlend(type)->SetActive(true);
        auto* band = GetBlend(type)->Get<Image>();
        band->SetAlpha(0);
        // A fade left from an earlier showing would work against the new one.
        Tweens::CancelAll(band);
        AlphaTo(band, dimAlpha, dimTime);
    }
}

void TutorialController::HideBlends() {
    // The bands may sit in the canvases of lifted controls, so they are brought home before they
    // go dark.
    ResetBlends();
    for (BlendType type : {Top, Middle, Bottom}) GetBlend(type)->SetActive(false);
}

// Separate from the other three: neither ShowBlends nor HideBlends touches it.
void TutorialController::SwitchInvisibleBlend(bool active) { _blendInvisible->SetActive(active); }

REGISTER(TutorialController);
