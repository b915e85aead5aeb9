/*
 * Passes start, stop and frames on to the ad system it refers to, and holds frames back until that
 * is initialized.
 */
#include "services/ads/ad_manager.h"
#include "base/register.h"
#include "services/ads/ad_system.h"

bool AdManager::IsInit() const { return _adSystem && _adSystem->IsInit; }
void AdManager::Init() { _adSystem->Init(); }
void AdManager::DeInit() { _adSystem->DeInit(); }

void AdManager::Awake() { _adSystem->IsInit = false; }  // the asset has outlived a reload

void AdManager::Update() {
    if (IsInit()) _adSystem->OnUpdate();
}

REGISTER(AdManager);
