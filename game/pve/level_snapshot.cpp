/*
 * Copies balls, score, stars, pointer and board before a shot and puts them back when it is
 * undone. Save must have run before Load, or Load would leave an empty board without balls.
 */
#include "pve/level_snapshot.h"
#include "match/aiming/pointer.h"
#include "match/aiming/shoot_handler.h"
#include "match/balls/balls_container.h"
#include "match/board/grid_controller.h"
#include "match/player_controller.h"
#include "pve/gameplay_controller_pve.h"
#include "pve/shoot_pve.h"

LevelSnapshot::LevelSnapshot(GameplayControllerPVE* mission) : _gameplayController(mission) {}

void LevelSnapshot::Save() {
    PlayerController* player = _gameplayController->CurrentPlayer();
    _balls = player->shootHandler->Ammos();
    // With 30 balls remaining and 20 in the normal supply, 10 are extra.
    _extraBalls = player->RemainingBalls() - _balls;
    _score = _gameplayController->Score();
    _rank = _gameplayController->Rank();
    _shootPosition = player->pointer->object->Position();
    _objects.clear();
    // The models are copied by value, so later hits on the board do not reach the snapshot. Load
    // copies them once more and can therefore be repeated.
    for (const auto& cell : _gameplayController->Grid()->Cells())
        if (ArenaObject* standing = cell->ArenaObject())
            _objects.push_back({*standing->Model(), standing->Owner()});
}

void LevelSnapshot::Load() {
    _gameplayController->ClearToBeDestroyed();
    PlayerController* player = _gameplayController->CurrentPlayer();
    // The reset comes before the counts are set, so that it cannot undo them.
    player->shootHandler->Reset();
    player->shootHandler->SetAmmos(_balls);
    player->shootHandler->SetExtraAmmo(_extraBalls, _extraBalls > 0 ? 1 : 0);  // a doubling was paid for
    player->ballsContainer->Reset(true);
    player->pointer->MovePointerToPosition(_shootPosition);

    GridController* grid = _gameplayController->Grid();
    grid->Clear();
    for (const auto& [model, owner] : _objects)
        grid->CreateArenaObject(std::make_shared<ArenaObjectModel>(model), model.PositionX, model.PositionY,
                                owner, false);
    _gameplayController->SetScoreAndRank(_score, _rank);
    // Last, so that the shooting state finds the board, balls and score already restored.
    _gameplayController->GoToState<GameplayStateShootPVE>();
}
