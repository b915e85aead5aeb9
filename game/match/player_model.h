#pragma once
#include <vector>
#include "base/describe.h"
#include "match/objects/arena_object_model.h"
#include "match/player_type.h"

class GridController;
class PlayerController;

// All that one side has on the board, in the board's order.
struct PlayerBoard {
    std::vector<ArenaObjectModelPtr> objects;

    PlayerBoard() = default;
    PlayerBoard(const GridController& grid, PlayerType side);
    bool operator==(const PlayerBoard& other) const;

    // As they travel: each with the name of its class.
    std::vector<ArenaObjectRecord> Objects() const;
    void SetObjects(const std::vector<ArenaObjectRecord>& records);

    BOOST_DESCRIBE_CLASS(PlayerBoard, (), (Objects, SetObjects), (), ())
};

// One side in the snapshot of a match, by which both players of a duel agree.
struct PlayerModel {
    int Id = 0;
    int Score = 0;
    PlayerBoard Board;
    std::vector<float> BallPosition;  // of the launcher: x, y and z
    int BallCount = 0;
    int Energy = 0;
    int Health = 0;

    bool operator==(const PlayerModel& other) const;
    // Empty, or what can't be: a snapshot comes from the other player.
    std::string Fault(const PlayerController& side) const;
    // Of life, score and the like: far from overflowing, whatever is added.
    static bool IsCount(int number) { return number >= 0 && number <= 1'000'000; }

    BOOST_DESCRIBE_CLASS(PlayerModel, (), (Id, Score, Board, BallPosition, BallCount, Energy, Health), (), ())
};
