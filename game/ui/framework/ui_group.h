#pragma once
#include <vector>
#include "ui/framework/ui_view.h"
#include "ui/framework/ui_view_animation.h"

// The popups, menus or context panels of a scene. They wait below the inactive root and are shown below the
// active one. Callers need not know which scene a view is in: all groups are asked.
class UIGroup : public UIController {
public:
    // A simple open or close of a popup leaves the popups' history alone.
    static bool Open(const std::shared_ptr<UIDataModel>& dataModel, bool isSimpleOpen = false,
                     std::function<void()> onOpenFinish = {});
    static void Close(const Type& dmType, bool isSimpleClose = false,
                      std::function<void()> onCloseFinish = {});

    void Init(UISceneController* parent);
    void DeInit();
    bool IsInit() const { return _isInit; }
    UISceneController* Parent() const { return _parent; }

    virtual bool IsDataModelAvailable(const Type& dataModelType) const = 0;  // exactly this one
    virtual bool TryOpen(const std::shared_ptr<UIDataModel>& dataModel, bool isSimpleOpen,
                         std::function<void()> onOpenFinish) = 0;
    virtual bool TryClose(const Type& dmType, bool isSimpleClose, std::function<void()> onCloseFinish) = 0;

    void OnDestroy() override { DeInit(); }

protected:
    // A group adds itself and collects its views in OnInit, and undoes that in OnDeInit.
    virtual void OnInit() = 0;
    virtual void OnDeInit() = 0;

    static void AddToGroups(UIGroup* group);
    static void RemoveFromGroups(UIGroup* group);
    static const std::vector<Ref<UIGroup>>& Groups();  // in the order they came

    template <class View>
    std::vector<Ref<View>> FindViews(std::string_view complaint) const;
    static void MoveTo(Object* root, UIView* view);  // as its last child

    Ref<Object> _inactiveRoot, _activeRoot;

private:
    bool _isInit = false;
    Ref<UISceneController> _parent;

    bool HasRoots() const;
    void LogWrongChild(std::string_view complaint, const Object* child) const;

    BOOST_DESCRIBE_CLASS(UIGroup, (UIController), (), (_inactiveRoot, _activeRoot), ())
};

// A group whose views come and go with an animation: its own, or the game's.
class UIAnimatedGroup : public UIGroup {
public:
    bool useDefaultAnimations = true;
    Ref<UIViewAnimation> customShowAnimation, customHideAnimation;
    UIViewAnimation* ShowAnimation() const;
    UIViewAnimation* HideAnimation() const;

    BOOST_DESCRIBE_CLASS(UIAnimatedGroup, (UIGroup),
                         (useDefaultAnimations, customShowAnimation, customHideAnimation), (), ())
};

// The views below the inactive root, in their order.
template <class View>
std::vector<Ref<View>> UIGroup::FindViews(std::string_view complaint) const {
    std::vector<Ref<View>> views;
    if (!HasRoots()) return views;
    for (Object* child : _inactiveRoot->Children()) {
        if (auto* view = child->Get<View>())
            views.push_back(view);
        else
            LogWrongChild(complaint, child);
    }
    return views;
}
