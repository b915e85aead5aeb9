#include "screens/duel/search/ui_searching_for_opponent_menu.h"
#include "base/register.h"

REGISTER(UISearchingForOpponentMenuDM);
REGISTER(UISearchingForOpponentMenu);
