/*
 * Registers the data models of the lives bar and popup.
 */
#include "screens/lives/life_data_models.h"
#include "base/register.h"

REGISTER(UILifeBarPanelDM);
REGISTER(ExtraLifeOptionPanelDM);
REGISTER(UIBuyLifePopupDM);
