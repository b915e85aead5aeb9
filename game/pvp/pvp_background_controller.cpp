#include "pvp/pvp_background_controller.h"
#include "base/register.h"
#include "engine/objects/object.h"
#include "match/gameplay_controller.h"
#include "match/match_mode.h"

void PVPBackgroundController::Awake() {
    GameplayController::onGameStarted.Add(this, &PVPBackgroundController::OnGameStarted);
}

void PVPBackgroundController::OnGameStarted(GameplayController* controller) {
    _background->sprite = nullptr;
    for (const BackgroundSprite& background : _backgroundSprites)
        if (background.ArenaId == controller->ArenaSet()->SelectedArena()->Id())
            _background->sprite = Sprite::Find(background.Background);
    _background->object->SetLocalAngle(MatchMode::isRotated ? 180 : 0);
}

REGISTER(PVPBackgroundController);
