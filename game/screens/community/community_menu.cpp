#include "screens/community/community_menu.h"
#include "base/register.h"

REGISTER(UICommunityMenuDM);
REGISTER(UICommunityMenu);
