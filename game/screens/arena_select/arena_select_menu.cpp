#include "screens/arena_select/arena_select_menu.h"
#include "base/register.h"

REGISTER(UIArenaSelectMenuDM);
