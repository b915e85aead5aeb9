/*
 * Starts the three chest systems with the same configuration, inventory and profile data, and
 * clears them again on the way out.
 */
#include "profile/chests/game_systems_manager.h"
#include "base/register.h"
#include "config/init_data.h"
#include "profile/chests/brick_chest_system.h"
#include "profile/chests/chest_slots_system.h"
#include "profile/chests/free_chest_system.h"
#include "profile/user_profile.h"

void GameSystemsManager::Init() {
    _freeChestSystem->Initialize(*_initData, _userProfile->Inventory, _userProfile->Data);
    _brickChestSystem->Initialize(*_initData, _userProfile->Inventory, _userProfile->Data);
    _chestSlotsSystem->Initialize(this, *_initData, _userProfile->Inventory, _userProfile->Data);
    _isInit = true;
}

void GameSystemsManager::DeInit() {
    // Lets DeInit be called repeatedly, or before Init: OnDestroy calls it too, and only the first
    // call after an Init clears the systems.
    if (!std::exchange(_isInit, false)) return;
    _freeChestSystem->Clear();
    _brickChestSystem->Clear();
    _chestSlotsSystem->Clear();
}

REGISTER(GameSystemsManager);
