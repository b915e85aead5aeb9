#pragma once
#include "ui/framework/ui_tivane_menu.h"

struct UIInventoryMenuDM : UITivanMenuDM {
    int MenuIndex() const override { return 4; }

    BOOST_DESCRIBE_CLASS(UIInventoryMenuDM, (UITivanMenuDM), (), (), ())
};

// The page of the player's avatars and balls.
class UIInventoryMenu : public ViewOf<UIInventoryMenuDM, UITivanMenu> {
public:
    int MenuIndex() const override { return 4; }

    BOOST_DESCRIBE_CLASS(UIInventoryMenu, (UITivanMenu), (), (), ())
};
