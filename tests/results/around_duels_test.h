/*
 * Gives tests the steps from the menu into a duel and back out. StartWith prepares the account,
 * OpenArenas and BeginDuel lead into the match, and EndDuel leads on to the results. They build on
 * each other, so BeginDuel expects the menu and EndDuel a running duel.
 */
#pragma once
#include <gmock/gmock.h>
#include "config/arena_set.h"
#include "engine/scenes/resources.h"
#include "engine/scenes/scene.h"
#include "profile/items/item_kinds.h"
#include "profile/user_profile.h"
#include "profile/user_profile_inventory.h"
#include "pvp/gameplay_controller_pvp.h"
#include "testing/game_test.h"

// The whole game, on the way from the menu into a duel and out of it.
class AroundDuels : public GameTest {
protected:
    static constexpr const char* firstCard = "Arena Panel(Clone) (0)/Body";
    Referable listener;

    static UserProfileInventory& Inventory() { return *UserProfile::Current()->Inventory; }
    static const Arena& FirstArena() { return *Resources::FindAsset<ArenaSet>("ArenaSet")->Items.front(); }
    static GameplayControllerPVP* Duel() { return Scenes::FindFirst<GameplayControllerPVP>(); }

    // The account is known only after a first start, so the change is made then and read by the
    // reload.
    void StartWith(const std::function<void(Account&)>& change) {
        StartInMenu();
        server->WithAccount(UserProfile::Current()->PlayFabId, change);
        Reload();
    }
    static void SetBalance(Account& account, const char* currency, int amount) {
        ASSERT_TRUE(account.Spend(currency, account.Balance(currency)));
        account.AddBalance(currency, amount);
    }

    static void OpenArenas() {
        Tap("Duel!");
        Wait(0.6);
    }
    // Long waits pass in long frames.
    void Skip(double seconds) { Frames(int(seconds * 30), 1.0 / 30); }
    void SkipTo(std::string_view thing) {
        // Gives up after 400 steps of 0.1 seconds, 40 in all; WaitFor then has the last word.
        for (int step = 0; step < 400 && !Sees(thing); ++step) Skip(0.1);
        WaitFor(thing);
    }
    void BeginDuel() {
        OpenArenas();
        Tap(firstCard);
        SkipTo("Match/Player");
        Skip(1.5);
    }
    void EndDuel(MatchResult result) {
        // Set before EndGame, which ends the match with it.
        Duel()->PvpGameInfo()->LocalPlayerMatchResult = result;
        Duel()->EndGame();
        SkipTo("Active/Results");
    }
};
