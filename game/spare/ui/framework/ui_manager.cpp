/*
 * Looks up the three interface controllers once, at Start, so that later callers need no search.
 */
#include "spare/ui/framework/ui_manager.h"
#include "base/register.h"
#include "engine/scenes/scene.h"

void UIManager::Start() {
    _canvasController = Scenes::FindFirst<::UICanvasController>();
    _floatingTextController = Scenes::FindFirst<::FloatingTextController>();
    _loadingThrobberController = Scenes::FindFirst<::LoadingThrobberController>();
}

REGISTER(UIManager);
