#include "pvp/duel_entry.h"
#include "config/arena.h"
#include "profile/items/item_kinds.h"
#include "profile/user_profile.h"
#include "profile/user_profile_inventory.h"
#include "ui/framework/floating_text.h"
#include "ui/localization/localization_service.h"

namespace {
bool Refuse(std::string_view file, std::string_view key) {
    FloatingTextController::Show(LocalizationService::Instance()->GetFromFile(file, key));
    return false;
}
}  // namespace

bool CheckDuelEntry(const UserProfile& profile, const Arena& arena) {
    UserProfileInventory& inventory = *profile.Inventory;
    std::shared_ptr<BallItem> ball = inventory.GetCurrentlySelectedBall();
    if (ball->Count() == 0 && !ball->IsDefault()) return Refuse("Texts", "FT_PLAY_WITHOUT_BALL");
    if (!inventory.HasEnoughCurrency("SC", arena.EntryFee())) return Refuse("GUI", "NOT_ENOUGH_CURRENCY");
    return true;
}
