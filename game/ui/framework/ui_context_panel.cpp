/*
 * Shows one context panel at a time, over all groups together. Each group keeps its own panels,
 * while the open model, the closing state, the waiting callbacks and the next panel are shared by
 * all groups. Opening first closes what is open: if that takes time, the new panel waits in
 * _showNext until the hide animation has ended. Hiding ends by putting the panel back, clearing
 * the shared state, telling the callbacks and then showing the waiting panel.
 */
#include "ui/framework/ui_context_panel.h"
#include <algorithm>
#include "base/register.h"
#include "core/sound/play_sound.h"
#include "engine/ui/rect_transform.h"
#include "ui/framework/ui_menu.h"

// Stays set until the hide animation has ended, so a closing panel still counts as the current
// one.
std::shared_ptr<UIContextPanelDM> UIContextPanelGroup::_current;
bool UIContextPanelGroup::_isBeingClosed = false;
std::vector<std::function<void()>> UIContextPanelGroup::_onClosed;
std::function<void()> UIContextPanelGroup::_showNext;

UIContextPanelGroup* UIContextPanel::Parent() const {
    return dynamic_cast<UIContextPanelGroup*>(UIView::Parent());
}

// A panel's own animation is used only with the defaults switched off; without one the group's
// serves. That fallback needs a UIContextPanelGroup as parent, so ShowContextPanel initialises the
// panel before it asks.
UIViewAnimation* UIContextPanel::ShowAnimation() const {
    return !useDefaultGroupAnimations && _customShowAnimation ? _customShowAnimation.Get()
                                                              : Parent()->ShowAnimation();
}
UIViewAnimation* UIContextPanel::HideAnimation() const {
    return !useDefaultGroupAnimations && _customHideAnimation ? _customHideAnimation.Get()
                                                              : Parent()->HideAnimation();
}

void UIContextPanel::OnShowAnimationComplete() { object->SetLocalScale({1, 1, 1}); }
void UIContextPanel::OnHideAnimationComplete() { object->SetLocalScale({1, 1, 1}); }

void UIContextPanel::PlayAnimation(UIViewAnimation* animation, bool hides, std::function<void()> onComplete) {
    if (!animation) animation = UIViewAnimation::None();
    animation->PlayAnimation(_toolTipPosition ? _toolTipPosition.Get() : RTransform(), RTransform(),
                             GetCanvasController(), std::move(onComplete), hides);
}

// ---- The group

bool UIContextPanelGroup::Open(const std::shared_ptr<UIContextPanelDM>& dataModel,
                               std::function<void()> onOpenFinish) {
    return UIGroup::Open(dataModel, false, std::move(onOpenFinish));
}

void UIContextPanelGroup::CloseAny(std::function<void()> onCloseFinish) {
    if (_current)
        UIGroup::Close(*TypeOfObject(*_current), false, std::move(onCloseFinish));
    else if (onCloseFinish)
        onCloseFinish();
}

void UIContextPanelGroup::SetCurrentContextPanel(std::shared_ptr<UIContextPanelDM> current) {
    _current = std::move(current);
}

void UIContextPanelGroup::OnInit() {
    AddToGroups(this);
    UIMenuGroup::onMenuChanged.Add(this, &UIContextPanelGroup::OnMenuChanged);
    _contextPanels = FindViews<UIContextPanel>("Game object supposed to be content panel, but is not: ");
}

// Only the group whose panel is open clears the shared state. Callbacks that still wait are
// dropped untold.
void UIContextPanelGroup::OnDeInit() {
    RemoveFromGroups(this);
    UIMenuGroup::onMenuChanged.Remove(this, &UIContextPanelGroup::OnMenuChanged);
    for (const Ref<UIContextPanel>& panel : std::exchange(_contextPanels, {})) {
        if (!panel) continue;
        if (_current && panel->DataModel() == _current) {  // or it would block later ones
            _current = nullptr;
            _isBeingClosed = false;
            _onClosed.clear();
            _showNext = nullptr;
        }
        panel->DeInit();
    }
}

bool UIContextPanelGroup::IsDataModelAvailable(const Type& dataModelType) const {
    return std::any_of(_contextPanels.begin(), _contextPanels.end(), [&](const Ref<UIContextPanel>& panel) {
        return panel && &panel->DataModelType() == &dataModelType;
    });
}

bool UIContextPanelGroup::TryOpen(const std::shared_ptr<UIDataModel>& dataModel, bool,
                                  std::function<void()> onOpenFinish) {
    auto panelDM = std::dynamic_pointer_cast<UIContextPanelDM>(dataModel);
    if (_isBeingClosed || !panelDM) return false;
    for (const Ref<UIContextPanel>& panel : _contextPanels) {
        if (!panel || !panel->Shows(*panelDM)) continue;
        // The Refs let a late show do nothing when its group or panel has gone meanwhile.
        auto show = [self = Ref(this), panel, panelDM, onOpenFinish] {
            if (self && panel) self->ShowContextPanel(panel, panelDM, onOpenFinish);
        };
        // The order matters: closing empties _showNext, so the new panel is put there only
        // afterwards. If the close ends at once, _current is already null and the panel shows
        // directly.
        CloseAny();
        if (_isBeingClosed)
            _showNext = show;
        else if (!_current)
            show();
        return true;
    }
    return false;
}

bool UIContextPanelGroup::TryClose(const Type& dmType, bool, std::function<void()> onCloseFinish) {
    if (!_current || TypeOfObject(*_current) != &dmType) return false;
    for (const Ref<UIContextPanel>& panel : _contextPanels) {
        if (!panel || &panel->DataModelType() != &dmType) continue;
        if (onCloseFinish) _onClosed.push_back(std::move(onCloseFinish));
        _showNext = nullptr;  // nobody holds that button any more
        // A second close during the animation adds its callback and drops the waiting panel, but
        // does not start the animation again.
        if (!std::exchange(_isBeingClosed, true)) HideContextPanel(panel);
        return true;
    }
    return false;
}

void UIContextPanelGroup::ShowContextPanel(UIContextPanel* panel,
                                           const std::shared_ptr<UIContextPanelDM>& dataModel,
                                           std::function<void()> onOpenFinish) {
    panel->Init(this);
    MoveTo(_activeRoot, panel);
    panel->Prepare(dataModel);
    panel->UpdateView();
    panel->PlayAnimation(panel->ShowAnimation(), false, [panel = Ref(panel), onOpenFinish] {
        panel->OnShowAnimationComplete();
        if (onOpenFinish) onOpenFinish();
    });
    PlaySound(SoundId::menu_popup);
    _current = dataModel;
}

void UIContextPanelGroup::HideContextPanel(UIContextPanel* panel) {
    panel->PlayAnimation(panel->HideAnimation(), true, [self = Ref(this), panel = Ref(panel)] {
        // OnDeInit has then cleared the shared state for this panel, and a newer one may be using
        // it.
        if (!panel->IsInit()) return;  // its group is gone
        panel->OnHideAnimationComplete();
        MoveTo(self->_inactiveRoot, panel);
        panel->DeInit();
        // Cleared before any callback runs, or one that opens a panel would be refused by TryOpen.
        _isBeingClosed = false;
        _current = nullptr;
        // Both are taken out first, since a callback may open or close again and fill them anew.
        auto showNext = std::exchange(_showNext, {});
        for (const auto& tell : std::exchange(_onClosed, {})) tell();
        if (showNext) showNext();
    });
}

void UIContextPanelGroup::OnMenuChanged(UIMenuDM*, int) {
    // Each group listens, but once the first has begun the close, the others do not start the
    // animation again.
    if (_current) UIGroup::Close(*TypeOfObject(*_current));
}

REGISTER(UIContextPanel);
REGISTER(UIContextPanelGroup);
