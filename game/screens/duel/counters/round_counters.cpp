/*
 * Shows the round of a match in two ways: a small counter that stays, and a banner that crosses
 * the screen. Each keeps the controller that onGameStarted hands over and gets its numbers from
 * RoundText, so the two agree. A new wave updates the counter and sends the banner across. The
 * counter also follows reconnects and the start of sudden death, and the banner the opening of the
 * PVP panel.
 */
#include "screens/duel/counters/round_counters.h"
#include "base/register.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text.h"
#include "match/gameplay_controller.h"
#include "match/tutorial_events.h"
#include "pvp/online/reconnect.h"
#include "screens/duel/ui_pvp_menu_group.h"
#include "ui/elements/pro_image.h"
#include "ui/localization/gui_text.h"

namespace {
constexpr Color white{1, 1, 1, 1}, suddenDeathRed{1, 0.6f, 0.54f, 1};
constexpr float firstBannerDelay = 0.75f;  // seconds, for the walls to open

bool IsSuddenDeath(const GameplayController& match) {
    return match.CurrentGameMode() == GameplayController::GameMode::SuddenDeath;
}

// A round is a turn of each side, and arenas count turns. The tutorial's first round doesn't count.
std::string RoundText(const GameplayController& match, int round, bool suddenDeath) {
    // With 20 base turns there are 10 rounds. Wave 12 in sudden death is then its round 2, "2/5"
    // if that lasts 10 turns. In the tutorial, wave 3 reads "2/9".
    ArenaPointer arena = match.ArenaSet()->SelectedArena();
    int rounds = arena->BaseGameplayMaxTurns() / 2;
    if (suddenDeath) return Concat(round - rounds, "/", arena->SuddenDeathMaxTurns() / 2);
    int lessons = GameplayController::Tutorial() ? 1 : 0;
    return Concat(round - lessons, "/", rounds - lessons);
}
}  // namespace

void UIRoundCounter::Awake() {
    GameplayController::onGameStarted.Add(this, &UIRoundCounter::ShowMode);
    GameplayController::onSuddenDeathStateEntered.Add(this, &UIRoundCounter::ShowMode);
    for (auto* event : {&GameplayController::onNextWaveStarted, &GameplayStateReconnect::onReconnected,
                        &GameplayStateReconnect::onOpponentReconnected})
        event->Add(this, &UIRoundCounter::UpdateCounter);
}

void UIRoundCounter::Start() { object->SetActive(!GameplayController::Tutorial()); }

void UIRoundCounter::ShowMode(GameplayController* controller) {
    // The controller has to be kept before UpdateCounter, which returns without one. As a new game
    // comes through here too, it also takes the red of a past sudden death away.
    _gameplayController = controller;
    bool suddenDeath = IsSuddenDeath(*controller);
    _activeIcon->SetSprite(suddenDeath ? _suddenDeathIcon : _hourglassIcon);
    _activeIcon->SetColor(suddenDeath ? suddenDeathRed : white);
    _roundCounterText->SetColor(_activeIcon->GetColor());
    UpdateCounter();
}

void UIRoundCounter::UpdateCounter() {
    if (!_gameplayController) return;
    // Start has hidden the counter in the tutorial. It comes into view at the first update that
    // finds the tutorial phase ended.
    if (GameplayController::Tutorial()) object->SetActive(TutorialEvents::TutorialPhaseEnded);
    const GameplayController& match = *_gameplayController;
    _roundCounterText->SetText(RoundText(match, match.CurrentWave(), IsSuddenDeath(match)));
}

void UIBigRoundCounter::Awake() {
    GameplayController::onGameStarted.Add(this, &UIBigRoundCounter::OnGameStarted);
    GameplayController::onNextWaveStarted.Add(this, &UIBigRoundCounter::OnNextWaveStarted);
    UIPVPMenuGroup::OnUIPlayerPVPPanelOpen.Add(this, [this] { Show(1, false, firstBannerDelay); });
    PutAway();
}

void UIBigRoundCounter::OnGameStarted(GameplayController* controller) {
    _gameplayController = controller;
    PutAway();
}

void UIBigRoundCounter::OnNextWaveStarted() {
    Show(_gameplayController->CurrentWave(), IsSuddenDeath(*_gameplayController), 0);
}

void UIBigRoundCounter::Show(int round, bool suddenDeath, float delay) {
    // Round 0 gets no banner, and neither does the tutorial's first round, which RoundText would
    // write as "0/9" for 20 turns.
    if (!_gameplayController || round == 0 || (round == 1 && GameplayController::Tutorial())) return;
    std::string text = Concat(GuiText("ROUND"), " ", RoundText(*_gameplayController, round, suddenDeath));
    if (suddenDeath) {
        // The drop is looked up by the current turn, while the line above it counts rounds.
        const int drop = _gameplayController->ArenaSet()->SelectedArena()->SuddenDeathHealthDrop(
            _gameplayController->CurrentTurn());
        text += "\n<size=72>" + GuiText("SUDDENDEATH", drop);
    }
    _roundCounterText->SetText(text);
    PlayAnimation(delay);
}

void UIBigRoundCounter::PlayAnimation(float delay) {
    // This ends a slide that is still under way, so that two of them never pull at the banner at
    // once.
    PutAway();
    _animation =
        ValueTo(this, 0, 1, _animationTime, [this](float share) {
            _roundCounter->object->SetActive(share < 1);  // a wide window would show where it rests
            _roundCounter->SetAnchoredPosition(Lerp(_startPosition, _endPosition, _animationCurve.At(share)));
        }).After(delay);
}

void UIBigRoundCounter::PutAway() {
    // Cancelled first, since a slide still running would move the banner away from its start and
    // switch it on again.
    _animation.Cancel();
    _roundCounter->SetAnchoredPosition(_startPosition);
    _roundCounter->object->SetActive(false);
}

REGISTER(UIRoundCounter);
REGISTER(UIBigRoundCounter);
