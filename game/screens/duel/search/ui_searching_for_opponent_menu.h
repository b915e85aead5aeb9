#pragma once
#include "ui/framework/ui_menu.h"

struct UISearchingForOpponentMenuDM : UIMenuDM {
    BOOST_DESCRIBE_CLASS(UISearchingForOpponentMenuDM, (UIMenuDM), (), (), ())
};

// Covers the empty board until an opponent is there.
class UISearchingForOpponentMenu : public ViewOf<UISearchingForOpponentMenuDM, UIMenu> {
    BOOST_DESCRIBE_CLASS(UISearchingForOpponentMenu, (UIMenu), (), (), ())
};
