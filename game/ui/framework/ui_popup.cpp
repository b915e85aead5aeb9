/*
 * Separates what should be seen from what is seen. Open and close calls only change
 * _popupsHistory, _closed and _simpleOpening; FollowHistory then compares each popup with the
 * result of WantedOf and hides or shows one at a time until they agree. Each accepted request to
 * open makes one Opening, shared by the history, the popup and the animation callbacks. A popup
 * goes from Shown through Hiding and Left to Hidden, and FinishHide runs the closing hooks at the
 * last step. The lists serve all groups, so a popup of one scene can cover that of another.
 */
#include "ui/framework/ui_popup.h"
#include <algorithm>
#include <deque>
#include "base/log.h"
#include "base/register.h"
#include "core/sound/play_sound.h"
#include "engine/app/time.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/event_system.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/tap_guard.h"
#include "ui/framework/floating_text.h"
#include "ui/framework/loading_throbber.h"

namespace {
constexpr float dimTime = 0.2f;  // seconds

std::vector<Ref<UIPopup>> allPopups;  // of all groups
std::deque<const Type*> closedTypes;  // for onPopupClosed, which comes after the next popup's show
bool isFollowing = false;

bool IsA(const UIDataModel& dataModel, const Type& type) {
    // A class without a registered type matches nothing, not even its own base.
    const Type* own = TypeOfObject(dataModel);
    return own && DerivesFrom(*own, type);
}

// By a tap or key, or by one whose answer he has waited for behind the throbber.
bool IsPlayersDoing() { return EventSystem::IsByHand() || GlobalLoadingThrobber::IsShown(); }
}  // namespace

// One request to open a popup. Openings are compared by pointer, so the same data model opened
// twice counts as two.
struct UIPopup::Opening {
    std::shared_ptr<UIPopupDM> dataModel;
    Ref<UIPopupGroup> group;
    Ref<UIPopup> popup;
    std::function<void()> onOpenFinish, onCloseFinish{};  // each until it has been called
    bool waitsForOthers = false;       // it covers or was covered: it comes only when the screen is clear
    bool isPutAside = false;           // by a simple close: it keeps its place in the history, unseen
    bool isAnswer = IsPlayersDoing();  // the player has opened it, or knows it and closed what covered it
    bool isSeen = false;
    int64_t shownIn = 0;  // the frame
};

// The first list holds the open popups, the current one last. The second holds those whose close
// has still to be reported; FinishHide and TellClosed take them out.
std::vector<UIPopupGroup::Entry> UIPopupGroup::_popupsHistory, UIPopupGroup::_closed;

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
    // The opening is still in the history, but its popup is not shown. A popup that was never
    // opened has a null _opening, which the history does not contain.
    return _state != State::Shown && std::find(history.begin(), history.end(), _opening) != history.end();
}

bool UIPopup::WasSeen() const { return _opening && _opening->isSeen; }

RectTransform* UIPopup::AnimationRoot() {
    // Kept after the first search, since IsAnimating and StopAnimation must be given the same
    // rectangle that the animation was started on.
    if (!_animationRoot) {
        Object* window = object->FindChild("Window");
        _animationRoot = window ? window->Rect() : RTransform();
    }
    return _animationRoot;
}

void UIPopup::PlayAnimation(UIViewAnimation* animation, bool hides, std::function<void()> onComplete) {
    if (auto* group = Get<CanvasGroup>()) group->blocksPointers = !hides;  // no second tap while it leaves
    // A missing animation is replaced rather than skipped, because onComplete is what takes a
    // hiding popup on to Left.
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

void UIPopupGroup::CloseAll() {
    // Top first: with A, B and C open, _closed receives C, B, A, and TakeOneAway looks at them in
    // that order.
    _closed.insert(_closed.end(), _popupsHistory.rbegin(), _popupsHistory.rend());
    _popupsHistory.clear();
    FollowHistory();
}

std::shared_ptr<UIPopupDM> UIPopupGroup::CurrentPopupDM() {
    return _popupsHistory.empty() ? nullptr : _popupsHistory.back()->dataModel;
}

bool UIPopupGroup::IsPopupOpen(const Type& dataModelType) {
    auto current = CurrentPopupDM();
    return current && TypeOfObject(*current) == &dataModelType;
}

bool UIPopupGroup::IsInHistory(const UIPopupDM& dataModel) {
    // Goes by the data model object itself, whereas IsPopupOpen goes by its class.
    return std::ranges::any_of(_popupsHistory,
                               [&](const Entry& entry) { return entry->dataModel.get() == &dataModel; });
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
    allPopups.insert(allPopups.end(), _popups.begin(), _popups.end());
}

// The screen follows in the next frame, for other scenes may be leaving, too.
void UIPopupGroup::OnDeInit() {
    RemoveFromGroups(this);
    auto isOwn = [this](const Entry& entry) { return entry->group == this; };
    // Entries of a group that leaves are dropped from both lists, without a call to onCloseFinish.
    std::erase_if(_popupsHistory, isOwn);
    std::erase_if(_closed, isOwn);
    for (const Ref<UIPopup>& popup : _popups) std::erase(allPopups, popup.Get());
    for (const Ref<UIPopup>& popup : std::exchange(_popups, {}))
        if (popup) popup->DeInit();
}

void UIPopupGroup::Update() {
    // The call in each frame picks up what nobody followed at once, such as entries dropped by
    // OnDeInit or steps left over when a hook threw.
    FollowHistory();
    if (_dim) FadeDim();
}

// It lies behind a popup that is seen, and stays while one gives way to the next.
void UIPopupGroup::FadeDim() {
    bool isNeeded = std::any_of(_popups.begin(), _popups.end(), [](const Ref<UIPopup>& popup) {
        if (!popup) return false;
        if (popup->_state == State::Shown) return popup->object->IsActive();
        // While the last popup hides, the history is empty and the dim fades along with it. If
        // another popup is still open, the leaving one keeps the dim up.
        return popup->_state == State::Hiding && IsPopupOpen();
    });
    // With dimTime at 0.2, a frame of 0.05 seconds changes the alpha by 0.25, so a full fade takes
    // four such frames.
    float change = Time::UnscaledDelta() / dimTime;
    _dim->SetAlpha(std::clamp(_dim->Alpha() + (isNeeded ? change : -change), 0.f, 1.f));
    // Switches at once and does not wait for the fade, so a dim that is fading out no longer
    // blocks presses.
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

    // isAnswer gets its value here, during the call that opens the popup. The popup may come up
    // only frames later, when the tap that asked for it is over.
    Entry entry(new UIPopup::Opening{popupDM, this, popup, std::move(onOpenFinish)});
    // A simple opening is kept here alone and takes precedence in WantedOf. A normal one clears
    // it, or the popup would go on showing the simple one.
    popup->_simpleOpening = isSimpleOpen ? entry : nullptr;
    if (!isSimpleOpen) {
        if (IsPopupOpen()) {
            // Both are marked: the new popup waits until the old one has left, and the old one,
            // when uncovered, waits until the new one has left. Clearing isPutAside lets a popup
            // that was put aside return then.
            entry->waitsForOthers = _popupsHistory.back()->waitsForOthers = true;
            _popupsHistory.back()->isPutAside = false;
        }
        _popupsHistory.push_back(entry);
    }
    FollowHistory();
    return true;
}

bool UIPopupGroup::TryClose(const Type& dmType, bool isSimpleClose, std::function<void()> onCloseFinish) {
    if (!DerivesFrom(dmType, TypeOf<UIPopupDM>())) return false;
    UIPopup* popup = FindPopup(dmType);
    if (!popup) return false;
    if (isSimpleClose) {
        CloseSimply(popup, std::move(onCloseFinish));
        return true;
    }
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
    // Several groups may have a popup for this class. Only the one that opened the current entry
    // may close it, so the others pass the request on.
    if (current->group != this) return false;
    _popupsHistory.pop_back();
    // The uncovered popup counts as the player's own doing only if he closed the one above it and
    // had seen this one before.
    if (IsPopupOpen()) _popupsHistory.back()->isAnswer = IsPlayersDoing() && _popupsHistory.back()->isSeen;
    // Kept in the entry until the popup has left the screen, and called from FinishHide or
    // TellClosed.
    current->onCloseFinish = std::move(onCloseFinish);
    _closed.push_back(current);
    if (current->popup) current->popup->_simpleOpening = nullptr;
    FollowHistory();
    return true;
}

void UIPopupGroup::CloseSimply(UIPopup* popup, std::function<void()> onCloseFinish) {
    Entry entry = WantedOf(popup);
    // Nothing of this popup is wanted on screen, so there is no hiding to wait for and the caller
    // is told at once.
    if (!entry) {
        if (onCloseFinish) onCloseFinish();
        return;
    }
    popup->_simpleOpening = nullptr;
    // Makes WantedOf return null for an entry that stays in the history, so the popup hides but
    // keeps its place.
    entry->isPutAside = true;
    entry->onCloseFinish = std::move(onCloseFinish);
    _closed.push_back(entry);
    FollowHistory();
}

UIPopup* UIPopupGroup::FindPopup(const Type& dmType) const {
    // The exact class is tried on all popups before any base class, so a popup made for a derived
    // data model wins over one for its base, whatever their order.
    for (const Ref<UIPopup>& popup : _popups)
        if (popup && &popup->DataModelType() == &dmType) return popup;
    for (const Ref<UIPopup>& popup : _popups)
        if (popup && DerivesFrom(dmType, popup->DataModelType())) return popup;
    return nullptr;
}

// ---- The screen follows the history

// Takes one step at a time and then looks again, because each step runs code of the game, which may open and
// close popups in turn. Such calls only change the history, and leave the rest to this loop.
void UIPopupGroup::FollowHistory() {
    // A call from a hook, or from an animation that completes inside the loop, ends here; the
    // running loop sees its changes in the next round.
    if (std::exchange(isFollowing, true)) return;
    struct Done {
        ~Done() { isFollowing = false; }  // also when a hook fails: the next frame goes on
    } done;
    for (;;) {
        // Repeated in each round, because a step may unload a scene. The steps below use the
        // popups of all three lists without testing them.
        std::erase(allPopups, nullptr);
        std::erase_if(_popupsHistory, [](const Entry& entry) { return !entry->popup; });
        std::erase_if(_closed, [](const Entry& entry) { return !entry->popup; });
        // onPopupClosed has to wait until nothing is left to hide or show. It then goes out for
        // one class per round, since a listener may open or close popups.
        if (TakeOneAway() || BringOneUp()) continue;
        if (closedTypes.empty()) return;
        const Type* closed = closedTypes.front();
        closedTypes.pop_front();
        onPopupClosed(*closed);
    }
}

// What a popup should show now; none when it should be out of sight.
UIPopupGroup::Entry UIPopupGroup::WantedOf(const UIPopup* popup) {
    if (popup->_simpleOpening || _popupsHistory.empty()) return popup->_simpleOpening;
    const Entry& current = _popupsHistory.back();
    return current->popup == popup && !current->isPutAside ? current : nullptr;
}

bool UIPopupGroup::TakeOneAway() {
    // Makes at most one change and returns true, so that FollowHistory looks again. Openings are
    // compared, not popups: one that is shown and then opened with another data model hides first
    // and comes up anew.
    for (UIPopup* popup : allPopups) {
        if (popup->_state == State::Left)
            FinishHide(popup);
        else if (popup->_state != State::Shown || popup->_opening == WantedOf(popup))
            continue;
        else if (UIViewAnimation::IsAnimating(popup->AnimationRoot()))
            UIViewAnimation::StopAnimation(popup->AnimationRoot());  // its show completes first
        else if (!popup->object->IsActiveSelf())
            popup->_state = State::Left;  // somebody has switched it off
        else
            HidePopup(popup);
        return true;
    }
    // Entries whose popup is still shown or hiding are left alone, since FinishHide will take them
    // out. Only those that no running animation will bring there are handled here.
    for (const Entry& entry : _closed) {
        if (entry->popup->_opening != entry)
            TellClosed(entry);  // it never came, or its popup has shown another one since
        else if (entry->popup->_state == State::Hidden)
            HidePopup(entry->popup);  // it was covered, and now learns that it won't come back
        else
            continue;
        return true;
    }
    return false;
}

bool UIPopupGroup::BringOneUp() {
    bool isAnyHiding = std::any_of(allPopups.begin(), allPopups.end(),
                                   [](const Ref<UIPopup>& popup) { return popup->_state == State::Hiding; });
    for (UIPopup* popup : allPopups) {
        Entry wanted = WantedOf(popup);
        // An opening that covers another, or was covered, is held back while a popup of any group
        // hides. The end of that animation calls FollowHistory again.
        if (!wanted || popup->_state == State::Shown || (wanted->waitsForOthers && isAnyHiding)) continue;
        if (popup->_state == State::Hiding) {
            // The popup is wanted again while it still leaves. Its old showing is cut short and
            // finished by FinishHide in the next round, and only then does ShowPopup run.
            UIViewAnimation::StopAnimation(popup->AnimationRoot());
            popup->_state = State::Left;
        } else {
            ShowPopup(popup, wanted);
        }
        return true;
    }
    return false;
}

void UIPopupGroup::ShowPopup(UIPopup* popup, const Entry& entry) {
    // Written before any hook runs: if one throws, the next frame finds the popup Shown and does
    // not show it a second time.
    popup->_opening = entry;
    popup->_state = State::Shown;
    entry->shownIn = Time::Frame();
    popup->Init(entry->group);
    MoveTo(entry->group->_activeRoot, popup);
    popup->PlayAnimation(popup->ShowAnimation(), false,
                         [popup = Ref(popup), entry, then = std::exchange(entry->onOpenFinish, {})] {
                             // If B is opened while A is still coming up, A's animation is stopped
                             // and completes here with B as the current popup. A then doesn't
                             // count as seen, and OnSeen waits for its return.
                             const bool isCovered =
                                 IsInHistory(*entry->dataModel) && CurrentPopupDM() != entry->dataModel;
                             if (!isCovered && !std::exchange(entry->isSeen, true)) popup->OnSeen();
                             popup->OnShowAnimationComplete();
                             if (then) then();
                         });
    PlaySound(SoundId::menu_popup);
    const bool isAwaited = std::exchange(entry->dataModel->isAwaited, false);
    // Used up by one showing; TryClose sets it again for a popup that returns. When it is false,
    // the popup came without the player's doing.
    if (!std::exchange(entry->isAnswer, false)) {
        TapGuard::OverlookTaps(isAwaited);
        FloatingTextController::GiveWay();
    }
    entry->popup->Prepare(entry->dataModel);  // by its Ref, since a hook may unload the scene
    entry->popup->UpdateView();
    onPopupOpened(entry->popup->DataModelType());
}

void UIPopupGroup::HidePopup(UIPopup* popup) {
    // Set before the animation starts, or a completion that comes at once would have its Left
    // overwritten.
    popup->_state = State::Hiding;
    popup->PlayAnimation(popup->HideAnimation(), true, [popup = Ref(popup)] {
        if (popup) popup->_state = State::Left;
        FollowHistory();
    });
    // One that another covers in its first frame would flash up, only to leave.
    if (popup->IsCovered() && popup->_opening->shownIn == Time::Frame())
        UIViewAnimation::StopAnimation(popup->AnimationRoot());
}

void UIPopupGroup::FinishHide(UIPopup* popup) {
    Entry entry = popup->_opening;
    popup->_state = State::Hidden;
    // A popup that is merely covered passes through here as well. It is not in _closed and nothing
    // is erased, yet its hooks run and its class is queued for onPopupClosed.
    std::erase(_closed, entry);
    closedTypes.push_back(&popup->DataModelType());
    auto onCloseFinish = std::exchange(entry->onCloseFinish, {});
    popup->OnHideAnimationComplete();
    // Reached through the entry from here on, because the hook before may have destroyed the
    // popup.
    MoveTo(entry->group->_inactiveRoot, &*entry->popup);
    entry->popup->OnCloseEnd();
    if (onCloseFinish) onCloseFinish();
}

// Takes the entry by value: the caller passes an element of _closed, and a reference to it would
// not survive the erase.
void UIPopupGroup::TellClosed(Entry entry) {
    std::erase(_closed, entry);
    closedTypes.push_back(&entry->popup->DataModelType());
    if (entry->onCloseFinish) std::exchange(entry->onCloseFinish, {})();
}

REGISTER(UIPopup);
REGISTER(UIPopupGroup);
