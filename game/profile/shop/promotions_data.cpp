/*
 * Builds the promotions from the configuration, ties each to its log in the player's profile and
 * checks them against the clock. SpecialOfferManager drives this: it listens for starts and
 * purchases, loads the promotions, then updates them every frame once loaded. Each start or
 * purchase sends the whole set of logs.
 */
#include "profile/shop/promotions_data.h"
#include "backend/requests/shop_requests.h"
#include "base/register.h"
#include "config/init_data.h"
#include "profile/user_profile.h"
#include "profile/user_profile_data.h"

void PromotionsData::InitializePromotions() {
    if (_userProfile->Data->PromotionLogs.empty()) LogInfo("Current PromotionLogs is null or empty.");
    _promotions.clear();
    for (const auto& record : _initData->Promotions) {
        auto promotion = PromotionFactory::GetSpecificPromotionFromJson(record);
        if (!promotion) continue;
        _promotions.push_back(promotion);
        // The log goes in before the checks, which read the start and purchase times from it.
        promotion->SetLog(LogOf(promotion->Id));
        promotion->CheckIfAvailable();
        promotion->CheckIfRunning();
        if (promotion->IsAvailable())
            LogInfo("[SpecialOfferManager] Promo '", promotion->Id, "' is ", true, ".");
    }
    _isInit = true;
    // Sends the logs once after loading, with those that LogOf has just added. The argument isn't
    // used, so null will do.
    if (!_promotions.empty()) OnPromotionLogChanged(nullptr);
}

std::shared_ptr<PromotionLog> PromotionsData::LogOf(const std::string& id) {
    auto& logs = _userProfile->Data->PromotionLogs;
    auto known = std::ranges::find(logs, id, &PromotionLog::Id);
    // Hands out the profile's own pointer and not a copy, so that what a promotion writes reaches
    // the next request.
    if (known != logs.end()) return *known;
    return logs.emplace_back(std::make_shared<PromotionLog>(PromotionLog{id, {}, {}}));
}

void PromotionsData::UpdatePromotions() {
    for (const auto& promotion : _promotions) {
        // The base CheckIfRunning doesn't look at availability, so both are called for each
        // promotion.
        promotion->CheckIfAvailable();
        promotion->CheckIfRunning();
    }
}

std::shared_ptr<StarterPackPromotion> PromotionsData::GetAvailableStarterPackPromotion() {
    UpdatePromotions();
    for (const auto& promotion : _promotions) {
        auto pack = std::dynamic_pointer_cast<StarterPackPromotion>(promotion);
        // Available but not running means not begun: a pack already started is passed over, and so
        // is one bought or over.
        if (pack && pack->IsAvailable() && !pack->IsRunning()) return pack;
    }
    return nullptr;
}

void PromotionsData::OnPromotionLogChanged(BasePromotion*) {
    auto request = std::make_shared<PlayFabUpdatePromotionLogRequest>();
    // The request takes copies, so later changes to the logs don't alter what is being sent.
    for (const auto& log : _userProfile->Data->PromotionLogs) request->PromotionLogs.push_back(*log);
    request->Call();
}

void SpecialOfferManager::Init() {
    // Both events are static, so the handlers are added under this object as their key, and DeInit
    // removes them by it.
    auto send = [this](BasePromotion* promotion) { _promotionsData->OnPromotionLogChanged(promotion); };
    BasePromotion::OnPromotionStarted.Add(this, send);
    BasePromotion::OnPromotionBought.Add(this, send);
    _promotionsData->InitializePromotions();
}

void SpecialOfferManager::DeInit() {
    BasePromotion::OnPromotionStarted.RemoveAll(this);
    BasePromotion::OnPromotionBought.RemoveAll(this);
    // OnDestroy comes here too, when the asset may already be gone.
    if (_promotionsData) _promotionsData->DeInitialize();
}

void SpecialOfferManager::Update() {
    if (IsInit()) _promotionsData->UpdatePromotions();
}

REGISTER(PromotionsData);
REGISTER(SpecialOfferManager);
REGISTER(SpecialOfferListener);
