#pragma once
#include "ui/framework/ui_data_model.h"

// Opens the map of the missions.
struct UIMissionSelectMenuDM : UIMenuDM {
    BOOST_DESCRIBE_CLASS(UIMissionSelectMenuDM, (UIMenuDM), (), (), ())
};
