/*
 * Keeps the balances and the two quit buttons in step with the duel. It asks for nothing by
 * itself: events of the game, the inventory and the menu group switch the panel, the amounts and
 * the buttons, and OnUpdateView fills in the balances to start with. The quit buttons only pass
 * the click on to the search or the results menu, which do the leaving.
 */
#include "screens/duel/ui_pvp_hud.h"
#include "base/register.h"
#include "core/game_state.h"
#include "engine/ui/event_system.h"
#include "profile/user_profile.h"
#include "profile/user_profile_inventory.h"
#include "pvp/gameplay_controller_pvp.h"
#include "pvp/network_game_controller.h"
#include "screens/duel/results/ui_game_results_menu.h"
#include "screens/duel/search/ui_searching_for_opponent_menu.h"
#include "screens/duel/ui_pvp_menu_group.h"
#include "ui/kit/goods.h"

void UIPVPHUD::OnInit() {
    // The panel is away while the duel is played and comes back with the results.
    GameplayController::onGameStarted.Add(this, [this](GameplayController*) { _topPanel->SetActive(false); });
    UIPVPMenuGroup::OnOpenResultMenu.Add(this, [this] { _topPanel->SetActive(true); });
    // Of the two numbers only the second is used, as the balance to show.
    UserProfileInventory::onSoftCurrencyChanged.Add(
        this, [this](int, int coins) { _scValueTMP->SetAmount(coins); });
    UserProfileInventory::onHardCurrencyChanged.Add(
        this, [this](int, int bucks) { _hcValueTMP->SetAmount(bucks); });
    NetworkGameController::onSearchForGameCompleted.Add(
        this, [this](std::shared_ptr<PVPGameInfo>) { _quitSearchingForOpponentButton->SetActive(false); });
    // Once a rematch is agreed, the button for leaving the results goes.
    GameplayControllerPVP::onRematch.Add(this, [this] { _quitGameResultButton->SetActive(false); });
    UIMenuGroup::onMenuChanged.Add(this, &UIPVPHUD::OnMenuChanged);
    // The back key goes through the button instead of calling the results menu directly.
    GameState::OnBackButtonPressed.Add(this, [this] { EventSystem::ClickByKey(_quitGameResultButton); });
    _topPanel->SetActive(true);
}

// Mirrors OnInit event by event; a subscription added there needs its counterpart here.
void UIPVPHUD::OnDeInit() {
    GameplayController::onGameStarted.RemoveAll(this);
    UIPVPMenuGroup::OnOpenResultMenu.RemoveAll(this);
    UserProfileInventory::onSoftCurrencyChanged.RemoveAll(this);
    UserProfileInventory::onHardCurrencyChanged.RemoveAll(this);
    NetworkGameController::onSearchForGameCompleted.RemoveAll(this);
    GameplayControllerPVP::onRematch.RemoveAll(this);
    UIMenuGroup::onMenuChanged.RemoveAll(this);
    GameState::OnBackButtonPressed.RemoveAll(this);
}

void UIPVPHUD::OnUpdateView() {
    const UserProfile* profile = UserProfile::Current();
    // Without a profile both amounts are hidden, and the inventory below must not be touched.
    _scValueTMP->object->SetActive(profile);
    _hcValueTMP->object->SetActive(profile);
    if (!profile) return;
    _scValueTMP->SetAmount(profile->Inventory->SoftCurrency());
    _hcValueTMP->SetAmount(profile->Inventory->HardCurrency());
}

void UIPVPHUD::OnMenuChanged(UIMenuDM* menu, int) {
    // The kind of menu is told by its data model. A null menu fails both casts and is passed over
    // below.
    bool isSearch = dynamic_cast<UISearchingForOpponentMenuDM*>(menu);
    bool isResults = dynamic_cast<UIGameResultsMenuDM*>(menu);
    // Any other menu, such as the one of the duel itself, leaves both buttons as they were.
    if (!isSearch && !isResults) return;
    _quitSearchingForOpponentButton->SetActive(isSearch);
    _quitGameResultButton->SetActive(isResults);
}

// Once: a second change of state would run beside the first.
void UIPVPHUD::QuitSearch() {
    _quitSearchingForOpponentButton->SetActive(false);
    _searchMenu->OnQuitButtonClick();
}

// Needs no guard of its own: the results menu ignores a second call once its step is Left.
void UIPVPHUD::QuitResults() { _resultsMenu->OnQuitButtonClick(); }

REGISTER(UIPVPSceneController);
REGISTER(UIPVPHUD);
