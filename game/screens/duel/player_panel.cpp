/*
 * Shows one side of the duel. The start of a game picks the player and sets the name and avatar,
 * and Update then reads health, balls and turn anew each frame, while two bars follow the health
 * at different speeds.
 */
#include "screens/duel/player_panel.h"
#include <algorithm>
#include "config/sprites_manager.h"
#include "core/sound_manager.h"
#include "engine/objects/object.h"
#include "base/register.h"
#include "engine/app/time.h"
#include "match/gameplay_controller.h"
#include "match/player_controller.h"
#include "match/show/shakeable.h"
#include "ui/localization/localization_service.h"

namespace {
constexpr float healthSpeed = 3;   // shares of the bar a second
constexpr float lossSpeed = 0.5f;  // the same for the loss behind it

// Goes at most one step and never past the goal: from 0.42 to 0.4 with a step of 0.05 it gives
// 0.4.
float Approach(float from, float to, float step) { return from + std::clamp(to - from, -step, step); }
}  // namespace

void PlayerPanel::Awake() {
    ObservableBehaviour::Awake();
    GameplayController::onGameStarted.Add(this, &PlayerPanel::OnGameStarted);
}

void PlayerPanel::OnGameStarted(GameplayController* controller) {
    PlayerController* local = controller->LocalPlayerController();
    _player = _isLocalPlayer ? local : local->Enemy.Get();
    const PlayerProps& props = _player->PlayerProps();
    // The player of this device may not have chosen a name yet.
    Set(_name, props.Name.empty() ? LocalizationService::Instance()->GetFromFile("GUI", "YOU") : props.Name,
        "Name");
    Set(_avatar, SpritesManager::GetSprite(SpriteType::Avatar, props.AvatarId), "Avatar");
    // Set at once, or Update could take a lower health than in the last match for a hit.
    Set(_health, _player->Health(), "Health");
}

void PlayerPanel::Update() {
    if (!_player) return;
    // _health still holds the last frame's value here, so this has to come before it is set below.
    if (_player->Health() < _health) {
        if (auto* shakeable = Get<Shakeable>()) shakeable->Shake(0);
        SoundManager::Instance()->PlaySound(SoundId::gameplay_player_hit);
    }
    Set(_health, _player->Health(), "Health");
    Set(_balls, _player->RemainingBalls(), "Balls");
    Set(_hasTurn, _player->HasTurn(), "HasTurn");

    float share = float(_health) / float(std::max(1, _player->MaxHealth()));
    Set(_healthShare, Approach(_healthShare, share, healthSpeed * Time::Delta()), "HealthShare");
    // After a fall from 1 to 0.4 the health bar takes 0.2 s and the loss 1.2 s. When health rises,
    // the maximum carries the loss along.
    Set(_lossShare, std::max(_healthShare, Approach(_lossShare, share, lossSpeed * Time::Delta())),
        "LossShare");
}

REGISTER(PlayerPanel);
