/*
 * Pairs the rankings page with its data model. Both give the same menu index, 0, and neither adds
 * any further behaviour.
 */
#pragma once
#include "ui/framework/ui_tivane_menu.h"

struct UILeaderboardsMenuDM : UITivanMenuDM {
    int MenuIndex() const override { return 0; }

    BOOST_DESCRIBE_CLASS(UILeaderboardsMenuDM, (UITivanMenuDM), (), (), ())
};

// The page of the rankings.
class UILeaderboardsMenu : public ViewOf<UILeaderboardsMenuDM, UITivanMenu> {
public:
    int MenuIndex() const override { return 0; }

    BOOST_DESCRIBE_CLASS(UILeaderboardsMenu, (UITivanMenu), (), (), ())
};
