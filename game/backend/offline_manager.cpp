/*
 * Logs a request for the offline window as an error and looks for the stored data sets.
 */
#include "backend/offline_manager.h"
#include "base/log.h"
#include "engine/app/prefs.h"

void OfflineManager::ShowOfflineWindow(bool) { LogError("show info with playing offline"); }

bool OfflineManager::OfflineSupported() {
    for (const char* key : {"InitData", "ShopCatalog", "UserCombinedInfo", "BasicStore"})
        if (!Prefs::Has(key)) return false;
    return true;
}
