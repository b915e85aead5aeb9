#pragma once
#include "ui/framework/ui_tivane_menu.h"

struct UICommunityMenuDM : UITivanMenuDM {
    int MenuIndex() const override { return 1; }

    BOOST_DESCRIBE_CLASS(UICommunityMenuDM, (UITivanMenuDM), (), (), ())
};

// The page of the player's friends.
class UICommunityMenu : public ViewOf<UICommunityMenuDM, UITivanMenu> {
public:
    int MenuIndex() const override { return 1; }

    BOOST_DESCRIBE_CLASS(UICommunityMenu, (UITivanMenu), (), (), ())
};
