#pragma once
#include <vector>
#include "ui/framework/ui_view.h"

class Camera;
class Canvas;
class UIGroup;

// Stands at the root of an interface scene. Its direct children are the scene's head-up display, if there is
// one, and its groups; all of them start here, in this order.
class UISceneController : public UIController {
public:
    UICanvasController* CanvasController() const;
    UIHUD* Hud() const { return _hud; }

    void InitScene();    // once
    void DeinitScene();  // for good

    void Start() override;
    void OnDestroy() override;

protected:
    virtual bool InitSceneOnStart() const { return true; }
    virtual bool DeinitSceneDuringOnDestroy() const { return true; }

private:
    Ref<UIHUD> _hud;
    std::vector<Ref<UIGroup>> _groups;
    mutable Ref<UICanvasController> _canvasController;
    bool _isInit = false;

    BOOST_DESCRIBE_CLASS(UISceneController, (UIController), (), (), ())
};

// Stands on the canvas of an interface scene, at the scene controller or above it.
class UICanvasController : public UIController {
public:
    ::Canvas* Canvas() const;
    Camera* CanvasCamera() const;
    RectTransform* CanvasRT() const { return RTransform(); }

    void Start() override;

    BOOST_DESCRIBE_CLASS(UICanvasController, (UIController), (), (), ())
};
