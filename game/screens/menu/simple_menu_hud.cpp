/*
 * Turns the button's click into a change to GamePVP.
 */
#include "screens/menu/simple_menu_hud.h"
#include "base/register.h"
#include "core/game_state_manager.h"

void SimpleMenuHUD::OnPlayClick() { GameStateManager::GoToState(GameStateType::GamePVP); }

REGISTER(SimpleMenuHUD);
