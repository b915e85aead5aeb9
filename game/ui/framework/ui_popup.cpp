#include "ui/framework/ui_popup.h"
#include <algorithm>
#include "core/sound_manager.h"
#include "base/log.h"
#include "base/register.h"
#include "engine/app/time.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/rect_transform.h"

struct UIPopup::Entry {
    std::shared_ptr<UIPopupDM> dataModel;
    Ref<UIPopupGroup> group;
    Ref<UIPopup> popup;
    std::function<void()> onOpenFinish;  // until it was first shown
};

std::vector<UIPopupGroup::Entry> UIPopupGroup::_popupsHistory;
bool UIPopupGroup::_isShowDue = false;
Event<const Type&> UIPopupGroup::onPopupOpened, UIPopupGroup::onPopupClosed;

namespace {
constexpr float dimTime = 0.2f;  // seconds

bool IsA(const UIDataModel& dataModel, const Type& type) {
    const Type* own = TypeOfObject(dataModel);
    return own && DerivesFrom(*own, type);
}
}  // namespace

UIPopupGroup* UIPopup::Parent() const { return dynamic_cast<UIPopupGroup*>(UIView::Parent()); }

UIViewAnimation* UIPopup::ShowAnimation() const {
    return !useDefaultGroupAnimations && customShowAnimation ? customShowAnimation.Get()
                                                             : Parent()->ShowAnimation();
}
UIViewAnimation* UIPopup::HideAnimation() const {
    return !useDefaultGroupAnimations && customHideAnimation ? customHideAnimation.Get()
                                                             : Parent()->HideAnimation();
}

void UIPopup::Close() { UIPopupGroup::Close(DataModelType()); }

bool UIPopup::IsCovered() const {
    const auto& history = UIPopupGroup::_popupsHistory;
    return _state != State::Shown && std::find(history.begin(), history.end(), _entry) != history.end();
}

RectTransform* UIPopup::AnimationRoot() {
    if (!_animationRoot) {
        Object* window = object->FindChild("Window");
        _animationRoot = window ? window->Rect() : RTransform();
    }
    return _animationRoot;
}

void UIPopup::PlayAnimation(UIViewAnimation* animation, bool hides, std::function<void()> onComplete) {
    if (auto* group = Get<CanvasGroup>()) group->blocksPointers = !hides;  // no second tap while it leaves
    if (!animation) animation = UIViewAnimation::None();
    animation->PlayAnimation(AnimationRoot(), RTransform(), GetCanvasController(), std::move(onComplete),
                             hides);
}

// ---- The group

bool UIPopupGroup::Open(const std::shared_ptr<UIPopupDM>& dataModel, std::function<void()> onOpenFinish) {
    return UIGroup::Open(dataModel, false, std::move(onOpenFinish));
}

void UIPopupGroup::Close(const Type& popupDMType, std::function<void()> onCloseFinish) {
    auto current = CurrentPopupDM();
    if (current && IsA(*current, popupDMType))
        return UIGroup::Close(popupDMType, false, std::move(onCloseFinish));
    LogError("The popup to close [", NameOf(popupDMType),
             "] have to be the Current popup - the last popup in _popupsHistory. Current popup: [",
             current ? NameOf(*TypeOfObject(*current)) : "", "]");
}

// All of them leave at the same time, those below the top one, too.
void UIPopupGroup::CloseAll() {
    std::vector<Entry> closed = std::exchange(_popupsHistory, {});
    for (size_t i = closed.size(); i-- > 0;) {
        UIPopup* popup = closed[i]->popup;
        if (!popup) continue;
        bool isItsLast = popup->_entry == closed[i];
        if (!isItsLast)  // it was never shown, or the popup shows another one that has covered it
            onPopupClosed(popup->DataModelType());
        else if (popup->_state == UIPopup::State::Shown || popup->_state == UIPopup::State::Hidden)
            HidePopup(popup, UIPopup::State::Hiding, {});
    }
}

std::shared_ptr<UIPopupDM> UIPopupGroup::CurrentPopupDM() {
    return _popupsHistory.empty() ? nullptr : _popupsHistory.back()->dataModel;
}

bool UIPopupGroup::IsPopupOpen(const Type& dataModelType) {
    auto current = CurrentPopupDM();
    return current && TypeOfObject(*current) == &dataModelType;
}

bool UIPopupGroup::IsPopupAvailable(const Type& dataModelType) {
    for (const Ref<UIGroup>& group : Groups())
        if (auto* popups = dynamic_cast<UIPopupGroup*>(group.Get());
            popups && popups->IsDataModelAvailable(dataModelType))
            return true;
    return false;
}

void UIPopupGroup::OnInit() {
    AddToGroups(this);
    _popups = FindViews<UIPopup>("Game object supposed to be popup, but is not: ");
}

void UIPopupGroup::OnDeInit() {
    RemoveFromGroups(this);
    std::erase_if(_popupsHistory, [this](const Entry& entry) { return entry->group == this; });
    _isShowDue = true;  // a frame later, for other scenes may be leaving, too
    for (const Ref<UIPopup>& popup : std::exchange(_popups, {}))
        if (popup) popup->DeInit();
}

void UIPopupGroup::Update() {
    if (_isShowDue) ShowCurrent();
    if (_dim) FadeDim();
}

// It stays while one popup gives way to the next.
void UIPopupGroup::FadeDim() {
    bool isNeeded = std::any_of(_popups.begin(), _popups.end(), [](const Ref<UIPopup>& popup) {
        return popup && (popup->_state == UIPopup::State::Shown ||
                         (popup->_state == UIPopup::State::HidingForNext && IsPopupOpen()));
    });
    float change = Time::UnscaledDelta() / dimTime;
    _dim->SetAlpha(std::clamp(_dim->Alpha() + (isNeeded ? change : -change), 0.f, 1.f));
    _dim->blocksPointers = isNeeded;
}

bool UIPopupGroup::IsDataModelAvailable(const Type& dataModelType) const {
    return std::any_of(_popups.begin(), _popups.end(), [&](const Ref<UIPopup>& popup) {
        return popup && &popup->DataModelType() == &dataModelType;
    });
}

bool UIPopupGroup::TryOpen(const std::shared_ptr<UIDataModel>& dataModel, bool isSimpleOpen,
                           std::function<void()> onOpenFinish) {
    auto popupDM = std::dynamic_pointer_cast<UIPopupDM>(dataModel);
    const Type* type = TypeOfObject(*dataModel);
    UIPopup* popup = popupDM && type ? FindPopup(*type) : nullptr;
    if (!popup) return false;

    Entry entry(new UIPopup::Entry{popupDM, this, popup, std::move(onOpenFinish)});
    if (isSimpleOpen) {
        ShowPopup(entry);
        return true;
    }
    Entry covered = _popupsHistory.empty() ? nullptr : _popupsHistory.back();
    _popupsHistory.push_back(entry);  // first, since a popup may close itself as soon as it is shown
    if (covered && IsOnScreen(covered))
        HidePopup(covered->popup, UIPopup::State::HidingForNext, {});
    else if (!covered || !IsAnyHiding())
        ShowPopup(entry);
    return true;
}

bool UIPopupGroup::TryClose(const Type& dmType, bool isSimpleClose, std::function<void()> onCloseFinish) {
    if (!DerivesFrom(dmType, TypeOf<UIPopupDM>())) return false;
    UIPopup* popup = FindPopup(dmType);
    if (!popup) return false;
    bool isOnScreen = popup->_state == UIPopup::State::Shown;
    if (!isSimpleClose) {
        if (_popupsHistory.empty()) {
            LogError(
                "Provided data model is a Popup Data Model, but Current Popup doesn't exist! You can't close "
                "a popup [",
                NameOf(dmType), "], when nothing is opened.");
            return false;
        }
        Entry current = _popupsHistory.back();
        if (!IsA(*current->dataModel, dmType)) {
            LogError("You want to close a Popup [", NameOf(dmType),
                     "] which is not the Current Popup! That's not allowed!");
            return false;
        }
        if (current->group != this) return false;
        _popupsHistory.pop_back();
        popup = current->popup;
        isOnScreen = IsOnScreen(current);
    }
    if (isOnScreen) {
        HidePopup(popup, isSimpleClose ? UIPopup::State::Hiding : UIPopup::State::HidingForNext,
                  std::move(onCloseFinish));
        return true;
    }
    if (onCloseFinish) onCloseFinish();
    if (!isSimpleClose) ShowCurrent();
    onPopupClosed(popup->DataModelType());
    return true;
}

UIPopup* UIPopupGroup::FindPopup(const Type& dmType) const {
    for (const Ref<UIPopup>& popup : _popups)
        if (popup && &popup->DataModelType() == &dmType) return popup;
    for (const Ref<UIPopup>& popup : _popups)
        if (popup && DerivesFrom(dmType, popup->DataModelType())) return popup;
    return nullptr;
}

bool UIPopupGroup::IsOnScreen(const Entry& entry) {
    return entry->popup && entry->popup->_entry == entry && entry->popup->_state == UIPopup::State::Shown;
}

// Whether a popup is leaving whose end will show the current one.
bool UIPopupGroup::IsAnyHiding() {
    for (const Ref<UIGroup>& group : Groups())
        if (auto* popups = dynamic_cast<UIPopupGroup*>(group.Get()))
            for (const Ref<UIPopup>& popup : popups->_popups)
                if (popup && popup->_state == UIPopup::State::HidingForNext) return true;
    return false;
}

void UIPopupGroup::ShowCurrent() {
    _isShowDue = false;
    if (!_popupsHistory.empty() && !IsOnScreen(_popupsHistory.back()) && !IsAnyHiding())
        ShowPopup(_popupsHistory.back());
}

void UIPopupGroup::ShowPopup(Entry entry) {
    UIPopup* popup = entry->popup;
    if (popup->_state == UIPopup::State::Hiding || popup->_state == UIPopup::State::HidingForNext) {
        // It was still leaving. The end of that may show this entry already.
        UIViewAnimation::StopAnimation(popup->AnimationRoot());
        if (IsOnScreen(entry)) return;
    }
    popup->_entry = entry;
    popup->_state = UIPopup::State::Shown;
    popup->Init(entry->group);
    MoveTo(entry->group->_activeRoot, popup);
    popup->PlayAnimation(popup->ShowAnimation(), false,
                         [popup = Ref(popup), then = std::exchange(entry->onOpenFinish, {})] {
                             popup->OnShowAnimationComplete();
                             if (then) then();
                         });
    if (auto* sounds = SoundManager::Instance()) sounds->PlaySound(SoundId::menu_popup);
    popup->Prepare(entry->dataModel);
    popup->UpdateView();
    onPopupOpened(popup->DataModelType());
}

void UIPopupGroup::HidePopup(UIPopup* popup, UIPopup::State how, std::function<void()> onCloseFinish) {
    popup->_state = how;
    popup->PlayAnimation(popup->HideAnimation(), true, [popup = Ref(popup), how, onCloseFinish] {
        popup->_state = UIPopup::State::Hidden;
        if (!popup->IsInit()) return;                                 // its group is gone
        if (how == UIPopup::State::HidingForNext) _isShowDue = true;  // should one of these fail
        popup->OnHideAnimationComplete();
        if (popup->_state == UIPopup::State::Hidden) MoveTo(popup->Parent()->_inactiveRoot, popup);
        popup->OnCloseEnd();
        if (onCloseFinish) onCloseFinish();
        if (how == UIPopup::State::HidingForNext) ShowCurrent();
        onPopupClosed(popup->DataModelType());
    });
}

REGISTER(UIPopup);
REGISTER(UIPopupGroup);
