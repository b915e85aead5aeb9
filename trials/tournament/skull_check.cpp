/*
 * Checks whether the skull at a health bar foretells a fall correctly. The start of a turn makes
 * the shooter's enemy the threatened player, LookAtFrame notes frame by frame whether his skull
 * shows, and Judge holds the notes against his health when the turn changes or the game ends.
 */
#include "trials/tournament/skull_check.h"
#include <utility>
#include "match/gameplay_controller.h"
#include "match/objects/brick.h"
#include "match/player_controller.h"
#include "match/states/shoot.h"
#include "pvp/arrival_warning.h"
#include "pvp/gameplay_controller_pvp.h"

SkullCheck::SkullCheck(Skulls& found) : _found(found) {
    ArrivalWarning::onEndForetold.Add(this, [this](PlayerController* player, bool isForetold) {
        _hasSkull[player->Type == PlayerType::Top] = isForetold;
    });
    GameplayStateShoot::onTurnStarted.Add(this, [this](PlayerController* player) {
        _threatened = player->Enemy;
        _isMoving = false;
        BeginAnew();
    });
    ArenaObject::onAnyCellChanged.Add(this, &SkullCheck::BeginAnew);
    Brick::onAnyVisualDamaged.Add(this, [this](auto...) { BeginAnew(); });
    PlayerController::onAnyHealthValueChanged.Add(this, [this](auto...) { BeginAnew(); });
    GameplayStateShoot::onTurnEnded.Add(this, [this](PlayerController*) {
        _isMoving = true;
        if (_threatened && _threatened->Health() <= 0) _threatened = nullptr;  // by a skill
    });
    GameplayController::onTurnChanged.Add(this, [this](auto...) { Judge(); });
    GameplayControllerPVP::OnEndGameRequestCall.Add(this, [this](auto...) { Judge(); });
}

// Once the bricks move, nothing interferes any more.
void SkullCheck::BeginAnew() {
    // Changes during the turn make the older notes worthless. After its end they are kept, so that
    // the damage being foretold does not wipe them.
    if (!_isMoving) _wasSeen = _wasMissed = false;
}

void SkullCheck::LookAtFrame() {
    if (!_threatened) return;
    const bool hasSkull = _hasSkull[_threatened->Type == PlayerType::Top];
    _wasSeen |= hasSkull;
    // Both flags are set if the skull came or went; a fall then counts as missing, survival as
    // untrue.
    _wasMissed |= !hasSkull;
}

void SkullCheck::Judge() {
    // Clearing the player first means that he is judged once, even if both events arrive.
    const PlayerController* player = std::exchange(_threatened, nullptr);
    if (!player) return;
    const bool hasFallen = player->Health() <= 0;
    _found.kept += hasFallen && !_wasMissed;
    _found.missing += hasFallen && _wasMissed;
    _found.untrue += !hasFallen && _wasSeen;
}
