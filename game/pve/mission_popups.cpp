/*
 * Registers a mission's three popup models, which have no further code.
 */
#include "pve/mission_popups.h"
#include "base/register.h"

REGISTER(UIBoosterSelectionPopupDM);
REGISTER(UIMissionFailPopupDM);
REGISTER(UIMissionCompletePopupDM);
