/*
 * Registers the rankings page and its data model by name.
 */
#include "screens/leaderboards/leaderboards_menu.h"
#include "base/register.h"

REGISTER(UILeaderboardsMenuDM);
REGISTER(UILeaderboardsMenu);
