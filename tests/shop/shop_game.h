/*
 * Puts a menu test into a known state: StartWith enters the menu, rewrites the account on the
 * server and reloads, so that the client reads the new belongings. Afterwards Balances reads the
 * client's wallet and checks it against the server's books on the way.
 */
#pragma once
#include "engine/scenes/resources.h"
#include "engine/scenes/scene.h"
#include "engine/ui/rect_transform.h"
#include "profile/items/base_item_set.h"
#include "profile/user_profile.h"
#include "profile/user_profile_inventory.h"
#include "server/backend/account.h"
#include "testing/game_test.h"
#include "ui/framework/loading_throbber.h"
#include "ui/framework/ui_popup.h"

// The menu of a player with certain belongings.
class ShopGame : public GameTest {
protected:
    void StartWith(int coins, int bucks, const std::function<void(Account&)>& give = {}) {
        StartInMenu();
        server->WithAccount(UserProfile::Current()->PlayFabId, [&](Account& account) {
            for (auto [currency, amount] : {std::pair{"SC", coins}, std::pair{"HC", bucks}}) {
                // Spends all that is there before adding, so the balance is exactly the amount
                // given, whatever the account began with.
                ASSERT_TRUE(account.Spend(currency, account.Balance(currency)));
                account.AddBalance(currency, amount);
            }
            // Runs after the balances are set and before the reload, so its own additions come on
            // top.
            if (give) give(account);
        });
        Reload();
    }

    // Coins and bucks, which must be the same in the server's books.
    std::pair<int, int> Balances() {
        const UserProfileInventory& wallet = *UserProfile::Current()->Inventory;
        std::pair balances{wallet.SoftCurrency(), wallet.HardCurrency()};
        server->WithAccount(UserProfile::Current()->PlayFabId, [&](Account& account) {
            EXPECT_EQ(std::pair(account.Balance("SC"), account.Balance("HC")), balances);
        });
        return balances;
    }

    static BaseItemSet& Catalogue() { return *Resources::FindAsset<BaseItemSet>("BaseItemSet"); }

    static void WaitForAnswer() {
        WaitUntil([] { return !GlobalLoadingThrobber::IsShown(); }, "the throbber to go", 60);
    }
};
