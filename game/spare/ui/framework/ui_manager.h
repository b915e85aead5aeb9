/*
 * One place to ask for the canvas, floating text and loading throbber controllers; the getters
 * hand out what Start has found.
 */
#pragma once
#include "core/singleton.h"
#include "ui/framework/floating_text.h"
#include "ui/framework/loading_throbber.h"
#include "ui/framework/ui_scene_controller.h"

// Knows the parts of the interface that exist once.
class UIManager : public Singleton<UIManager> {
public:
    ::UICanvasController* UICanvasController() const { return _canvasController; }
    ::FloatingTextController* FloatingTextController() const { return _floatingTextController; }
    ::LoadingThrobberController* LoadingThrobberController() const { return _loadingThrobberController; }

    void Start() override;

private:
    // The leading :: is needed: inside this class the plain name means the getter, not the type.
    Ref<::UICanvasController> _canvasController;
    Ref<::FloatingTextController> _floatingTextController;
    Ref<::LoadingThrobberController> _loadingThrobberController;

    BOOST_DESCRIBE_CLASS(UIManager, (Behaviour), (), (), ())
};
