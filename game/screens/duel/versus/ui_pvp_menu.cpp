/*
 * Sets up the two cards and the pot, and plays the stakes. It listens for a lost opponent or
 * connection only while enabled, and both end in a flag unless a derived menu overrides them.
 * OnInit must have made the cards and found the flights before CoinsAnimation runs.
 */
#include "screens/duel/versus/ui_pvp_menu.h"
#include "base/format.h"
#include "base/register.h"
#include "config/arena_set.h"
#include "engine/ui/text.h"
#include "match/gameplay_controller.h"
#include "pvp/network_game_controller.h"
#include "screens/duel/versus/ui_gameplay_avatar_panel.h"
#include "ui/widgets/currency_animation.h"

namespace {
constexpr float timeBeforeStakes = 1;  // seconds in which the fees are seen on the cards
}

void UIPVPMenu::OnEnable() {
    NetworkGameController::onSecondPlayerQuit.Add(this, [this] { OnSecondPlayerQuit(); });
    NetworkGameController::onConnectionLost.Add(this, [this] { OnConnectionLost(); });
}

void UIPVPMenu::OnDisable() {
    NetworkGameController::onSecondPlayerQuit.RemoveAll(this);
    NetworkGameController::onConnectionLost.RemoveAll(this);
}

void UIPVPMenu::OnInit() {
    if (GameplayController::Tutorial()) {
        // An arena set without a tutorial arena falls back on its first one.
        bool hasOwnArena = _arenaSet->ItemDictionary.contains("arena_tutorial");
        _arenaSet->SelectArena(hasOwnArena ? "arena_tutorial" : _arenaSet->Items.at(0)->Id());
    }
    _localAvatarPanel = CreateAvatar(_localAvatarContainer);
    _remoteAvatarPanel = CreateAvatar(_remoteAvatarContainer);
    // The order on the object decides: the first flight serves the local card, the second the
    // remote one. With fewer than two, at throws.
    std::vector<CurrencyAnimation*> flights = object->GetAll<CurrencyAnimation>();
    _anim1 = flights.at(0);
    _anim2 = flights.at(1);
    HideCoins();
}

UIGameplayAvatarPanel* UIPVPMenu::CreateAvatar(Object* container) {
    Object* card = _avatarTemplate->Copy(container);
    card->name = _avatarTemplate->name;
    return card->Get<UIGameplayAvatarPanel>();
}

void UIPVPMenu::OnSecondPlayerQuit() {
    _secondPlayerQuit = true;
    LogInfo("Second player quit while in m enu");
}

void UIPVPMenu::ShowCoins(int amount) {
    _coinsContainer->SetActive(true);
    _coinsLabel->SetText(Format("<size=60><sprite=0></size> {0:n0}", amount));
}

Routine UIPVPMenu::CoinsAnimation(float initialDelay) {
    // Read before the wait, so an arena chosen meanwhile does not change the stakes.
    int fee = _arenaSet->SelectedArena()->EntryFee();
    co_await Seconds{initialDelay};
    _versus->SetActive(true);
    if (fee <= 0) co_return;
    _localAvatarPanel->ShowCoins(fee);
    _remoteAvatarPanel->ShowCoins(fee);
    ShowCoins(0);
    co_await Seconds{timeBeforeStakes};
    Vector3 pot = _coinsLabel->object->Position();
    // With a fee of 50, each flight is given 50. Only the first gets the pot's label and the sum
    // of 100; the second gets null in the label's place.
    _anim1->Animate(_localAvatarPanel->CoinsPosition(), pot, fee, _localAvatarPanel->CoinsLabel(),
                    _coinsLabel, 2 * fee);
    _anim2->Animate(_remoteAvatarPanel->CoinsPosition(), pot, fee, _remoteAvatarPanel->CoinsLabel(), nullptr);
}

REGISTER(UIPVPMenu);
