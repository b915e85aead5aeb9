#include "pvp/pvp_background_controller.h"
#include "base/register.h"
#include "match/gameplay_controller.h"

void PVPBackgroundController::Awake() {
    GameplayController::onGameStarted.Add(this, &PVPBackgroundController::OnGameStarted);
}

void PVPBackgroundController::OnGameStarted(GameplayController* controller) {
    _background->sprite = nullptr;
    for (const BackgroundSprite& background : _backgroundSprites)
        if (background.ArenaId == controller->ArenaSet()->SelectedArena()->Id())
            _background->sprite = background.Background;
}

REGISTER(PVPBackgroundController);
