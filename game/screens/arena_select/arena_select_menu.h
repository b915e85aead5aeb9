#pragma once
#include "ui/framework/ui_data_model.h"

// Opens the choice of an arena for a duel.
struct UIArenaSelectMenuDM : UIMenuDM {
    BOOST_DESCRIBE_CLASS(UIArenaSelectMenuDM, (UIMenuDM), (), (), ())
};
