#include "services/init_data/init_data_manager.h"
#include "base/register.h"
#include "config/arena_set.h"
#include "config/init_data.h"

void InitDataVersionCheckerManager::Init() { _isInit = true; }

void InitDataManager::Init() {
    _arenaSet->Fill(_initData->ArenaConfig);
    _isInit = true;
}

REGISTER(InitDataVersionCheckerManager);
REGISTER(InitDataManager);
