#include "screens/inventory/inventory_menu.h"
#include "base/register.h"

REGISTER(UIInventoryMenuDM);
REGISTER(UIInventoryMenu);
