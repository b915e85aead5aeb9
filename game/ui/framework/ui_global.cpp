/*
 * Looks for the first canvas in the scenes, keeps it in a static Ref, and derives its rectangle
 * and camera from it; while the Ref is empty, each call searches again and may warn again.
 */
#include "ui/framework/ui_global.h"
#include "base/log.h"
#include "engine/scenes/scene.h"
#include "engine/ui/canvas.h"

Canvas* UIGlobal::DefaultCanvas() {
    static Ref<Canvas> canvas;
    if (!canvas) canvas = Scenes::FindFirst<Canvas>();
    if (!canvas) LogWarning("Default canvas components not found!");
    return canvas;
}

RectTransform* UIGlobal::DefaultCanvasRT() {
    Canvas* canvas = DefaultCanvas();
    return canvas ? canvas->object->Rect() : nullptr;
}

Camera* UIGlobal::DefaultCanvasCamera() {
    Canvas* canvas = DefaultCanvas();
    Camera* camera = canvas ? canvas->GetCamera() : nullptr;
    if (canvas && !camera) LogWarning("Default canvas components not found!");
    return camera;
}
