#pragma once
#include "ui/framework/ui_group.h"
#include "ui/framework/ui_view_animation.h"

class UIContextPanelGroup;

// A small view beside the element that it explains. One is open at a time, in all scenes. It is initialised
// anew at each opening.
class UIContextPanel : public UIView {
public:
    bool useDefaultGroupAnimations = true;

    UIContextPanelGroup* Parent() const;
    UIViewAnimation* ShowAnimation() const;
    UIViewAnimation* HideAnimation() const;

protected:
    // Both leave it at its full size.
    virtual void OnShowAnimationComplete();
    virtual void OnHideAnimationComplete();

    Ref<RectTransform> _toolTipPosition;  // what moves, and what is placed beside the element

private:
    friend class UIContextPanelGroup;
    Ref<UIViewAnimation> _customShowAnimation, _customHideAnimation;

    void PlayAnimation(UIViewAnimation* animation, bool hides, std::function<void()> onComplete);

    BOOST_DESCRIBE_CLASS(UIContextPanel, (UIView), (useDefaultGroupAnimations), (_toolTipPosition),
                         (_customShowAnimation, _customHideAnimation))
};

// The context panels of a scene:
//
//     UIContextPanelGroup::Open(std::make_shared<UISkillPanelDM>(skill, button)); // the hold begins
//     UIContextPanelGroup::CloseAny();                                            // and ends
//
// While one closes, no other opens. Every panel needs a data model class of its own: one that was opened with
// a derived model stays open.
class UIContextPanelGroup : public UIAnimatedGroup {
public:
    static bool Open(const std::shared_ptr<UIContextPanelDM>& dataModel,
                     std::function<void()> onOpenFinish = {});
    static void CloseAny(std::function<void()> onCloseFinish = {});
    static const std::shared_ptr<UIContextPanelDM>& CurrentContextPanel() { return _current; }

    bool IsDataModelAvailable(const Type& dataModelType) const override;
    bool TryOpen(const std::shared_ptr<UIDataModel>& dataModel, bool isSimpleOpen,
                 std::function<void()> onOpenFinish) override;
    bool TryClose(const Type& dmType, bool isSimpleClose, std::function<void()> onCloseFinish) override;
    // Spare from here on: no caller in the game yet.
    static void SetCurrentContextPanel(std::shared_ptr<UIContextPanelDM> current);

protected:
    void OnInit() override;
    void OnDeInit() override;

private:
    static std::shared_ptr<UIContextPanelDM> _current;
    std::vector<Ref<UIContextPanel>> _contextPanels;
    static bool _isBeingClosed;
    static std::vector<std::function<void()>> _onClosed;  // told when it has closed
    static std::function<void()> _showNext;               // the panel that waits for it

    void ShowContextPanel(UIContextPanel* panel, const std::shared_ptr<UIContextPanelDM>& dataModel,
                          std::function<void()> onOpenFinish);
    void HideContextPanel(UIContextPanel* panel);
    void OnMenuChanged(UIMenuDM* dataModel, int historyIx);

    BOOST_DESCRIBE_CLASS(UIContextPanelGroup, (UIAnimatedGroup), (), (), ())
};
