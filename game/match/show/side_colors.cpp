/*
 * Gives pictures and tinted parts the colour of their side when a game starts, by comparing that
 * side with the local player's.
 */
#include "match/show/side_colors.h"
#include "base/register.h"
#include "engine/draw/sprite.h"
#include "engine/objects/object.h"
#include "match/gameplay_controller.h"
#include "match/player_controller.h"

namespace {
constexpr Color blue{0.3f, 0.71f, 1}, red{1, 0.45f, 0.41f};
}

void SideColors::Awake() { GameplayController::onGameStarted.Add(this, &SideColors::Paint); }

void SideColors::Paint(GameplayController* controller) {
    // With no side set, a PlayerController must be among the parents.
    PlayerType side = _side != PlayerType::None ? _side : FindInParents<PlayerController>()->Type;
    bool isLocal = side == controller->LocalPlayerController()->Type;
    for (const Picture& picture : _pictures) picture.renderer->sprite = isLocal ? picture.blue : picture.red;
    for (Drawable* drawable : _tinted)
        drawable->SetColor((isLocal ? blue : red).WithAlpha(drawable->Alpha()));
}

REGISTER(SideColors);
