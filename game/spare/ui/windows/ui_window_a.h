/*
 * Declares a menu that follows the pointer, with a data model that adds nothing of its own; each
 * drag event passes its step through OnDragMove to UpdatePosition.
 */
#pragma once
#include "core/pointer_controller.h"
#include "ui/framework/ui_menu.h"

struct UIWindowADM : UIMenuDM {
    BOOST_DESCRIBE_CLASS(UIWindowADM, (UIMenuDM), (), (), ())
};

// A menu that the finger drags around.
class UIWindowA : public ViewOf<UIWindowADM, UIMenu> {
public:
    void UpdatePosition(Vector2 moveDelta);

    void OnEnable() override;
    void OnDisable() override;

private:
    void OnDragMove(PointerController::Pointer* pointer) { UpdatePosition(pointer->MoveDelta()); }

    BOOST_DESCRIBE_CLASS(UIWindowA, (UIMenu), (), (), ())
};
