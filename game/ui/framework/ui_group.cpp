/*
 * Keeps one list of the groups that have added themselves, and passes each request to open or
 * close a view to them in that order. Init and DeInit wrap the hooks of the derived groups, and
 * _isInit keeps a hook from running twice in a row. The remaining methods serve derived groups,
 * which move views between two roots and pick an animation.
 */
#include "ui/framework/ui_group.h"
#include <algorithm>
#include "base/log.h"
#include "base/register.h"
#include "ui/framework/ui_scene_controller.h"
#include "ui/framework/vidaz_settings.h"

namespace {
std::vector<Ref<UIGroup>> groups;
}

const std::vector<Ref<UIGroup>>& UIGroup::Groups() { return groups; }

bool UIGroup::Open(const std::shared_ptr<UIDataModel>& dataModel, bool isSimpleOpen,
                   std::function<void()> onOpenFinish) {
    if (!dataModel) {
        LogError("Could not open a View without a dataModel");
        return false;
    }
    bool isOpened = false;
    // The loop goes on after a success, so two groups with a view for this class would both open
    // it, each with its own copy of onOpenFinish.
    for (const Ref<UIGroup>& group : std::vector(groups))  // a view may load or unload scenes
        if (group && group->TryOpen(dataModel, isSimpleOpen, onOpenFinish)) isOpened = true;
    if (!isOpened) {
        const Type* type = TypeOfObject(*dataModel);
        LogError("Could not open the View with provided dataModel: ",
                 type ? NameOf(*type) : "its class has no REGISTER line");
    }
    return isOpened;
}

void UIGroup::Close(const Type& dmType, bool isSimpleClose, std::function<void()> onCloseFinish) {
    // Stops at the first group that returns true; false passes the request on to the next.
    for (const Ref<UIGroup>& group : std::vector(groups))
        if (group && group->TryClose(dmType, isSimpleClose, onCloseFinish)) return;
    LogError("Could not close the View with provided dataModel: ", NameOf(dmType));
}

void UIGroup::Init(UISceneController* parent) {
    if (_isInit) return;
    _parent = parent;
    OnInit();
    _isInit = true;
}

void UIGroup::DeInit() {
    // OnDestroy calls this too, so a group taken down earlier comes here twice and must not be
    // removed again.
    if (!_isInit) return;
    OnDeInit();
    _isInit = false;
}

void UIGroup::AddToGroups(UIGroup* group) {
    if (std::find(groups.begin(), groups.end(), group) != groups.end())
        return LogError("Can't add group to list, because it's already there. Group: ",
                        group->object->Path());
    groups.push_back(group);
    LogInfo("Adding popup group: ", group->object->name);
}

void UIGroup::RemoveFromGroups(UIGroup* group) {
    if (std::erase(groups, group) == 0)
        LogError("Can't remove group from list, because it's not there. Group: ", group->object->Path());
}

void UIGroup::MoveTo(Object* root, UIView* view) {
    view->object->SetParent(root, false);
    // The view is among the children by now: of three, the last index is 2.
    view->object->SetSiblingIndex(int(root->Children().size()) - 1);
}

bool UIGroup::HasRoots() const {
    if (_inactiveRoot && _activeRoot) return true;
    LogError("A group needs its _inactiveRoot and _activeRoot. Group: ", object->Path());
    return false;
}

void UIGroup::LogWrongChild(std::string_view complaint, const Object* child) const {
    LogError(complaint, child->name, " (", child->Path(), ")");
}

UIViewAnimation* UIAnimatedGroup::ShowAnimation() const {
    return !useDefaultAnimations && customShowAnimation
               ? customShowAnimation
               : VIDazSettings::AnimationSettings().DefaultShowAnimation;
}
UIViewAnimation* UIAnimatedGroup::HideAnimation() const {
    return !useDefaultAnimations && customHideAnimation
               ? customHideAnimation
               : VIDazSettings::AnimationSettings().DefaultHideAnimation;
}

REGISTER(UIGroup);
REGISTER(UIAnimatedGroup);
