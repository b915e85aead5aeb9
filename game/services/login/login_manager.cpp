#include "services/login/login_manager.h"
#include "base/register.h"
#include "core/game_state_manager.h"

void LoginManager::Init() { _isInit = true; }
void LoginManager::DeInit() { _isInit = false; }
void LoginManager::ReloadGame() { GameStateManager::ReloadGame(); }

REGISTER(LoginManager);
