#pragma once
#include "base/event.h"
#include "ui/framework/ui_group.h"
#include "ui/framework/ui_view_animation.h"

class CanvasGroup;
class UIPopupGroup;

// A dialog. One is seen at a time: a popup that opens covers the one before, which comes back when it closes.
// Unless the player's own tap or key has brought it up, at once or after a throbber, it takes neither for
// half a second.
class UIPopup : public VIDaz::UIWindow {
public:
    bool useDefaultGroupAnimations = true;
    Ref<UIViewAnimation> customShowAnimation, customHideAnimation;

    UIPopupGroup* Parent() const;
    UIViewAnimation* ShowAnimation() const;
    UIViewAnimation* HideAnimation() const;
    void Close();            // only the current popup can be closed
    bool IsCovered() const;  // it leaves the screen, but comes back when those above it have closed

protected:
    // Once for each opening, when its show has ended. One that another covers before that is not seen yet.
    virtual void OnSeen() {}
    bool WasSeen() const;
    // When it has left the screen. Also when it was only covered: then it will be prepared again.
    virtual void OnCloseEnd() {}
    virtual void OnShowAnimationComplete() {}
    virtual void OnHideAnimationComplete() {}

private:
    friend class UIPopupGroup;
    struct Opening;                                    // one data model's time in the history
    enum class State { Hidden, Shown, Hiding, Left };  // Left: it is off, and nobody has been told yet
    State _state = State::Hidden;
    std::shared_ptr<Opening> _opening;        // what it shows, or showed last
    std::shared_ptr<Opening> _simpleOpening;  // what it shall show without a place in the history
    Ref<RectTransform> _animationRoot;        // what moves; by itself the child "Window", or the whole popup

    RectTransform* AnimationRoot();
    void PlayAnimation(UIViewAnimation* animation, bool hides, std::function<void()> onComplete);

    BOOST_DESCRIBE_CLASS(UIPopup, (VIDaz::UIWindow),
                         (useDefaultGroupAnimations, customShowAnimation, customHideAnimation, Close), (),
                         (_animationRoot))
};

// The popups of a scene. Their history is one for all scenes; its last entry is the current popup.
//
// Opening and closing change the history at once, and the screen follows. When a popup's hook or callback
// makes the call, the screen follows after that has returned.
class UIPopupGroup : public UIAnimatedGroup {
public:
    static bool Open(const std::shared_ptr<UIPopupDM>& dataModel, std::function<void()> onOpenFinish = {});
    static void Close(const Type& popupDMType, std::function<void()> onCloseFinish = {});
    static void CloseAll();

    static std::shared_ptr<UIPopupDM> CurrentPopupDM();
    static bool IsPopupOpen() { return !_popupsHistory.empty(); }
    static bool IsPopupOpen(const Type& dataModelType);       // the current one, of exactly this class
    static bool IsInHistory(const UIPopupDM& dataModel);      // current, or covered
    static bool IsPopupAvailable(const Type& dataModelType);  // its scene is there

    // With the data model's class that the popup declares. Covering a popup closes it, too.
    static inline Event<const Type&> onPopupOpened, onPopupClosed;

    bool IsDataModelAvailable(const Type& dataModelType) const override;
    bool TryOpen(const std::shared_ptr<UIDataModel>& dataModel, bool isSimpleOpen,
                 std::function<void()> onOpenFinish) override;
    bool TryClose(const Type& dmType, bool isSimpleClose, std::function<void()> onCloseFinish) override;
    void Update() override;

protected:
    void OnInit() override;
    void OnDeInit() override;

private:
    friend class UIPopup;
    using Entry = std::shared_ptr<UIPopup::Opening>;
    using State = UIPopup::State;
    static std::vector<Entry> _popupsHistory;
    static std::vector<Entry> _closed;  // out of the history, and their end is still to be told
    std::vector<Ref<UIPopup>> _popups;
    Ref<CanvasGroup> _dim;  // darkens what lies behind the popups, if there is one

    UIPopup* FindPopup(const Type& dmType) const;
    void FadeDim();
    static void CloseSimply(UIPopup* popup, std::function<void()> onCloseFinish);

    static void FollowHistory();
    static bool TakeOneAway();
    static bool BringOneUp();
    static Entry WantedOf(const UIPopup* popup);
    static void ShowPopup(UIPopup* popup, const Entry& entry);
    static void HidePopup(UIPopup* popup);
    static void FinishHide(UIPopup* popup);
    static void TellClosed(Entry entry);

    BOOST_DESCRIBE_CLASS(UIPopupGroup, (UIAnimatedGroup), (), (), (_dim))
};
