/*
 * Runs the life of a view: Init, then Prepare with a data model, UpdateView to fill it in,
 * FlushView, and DeInit. Each step checks _isInit and hands over to its own virtual hook. Init
 * must come first: without it the middle three only log an error and skip their hook. The rest
 * finds a view's canvas through its parents, and the text keys of disabled buttons.
 */
#include "ui/framework/ui_view.h"
#include "base/log.h"
#include "base/register.h"
#include "ui/framework/ui_group.h"
#include "ui/framework/ui_scene_controller.h"
#include "ui/framework/view_context.h"

void UIView::Init(UIBase* parent) {
    if (_isInit) return;
    SetupInactiveButtonClickKeyGenerators();
    _parent = parent;
    _isInit = true;  // so that OnInit may already prepare it
    OnInit();
}

void UIView::Prepare(std::shared_ptr<UIDataModel> dataModel) {
    if (!_isInit) return LogError("To Prepare the object, FIRST init it! Object path: ", object->Path());
    _dataModel = std::move(dataModel);
    OnPrepare();
}

void UIView::UpdateView() {
    if (!_isInit)
        return LogError("To Update View of the object, FIRST init it! Object path: ", object->Path());
    Ref<ViewContext> context = Get<ViewContext>();
    OnUpdateView();
    if (context) context->Refresh();
}

void UIView::FlushView() {
    if (!_isInit)
        return LogError("To Flush View of the object, FIRST init it! Object path: ", object->Path());
    OnFlushView();
}

void UIView::DeInit() {
    if (!_isInit) return;
    // The hook runs while the data model and the key generators are still there. OnDestroy calls
    // DeInit too, so for a view that was already taken down the check above makes that second call
    // do nothing.
    OnDeInit();
    _isInit = false;
    _keyGenerators.clear();
    _dataModel = nullptr;
}

bool UIView::Shows(const UIDataModel& dataModel) const {
    const Type* type = TypeOfObject(dataModel);
    return type && DerivesFrom(*type, DataModelType());
}

UICanvasController* UIView::GetCanvasController() const {
    if (!_parent) {
        LogError("This UIView has no Parent! It's not allowed!\n", object->Path());
        return nullptr;
    }
    UIBase* top = _parent;
    // Climbs out of nested views: a panel in a popup leads to the popup, then to its group, whose
    // scene controller knows the canvas. A view that is its own parent must leave the loop here,
    // which would never end otherwise.
    while (auto* view = dynamic_cast<UIView*>(top)) {
        if (view->Parent() == view)
            return view->FindInParents<UICanvasController>();  // it belongs to no group
        top = view->Parent();
    }
    auto* group = dynamic_cast<UIGroup*>(top);
    if (group && group->Parent()) return group->Parent()->CanvasController();
    LogError(
        "The topParent is neither an UIView or UIGroup, or UIGroup parent don't have attached "
        "UISceneController! This is not supported! ",
        object->Path());
    return nullptr;
}

const UIView::KeyGenerators* UIView::InactiveButtonClickKeyGenerators() const {
    return _isInit ? &_keyGenerators : nullptr;
}

std::string UIView::GetInactiveButtonClickKey(const std::string& buttonKey,
                                              const KeyGenerators* generators) const {
    if (!generators) return buttonKey;
    auto generator = generators->find(buttonKey);
    // The generator runs at each call, so the key can follow the view's present state. An empty
    // function counts as no entry.
    return generator != generators->end() && generator->second ? generator->second() : buttonKey;
}

void UIView::SetupInactiveButtonClickKeyGenerators() { _keyGenerators.clear(); }

UIGroup* VIDaz::UIWindow::Parent() const { return dynamic_cast<UIGroup*>(UIView::Parent()); }
UISceneController* UIHUD::Parent() const { return dynamic_cast<UISceneController*>(UIView::Parent()); }

REGISTER(UIBase);
REGISTER(UIController);
REGISTER(UIView);
REGISTER(VIDaz::UIWindow);
REGISTER(UIPanel);
REGISTER(UIHUD);
