/*
 * Leads the duel's scene from search to board to results. The search opens at once; the start and
 * the end of the game each ask ChangeTo for the next menu, which ChangeWhenFree opens behind the
 * moving walls as soon as nothing stands in the way. Between the duel's closing request and its
 * end, _isBooking is set and a throbber may cover a slow answer.
 */
#include "screens/duel/ui_pvp_menu_group.h"
#include "base/register.h"
#include "engine/ui/image.h"
#include "pvp/gameplay_controller_pvp.h"
#include "screens/duel/players/ui_speech_bubble_panel.h"
#include "screens/duel/results/ui_game_results_menu.h"
#include "screens/duel/search/ui_searching_for_opponent_menu.h"
#include "screens/duel/ui_gameplay_pvp_menu.h"
#include "ui/framework/loading_throbber.h"
#include "ui/widgets/clash_of_trans.h"

namespace {
constexpr float delayBeforeThrobber = 0.5f;  // seconds; a good line is faster
}

void UIPVPMenuGroup::OnInit() {
    UIMenuGroup::OnInit();
    TryOpen(std::make_shared<UISearchingForOpponentMenuDM>(), false, {});
    GameplayController::onGameStarted.Add(this, &UIPVPMenuGroup::OnGameStarted);
    GameplayControllerPVP::OnEndGameRequestCall.Add(this, [this](GameplayController*) {
        _isBooking = true;
        StartRoutine(CoverWhileBooking());
    });
    GameplayController::onGameEnded.Add(this, &UIPVPMenuGroup::OnGameEnded);
    if (_fade) _fade->object->SetActive(false);
}

void UIPVPMenuGroup::OnDeInit() {
    GameplayController::onGameStarted.RemoveAll(this);
    GameplayControllerPVP::OnEndGameRequestCall.RemoveAll(this);
    GameplayController::onGameEnded.RemoveAll(this);
    // A change still waiting for its turn must not open a menu in a group that is being taken
    // down.
    _nextChange.Stop();
    UIMenuGroup::OnDeInit();
}

void UIPVPMenuGroup::OnGameStarted(GameplayController*) {
    ChangeTo(std::make_shared<UIGameplayPVPMenuDM>(), OnUIPlayerPVPPanelOpen, false);
}

// On a bad line it takes longer than the show of who has won.
Routine UIPVPMenuGroup::CoverWhileBooking() {
    co_await RealSeconds{delayBeforeThrobber};
    while (UISpeechBubblePanel::IsAnyBubbleSpeechShown()) co_await NextFrame{};
    // Asked again, since the answer may have come during the waits. Later the throbber asks the
    // same question to know when to go.
    if (_isBooking) GlobalLoadingThrobber::Show(this, [this] { return !_isBooking; });
}

void UIPVPMenuGroup::OnGameEnded(GameplayController* controller) {
    // Cleared first, which also ends the throbber.
    _isBooking = false;
    auto results = std::make_shared<UIGameResultsMenuDM>();
    // The cast is unchecked: this group counts on each game that ends here being a PVP one.
    results->GameInfo = static_cast<GameplayControllerPVP*>(controller)->SharedPvpGameInfo();
    ChangeTo(results, OnOpenResultMenu, true);
}

void UIPVPMenuGroup::ChangeTo(std::shared_ptr<UIMenuDM> menu, Event<>& onOpened, bool waitsForBubbles) {
    // Only the latest wish counts: one still waiting is dropped, so two menus never queue up.
    _nextChange.Stop();
    // The event goes in as a pointer and is raised frames later, so it has to outlive this call.
    _nextChange = StartRoutine(ChangeWhenFree(std::move(menu), &onOpened, waitsForBubbles));
}

Routine UIPVPMenuGroup::ChangeWhenFree(std::shared_ptr<UIMenuDM> menu, Event<>* onOpened,
                                       bool waitsForBubbles) {
    // Both conditions are tested together each frame, as a bubble may appear while the walls are
    // still moving.
    while (_areWallsMoving || (waitsForBubbles && UISpeechBubblePanel::IsAnyBubbleSpeechShown()))
        co_await NextFrame{};
    // Set before the walls start, so that the next change waits until the second callback clears
    // it.
    _areWallsMoving = true;
    auto open = [this, menu, onOpened] {
        // A menu that is open already counts as opened and raises the event too; one that can't be
        // opened raises nothing.
        if (IsOpen(*TypeOfObject(*menu)) || TryOpen(menu, false, {})) onOpened->Raise();
    };
    _clashOfWalls->Clash(open, [this] { _areWallsMoving = false; });
}

REGISTER(UIPVPMenuGroup);
