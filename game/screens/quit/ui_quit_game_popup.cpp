/*
 * Ends the game once the player has chosen to leave.
 */
#include "screens/quit/ui_quit_game_popup.h"
#include "base/register.h"
#include "engine/app/app.h"

void UIQuitGamePopup::OnLeaveButtonClick() { App::Quit(); }

REGISTER(UIQuitGamePopupDM);
REGISTER(UIQuitGamePopup);
