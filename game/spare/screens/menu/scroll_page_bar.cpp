/*
 * Moves a highlight along a row of buttons in two ways. During a drag it is placed directly from
 * the scroll positions; when a menu opens it glides there in a tween. Both ways cancel the running
 * tween first, so that only one of them moves the highlight. Only x changes.
 */
#include "spare/screens/menu/scroll_page_bar.h"
#include <algorithm>
#include "base/log.h"
#include "base/register.h"
#include "engine/ui/rect_transform.h"
#include "ui/framework/tivane_menu_scroll_rect.h"
#include "ui/framework/ui_tivane_menu.h"

namespace {
constexpr float glideTime = 0.25f;  // seconds
}

void UIOutgameMenuControlPanel::Start() {
    _tivaneScrollRect->onDragStarted.Add(this, [this](int page) {
        // The exchange lets only the first start through until the drag ends.
        if (!std::exchange(_isDragging, true)) PutHighlight(page, 0);
    });
    _tivaneScrollRect->onPositionChanged.Add(this, [this](int page, float position) {
        // Positions reported outside a drag are ignored, or they would cancel the glide.
        if (_isDragging) PutHighlight(page, position);
    });
    _tivaneScrollRect->onDragEnded.Add(this, [this](int page) {
        if (std::exchange(_isDragging, false)) PutHighlight(page, 0);
    });
    UIMenuGroup::onMenuChanged.Add(this, [this](UIMenuDM* top, int) {
        // A menu on top that isn't such a page fails the cast and leaves the highlight alone.
        if (auto* page = dynamic_cast<UITivanMenuDM*>(top)) MoveHighlightToElement(page->MenuIndex());
    });
}

void UIOutgameMenuControlPanel::OnMenuOpened(int id) {
    // Ids without a button are refused here, while MoveHighlightToElement would take them to the
    // nearest end.
    if (id < 0 || id >= std::ssize(_buttonRTransforms))
        return LogInfo("There is no button for corresponding menu ID: ", id);
    MoveHighlightToElement(id);
}

void UIOutgameMenuControlPanel::MoveHighlightToElement(int element) {
    _currentTween.Cancel();
    _currentTween = ValueTo(this, _highlightRTransform->AnchoredPosition().x, PlaceOfButton(element),
                            glideTime, [this](float x) { SetHighlightAnchoredPosition(x); })
                        .WithEase(Ease::InOutCubic);
}

void UIOutgameMenuControlPanel::PutHighlight(int page, float difference) {
    _currentTween.Cancel();
    SetHighlightAnchoredPosition(CalculateHighlightPosition(page, difference));
}

float UIOutgameMenuControlPanel::CalculateHighlightPosition(int id, float difference) const {
    float own = PlaceOfButton(id);
    // Zero is passed at a drag's start and end and means the page's own button, not the previous
    // one.
    if (difference <= 0) return own;
    float neighbour = PlaceOfButton(difference >= 0.5f ? id + 1 : id - 1);
    // With buttons at 0, 100 and 200 and the middle one as own, 0.75 gives 150 and 0.25 gives 50.
    // At the row's ends the neighbour is the button itself, so the highlight stays.
    return own + 2 * std::abs(difference - 0.5f) * (neighbour - own);
}

float UIOutgameMenuControlPanel::PlaceOfButton(int id) const {
    return _buttonRTransforms.at(size_t(std::clamp(id, 0, int(_buttonRTransforms.size()) - 1)))
        ->AnchoredPosition()
        .x;
}

void UIOutgameMenuControlPanel::SetHighlightAnchoredPosition(float x) {
    _highlightRTransform->SetAnchoredPosition({x, _highlightRTransform->AnchoredPosition().y});
}

REGISTER(UIOutgameMenuControlPanelDM);
REGISTER(UIOutgameMenuControlPanel);
