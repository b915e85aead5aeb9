/*
 * In the sudden death mode each entry takes health from the current player, and the first turn
 * past the arena's usual number also turns the bricks of both sides into tanks. In another mode
 * the state only passes on to the next one. The arena is fetched in OnInitialize, which must
 * therefore run before the first entry.
 */
#include "match/states/sudden_death.h"
#include <algorithm>
#include "base/register.h"
#include "match/board/grid_controller.h"
#include "match/gameplay_controller.h"
#include "match/objects/brick.h"
#include "match/player_controller.h"
#include "match/tutorial_events.h"
#include "profile/tutorial_controller.h"

namespace {
constexpr float lineTime = 4;  // seconds

void ExplainToLearner() {
    TutorialEvents::Say(true, "TUTORIAL_BUBBLE_SUDDENDEATHPLAYER", lineTime);
    // The delay equals the time the first line shows, so the second one starts at 4 s, when the
    // first is over.
    TutorialEvents::Say(false, "TUTORIAL_BUBBLE_SUDDENDEATHENEMY", lineTime, lineTime);
    TutorialController::CompleteTutorialStep(TutorialStep::match_summary_ingame);
    TutorialController::CompleteTutorialStep(TutorialStep::speech_suddendeath);
}
}  // namespace

void GameplayStateSuddenDeath::OnInitialize() { _arena = _controller->ArenaSet()->SelectedArena(); }

void GameplayStateSuddenDeath::OnEnter() {
    if (_controller->CurrentGameMode() == GameplayController::GameMode::SuddenDeath) {
        DropHealth();
        // Equality makes this a matter of one turn number: with 20 usual turns the bricks change
        // in turn 21 and not again in turn 22.
        if (_controller->CurrentTurn() == _arena->BaseGameplayMaxTurns() + 1) {
            LogInfo("Replace All Bricks To TankBrick");
            ReplaceAllBricks(PlayerType::Bottom);
            ReplaceAllBricks(PlayerType::Top);
            if (GameplayController::Tutorial()) ExplainToLearner();
        }
    }
    _controller->NextState();
}

// It never takes the last point.
void GameplayStateSuddenDeath::DropHealth() {
    LogInfo("Decrease Avatar Health");
    // By the turn, which a snapshot carries.
    int drop = std::min(_arena->SuddenDeathHealthDrop(_controller->CurrentTurn()),
                        std::max(0, CurrentPlayer()->Health() - 1));
    // With 3 points left and a drop of 5 the damage is min(5, 2) = 2; with 1 point left it is 0.
    CurrentPlayer()->DealDamage(drop, DamageSourceType::Other, true);
}

void GameplayStateSuddenDeath::ReplaceAllBricks(PlayerType owner) {
    for (Brick* brick : Grid()->GetObjectsOfType<Brick>(owner)) {
        GridCell* cell = brick->Cell();
        if (!cell || brick->objectType() == ObjectType::KnightBrick) continue;
        auto model = std::make_shared<BrickObjectModel>(ObjectType::TankBrick);
        // The tank takes over both numbers, so damage already done isn't healed by the change.
        model->Value = brick->Life();
        model->MaxValue = brick->MaxLife();
        brick->DestroySelf();
        if (ArenaObject* tank = Grid()->CreateArenaObject(model, cell->X(), cell->Y(), owner, false))
            tank->UpdateVisuals(nullptr, false);
    }
}

REGISTER(GameplayStateSuddenDeath);
