/*
 * Turns the events of a PVP match into properties for the interface. The start of a game and each
 * later round event renew the round's text. The end of the game starts ShowResult, which waits a
 * moment and then fills in the result, after which PlayAgain can be used once.
 */
#include "screens/duel/duel_screen.h"
#include "core/sound_manager.h"
#include "engine/draw/sprite.h"
#include "base/register.h"
#include "pvp/gameplay_controller_pvp.h"
#include "ui/localization/localization_service.h"

namespace {
constexpr float delayBeforeResult = 1;  // seconds, for the last hit to be seen
}

void DuelScreen::Awake() {
    ObservableBehaviour::Awake();
    GameplayController::onGameStarted.Add(this, &DuelScreen::OnGameStarted);
    GameplayController::onSuddenDeathStateEntered.Add(this, &DuelScreen::ShowRound);  // after every turn
    GameplayController::onGameEnded.Add(this, &DuelScreen::OnGameEnded);
}

void DuelScreen::OnGameStarted(GameplayController* controller) {
    // For a match of another kind this is null, and then the round, the result and PlayAgain all
    // do nothing.
    _match = dynamic_cast<GameplayControllerPVP*>(controller);
    // A result still waiting out its delay would otherwise declare the new match over.
    StopRoutines();
    Set(_isOver, false, "IsOver");
    ShowRound(controller);
}

// A round is a turn of each side. Arenas count turns.
void DuelScreen::ShowRound(GameplayController*) {
    ArenaPointer arena = _match ? _match->ArenaSet()->SelectedArena() : nullptr;
    if (!arena) return;
    bool isSuddenDeath = _match->CurrentGameMode() == GameplayController::GameMode::SuddenDeath;
    int rounds = arena->BaseGameplayMaxTurns() / 2;
    int round = _match->CurrentWave();
    if (isSuddenDeath) {
        // With 30 base turns, wave 17 is round 2 of sudden death, "2/4" if that lasts 8 turns.
        round -= rounds;
        rounds = arena->SuddenDeathMaxTurns() / 2;
    }
    Set(_isSuddenDeath, isSuddenDeath, "IsSuddenDeath");
    Set(_round, Concat(round, "/", rounds), "Round");
}

void DuelScreen::OnGameEnded(GameplayController*) {
    if (_match) StartRoutine(ShowResult());
}

Routine DuelScreen::ShowResult() {
    co_await Seconds{delayBeforeResult};
    if (!_match) co_return;
    struct Look {
        const char *text, *emblem;
    };
    constexpr Look lost{"LOSE", "kit/defeat"}, drawn{"DRAW", "kit/draw"}, won{"WIN", "kit/victory"};
    MatchResult result = _match->PvpGameInfo()->LocalPlayerMatchResult;
    const Look& look = result == MatchResult::Win ? won : result == MatchResult::Draw ? drawn : lost;
    Set(_resultTitle, LocalizationService::Instance()->GetFromFile("GUI", look.text), "ResultTitle");
    Set(_resultEmblem, Sprite::Find(look.emblem), "ResultEmblem");
    Set(_canPlayAgain, true, "CanPlayAgain");
    // Set last, so that whoever reacts to it finds the title, the emblem and the button's state
    // ready.
    Set(_isOver, true, "IsOver");
    SoundManager::Instance()->PlaySound(result == MatchResult::Win ? SoundId::gameplay_match_won
                                                                   : SoundId::gameplay_match_lost);
}

void DuelScreen::PlayAgain() {
    if (!_canPlayAgain || !_match) return;
    // Cleared before the call, so that a second click on the same result does nothing.
    Set(_canPlayAgain, false, "CanPlayAgain");
    _match->OnBallSelected();
}

REGISTER(DuelScreen);
