/*
 * Tells the kind of a data model by casting it to the base of that kind, so derived models count
 * too.
 */
#include "ui/framework/ui_data_model.h"
#include "base/register.h"

bool UIDataModel::IsMenuDM() const { return dynamic_cast<const UIMenuDM*>(this); }
bool UIDataModel::IsPopupDM() const { return dynamic_cast<const UIPopupDM*>(this); }
bool UIDataModel::IsContextPanelDM() const { return dynamic_cast<const UIContextPanelDM*>(this); }

REGISTER(UIDataModel);
REGISTER(UIWindowDM);
REGISTER(UIMenuDM);
REGISTER(UIPopupDM);
REGISTER(UIPanelDM);
REGISTER(UIHUDDM);
REGISTER(UIContextPanelDM);
