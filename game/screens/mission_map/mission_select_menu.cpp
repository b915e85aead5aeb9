#include "screens/mission_map/mission_select_menu.h"
#include "base/register.h"

REGISTER(UIMissionSelectMenuDM);
