#pragma once
#include "base/log.h"
#include "core/sound/play_sound.h"
#include "profile/shop/shop_data.h"
#include "ui/framework/loading_throbber.h"

inline void PlayBoughtSound() { PlaySound(SoundId::menu_item_bought); }

// Buys an item, a chest or a promotion, and shows the throbber until the outcome. The PurchaseListener tells
// the player of that, and the log under `name`. `onBought` may outlive its screen.
template <class Goods>
void BuyBehindThrobber(ShopData* shop, Goods&& goods, const std::string& name,
                       ShopData::Callback onBought = {}) {
    auto hasEnded = std::make_shared<bool>(false);
    GlobalLoadingThrobber::Show([hasEnded] { return *hasEnded; });
    auto onSuccess = [=](Transaction* transaction) {
        *hasEnded = true;
        LogInfo("Success buy ", name);
        PlayBoughtSound();
        if (onBought) onBought(transaction);
    };
    auto onFail = [=](Transaction* transaction) {
        *hasEnded = true;
        if (transaction) LogInfo("Failed to buy ", name);
    };
    shop->Buy(goods, onSuccess, onFail);
}
