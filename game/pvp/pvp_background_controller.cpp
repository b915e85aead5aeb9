/*
 * Picks the background sprite listed for the selected arena, preloads it when the scene starts and
 * puts it on the renderer once a game starts.
 */
#include "pvp/pvp_background_controller.h"
#include "base/register.h"
#include "engine/draw/atlas.h"
#include "engine/objects/object.h"
#include "engine/scenes/scene.h"
#include "match/gameplay_controller.h"
#include "match/match_mode.h"

void PVPBackgroundController::Awake() {
    GameplayController::onGameStarted.Add(this, &PVPBackgroundController::OnGameStarted);
}

void PVPBackgroundController::Start() {
    if (auto* controller = Scenes::FindFirst<GameplayController>()) Atlas::Preload(BackgroundOf(controller));
}

// The first entry with the arena's id wins. Without an arena or a matching entry the result is
// null, and OnGameStarted then leaves the renderer without a sprite.
const Sprite* PVPBackgroundController::BackgroundOf(GameplayController* controller) const {
    ArenaPointer arena = controller->ArenaSet()->SelectedArena();
    for (const BackgroundSprite& background : _backgroundSprites)
        if (arena && background.ArenaId == arena->Id()) return Sprite::Find(background.Background);
    return nullptr;
}

void PVPBackgroundController::OnGameStarted(GameplayController* controller) {
    _background->sprite = BackgroundOf(controller);
    if (ArenaPointer arena = controller->ArenaSet()->SelectedArena(); arena && !_background->sprite)
        LogWarning("Arena ", arena->Id(), " has no background: see backgroundSprites in GameplayPVP");
    // Set in both cases, so that a half turn from an earlier game does not stay.
    _background->object->SetLocalAngle(MatchMode::isRotated ? 180 : 0);
}

REGISTER(PVPBackgroundController);
