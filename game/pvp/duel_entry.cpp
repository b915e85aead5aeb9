/*
 * Checks whether a player may enter a duel in an arena. The first condition that fails supplies
 * the message, in the order of outdated program, missing ball and missing coins, and an empty
 * string means he can play.
 */
#include "pvp/duel_entry.h"
#include "backend/backend_client.h"
#include "config/arena.h"
#include "profile/items/item_kinds.h"
#include "profile/user_profile.h"
#include "profile/user_profile_inventory.h"
#include "ui/framework/floating_text.h"
#include "ui/localization/gui_text.h"

std::string WhatDuelLacks(const UserProfile& profile, const Arena& arena) {
    if (BackendClient::IsOutdated()) return NoticeText("FT_REFRESH_FIRST");
    UserProfileInventory& inventory = *profile.Inventory;
    std::shared_ptr<BallItem> ball = inventory.GetBallFor(arena.Tier());
    // A default ball passes even at a count of zero; another needs one left.
    if (ball->Count() == 0 && !ball->IsDefault()) return NoticeText("FT_PLAY_WITHOUT_BALL");
    if (!inventory.HasEnoughCurrency(CurrencyCode::Coins, arena.EntryFee()))
        return GuiText("NOT_ENOUGH_CURRENCY");
    return {};
}

bool CheckDuelEntry(const UserProfile& profile, const Arena& arena) {
    const std::string lack = WhatDuelLacks(profile, arena);
    if (!lack.empty()) FloatingTextController::Show(lack);
    return lack.empty();
}
