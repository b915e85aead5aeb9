/*
 * Shows the two cards flying in, then follows the search through two events of the network
 * controller. OnSearchStarted fills the player's card and puts either the challenged opponent or a
 * placeholder on the other one. OnSearchCompleted replaces the placeholder with the opponent found
 * and sends the stakes on their way. The two share _rouletteStart, by which the second can call
 * off an animation the first has planned. Arena label and ribbon come from the selected arena and
 * don't wait for the search.
 */
#include "screens/duel/search/ui_searching_for_opponent_menu.h"
#include "base/register.h"
#include "config/arena_set.h"
#include "core/game_state_manager.h"
#include "core/sound/play_sound.h"
#include "core/sound/sound_manager.h"
#include "engine/scenes/scene.h"
#include "engine/ui/text.h"
#include "match/gameplay_controller.h"
#include "profile/tutorial_controller.h"
#include "pvp/network_game_controller.h"
#include "screens/duel/versus/ui_gameplay_avatar_panel.h"
#include "ui/localization/gui_text.h"
#include "ui/localization/localized_text.h"

namespace {
// Seconds.
constexpr float flyDelay = 0.1f, flyTime = 0.75f;
// An opponent's VIP frame has faded in after 0.7 s, before the stakes start to move at 1 s.
constexpr float rouletteDelay = 1, vipFadeTime = 0.7f, stakesDelay = 1;

void FlyIn(Object* card, const Object* start) {
    // The start is given in the scene and turned into the parent's own coordinates. The flight
    // ends at the parent's origin, so that is where a card is at home; it lands 0.85 s after the
    // call.
    card->SetLocalPosition(card->Parent()->ToLocal(start->Position()));
    MoveLocalTo(card, {}, flyTime).After(flyDelay).WithEase(Ease::InOutBack);
}

void StopSearchSound() {
    if (SoundManager* sounds = SoundManager::Instance()) sounds->StopLoop();
}
}  // namespace

void UISearchingForOpponentMenu::OnInit() {
    UIPVPMenu::OnInit();
    NetworkGameController::onSearchForGameStarted.Add(this, &UISearchingForOpponentMenu::OnSearchStarted);
    NetworkGameController::onSearchForGameCompleted.Add(this, &UISearchingForOpponentMenu::OnSearchCompleted);
    // A change of state silences the search too, for a player who leaves before anybody is found.
    if (GameStateManager* states = GameStateManager::Instance())
        states->onStateChange.Add(this, [](GameStateType, GameStateType) { StopSearchSound(); });
    _versus->SetActive(false);
    _remoteAvatarPanel->SetAlternateColor();
}

void UISearchingForOpponentMenu::OnDeInit() {
    NetworkGameController::onSearchForGameStarted.RemoveAll(this);
    NetworkGameController::onSearchForGameCompleted.RemoveAll(this);
}

void UISearchingForOpponentMenu::OnPrepare() {
    ArenaPointer arena = _arenaSet->SelectedArena();
    if (!arena) return;
    // File and key are set before Localize, which makes the text out of them.
    _arenaLabel->File = "GUI";
    _arenaLabel->Key = Arena::GetLocKey(arena->Id());
    _arenaLabel->Localize();
}

void UISearchingForOpponentMenu::OnUpdateView() {
    if (ArenaPointer arena = _arenaSet->SelectedArena()) {
        LogInfo("Searching in ", arena->Id());
        // If no ribbon bears the arena's id, all are left as they are; otherwise exactly the
        // matching ones stay on.
        if (Object* own = _ribbons->FindChild(arena->Id()))
            for (Object* ribbon : _ribbons->Children()) ribbon->SetActive(ribbon == own);
    }
    FlyIn(_localAvatarPanel->object, _localAvatarStartPosition);
    FlyIn(_remoteAvatarPanel->object, _remoteAvatarStartPosition);
}

void UISearchingForOpponentMenu::OnSearchStarted(std::shared_ptr<PVPGameInfo> duel) {
    bool isTutorial = GameplayController::Tutorial();
    if (isTutorial) TutorialController::CompleteTutorialStep(TutorialStep::tutorial_start);
    _searchSign->SetActive(true);
    const PlayerProps& player = duel->LocalPlayer;
    _localAvatarPanel->Initialize(player, false);
    _localAvatarPanel->FlipAvatar();
    _localAvatarPanel->ShowAvatarLevel(true, player.AvatarLevel + 1);
    _localAvatarPanel->ActivateVipFrame(player.isVip);

    // Switched off first, so that a frame from before doesn't stay around the placeholder.
    _remoteAvatarPanel->ActivateVipFrame(false);
    // In a challenge the opponent is known from the start, so his card is filled at once and no
    // roulette follows.
    if (NetworkGameController::IsChallengeMatch()) {
        const PlayerProps& other = duel->RemotePlayer;
        _remoteAvatarPanel->Initialize(other, false);
        _remoteAvatarPanel->ShowAvatarLevel(false, other.AvatarLevel + 1);
        return;
    }
    _remoteAvatarPanel->Initialize("", {}, GuiText("DUEL_FINDING"), false);
    _remoteAvatarPanel->HideAvatarLevel();
    // The handle is kept because the opponent may be found within the second before the roulette
    // begins.
    if (!isTutorial) _rouletteStart = StartRoutine(StartRoulette());
}

Routine UISearchingForOpponentMenu::StartRoulette() {
    co_await Seconds{rouletteDelay};
    _remoteAvatarPanel->StartAnimating();
}

void UISearchingForOpponentMenu::OnSearchCompleted(std::shared_ptr<PVPGameInfo> duel) {
    // Before the card is filled: with an opponent found after 0.6 s, the roulette would otherwise
    // start at 1 s on top of him.
    _rouletteStart.Stop();
    _searchSign->SetActive(false);
    _remoteAvatarPanel->Initialize(duel->RemotePlayer, false);
    _remoteAvatarPanel->ShowAvatarLevel(false, duel->RemotePlayer.AvatarLevel + 1);
    if (duel->RemotePlayer.isVip) _remoteAvatarPanel->FadeInVip(vipFadeTime);
    StartRoutine(CoinsAnimation(stakesDelay));
    StopSearchSound();
    PlaySound(SoundId::menu_matchmaking_found);
}

void UISearchingForOpponentMenu::OnQuitButtonClick() {
    // A duel in the scene does the leaving itself, and the state is changed here only when there
    // is none.
    if (auto* duel = Scenes::FindFirst<GameplayController>()) return duel->QuitToMainMenu();
    GameStateManager::GoToState(GameStateType::MainMenu);  // its scene is still on the way
}

REGISTER(UISearchingForOpponentMenuDM);
REGISTER(UISearchingForOpponentMenu);
