#pragma once
#include <string>
#include <vector>
#include "match/player_model.h"

class GameplayControllerPVP;

// The snapshot of a duel, by which its two players agree. It shares its objects' models with the board that
// it was built from: encode or compare it at once.
struct Game {
    PlayerModel TopPlayer, BottomPlayer;
    int CurrentTurn = 0, CurrentWave = 0;
    PlayerType CurrentPlayer = PlayerType::None;
    // Values of ObjectType: the previous and the current rows of every spawn turn, and the bonuses drawn.
    std::vector<std::vector<int>> BrickTypes, BrickTypesCurrent;
    std::vector<int> BonusTypes;
    int TurnsWithoutShootingBricks = 0, TurnsWithoutKnightBricks = 0, TurnsWithoutTankBricks = 0;

    static Game Save(const GameplayControllerPVP& match);
    std::string Fault(const GameplayControllerPVP& match) const;  // empty, or what can't be in that match
    void ApplyTo(GameplayControllerPVP& match) const;             // only without a fault

    bool operator==(const Game& other) const;  // whatever the current rows, the bonuses and the counters
    // Spare from here on: no caller in the game yet.
    int CompareTo(const Game* other) const;  // by the wave alone: -1, 0 or 1. It comes after none
    bool operator<(const Game& other) const { return CompareTo(&other) < 0; }
    bool operator>(const Game& other) const { return CompareTo(&other) > 0; }

    BOOST_DESCRIBE_CLASS(Game, (),
                         (TopPlayer, BottomPlayer, CurrentTurn, CurrentWave, CurrentPlayer, BrickTypes,
                          BrickTypesCurrent, BonusTypes, TurnsWithoutShootingBricks, TurnsWithoutKnightBricks,
                          TurnsWithoutTankBricks),
                         (), ())
};
