/*
 * Looks for an opponent's brick in the line that GetMaxLineIndex gives for a player; one is
 * enough, and None gets false.
 */
#include "match/states/end_game.h"
#include "base/register.h"
#include "match/board/grid_controller.h"
#include "match/gameplay_controller.h"

bool GameplayStateEndGame::EnemyBlocksReachedPlayer(PlayerType player) const {
    if (player == PlayerType::None) return false;
    for (GridCell* cell : Grid()->GetHorizontalLine(Grid()->GetMaxLineIndex(player)))
        if (cell->ContainsBrick(Opponent(player))) return true;
    return false;
}

REGISTER(GameplayStateEndGame);
