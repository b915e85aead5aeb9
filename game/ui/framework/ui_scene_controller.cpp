/*
 * Sorts the direct children of a scene's root into one head-up display and a list of groups, and
 * carries their setup and teardown. Start collects them and then runs InitScene, unless a subclass
 * holds that back; OnDestroy runs DeinitScene on the same terms. The display is prepared and
 * filled before the groups are set up. The canvas controller at the root or above it is looked up
 * on demand.
 */
#include "ui/framework/ui_scene_controller.h"
#include "base/log.h"
#include "base/register.h"
#include "engine/ui/canvas.h"
#include "engine/ui/rect_transform.h"
#include "ui/framework/ui_group.h"

void UISceneController::Start() {
    for (Object* child : object->Children()) {
        auto* hud = child->Get<UIHUD>();
        auto* group = child->Get<UIGroup>();
        if (hud && _hud)
            LogError("There is more than one UIHUD object! Excess: ", child->name);
        else if (hud)
            _hud = hud;
        else if (group)
            _groups.push_back(group);
        else
            LogError("A child of ", object->Path(),
                     " supposed to be HUD or Group, but is not: ", child->name);
    }
    if (InitSceneOnStart()) InitScene();
}

void UISceneController::OnDestroy() {
    if (DeinitSceneDuringOnDestroy()) DeinitScene();
}

void UISceneController::InitScene() {
    // The flag stays set after DeinitScene, so a later call does nothing.
    if (std::exchange(_isInit, true)) return;
    if (_hud) {
        _hud->Init(this);
        _hud->Prepare(nullptr);
        _hud->UpdateView();
    }
    // The loop runs over a copy, so a change to _groups during a group's Init can't upset it.
    for (const Ref<UIGroup>& group : std::vector(_groups))
        if (group) group->Init(this);
}

void UISceneController::DeinitScene() {
    if (_hud) _hud->DeInit();
    _hud = nullptr;
    for (const Ref<UIGroup>& group : std::exchange(_groups, {}))
        if (group) group->DeInit();
}

UICanvasController* UISceneController::CanvasController() const {
    // A hit is kept; after a miss the next call searches again.
    if (!_canvasController) _canvasController = FindInParents<UICanvasController>();
    return _canvasController;
}

Canvas* UICanvasController::Canvas() const { return object->Get<::Canvas>(); }
Camera* UICanvasController::CanvasCamera() const { return Canvas() ? Canvas()->GetCamera() : nullptr; }

void UICanvasController::Start() {
    if (!Canvas()) return LogError("A UICanvasController stands on no canvas: ", object->Path());
    // Screens wider than the reference match its height, slimmer ones its width, also when a window changes.
    Canvas()->match = -1;
    Vector2 size = CanvasRT()->Size();
    LogInfo("Size Delta: ", size.x, " x ", size.y);
}

REGISTER(UISceneController);
REGISTER(UICanvasController);
