#include "screens/mission/start_mission_popup.h"
#include "base/register.h"

REGISTER(UIStartMissionPopupDM);
