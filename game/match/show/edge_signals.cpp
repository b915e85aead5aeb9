/*
 * Signals on the board's edges whose turn it is and which side is in danger. Turn events from the
 * shooting state and from the tutorial drive the same two handlers, which switch a border on and
 * off. Alerts of the players set an animator flag, hooked up when a game starts. The handlers hear
 * of either side and pass over the one that is not theirs.
 */
#include "match/show/edge_signals.h"
#include "base/register.h"
#include "engine/motion/animator.h"
#include "engine/objects/object.h"
#include "match/gameplay_controller.h"
#include "match/match_mode.h"
#include "match/player_controller.h"
#include "match/states/shoot.h"
#include "match/tutorial_events.h"

void LaserBorder::Start() {
    GameplayStateShoot::onTurnStarted.Add(this, &LaserBorder::OnTurnStarted);
    GameplayStateShoot::onTurnEnded.Add(this, &LaserBorder::OnTurnEnded);
    TutorialEvents::onTurnStarted.Add(this, &LaserBorder::OnTurnStarted);
    TutorialEvents::onTurnEnded.Add(this, &LaserBorder::OnTurnEnded);
    // The handlers are already added, so the dark border still hears of its first turn.
    object->SetActive(false);
}

void LaserBorder::OnTurnStarted(PlayerController* player) {
    if (player->Type != _playerType) return;
    // Top on a rotated screen gives false != true, so it is below and blue.
    bool isBelowOnScreen = (_playerType == PlayerType::Bottom) != MatchMode::isRotated;
    _spriteRenderer->sprite = isBelowOnScreen ? _blueSprite : _redSprite;
    object->SetActive(true);
}

void LaserBorder::OnTurnEnded(PlayerController* player) {
    if (player->Type == _playerType) object->SetActive(false);
}

void DangerZoneAnim::Awake() { GameplayController::onGameStarted.Add(this, &DangerZoneAnim::OnGameStarted); }

void DangerZoneAnim::Start() {
    if (PlayerType == ::PlayerType::None) LogError("player Type not set");
}

// Every match has new sides.
void DangerZoneAnim::OnGameStarted(GameplayController* controller) {
    for (PlayerController* player : controller->Players()) {
        player->onIsAlerted.Add(this, &DangerZoneAnim::PlayerIsAlerted);
        // Takes over the present state at once, so that a flag from an earlier match does not
        // linger.
        PlayerIsAlerted(player, player->IsAlerted());
    }
}

void DangerZoneAnim::PlayerIsAlerted(PlayerController* player, bool isAlerted) {
    if (player->Type == PlayerType) Get<Animator>()->SetFlag("Danger", isAlerted);
}

REGISTER(LaserBorder);
REGISTER(DangerZoneAnim);
