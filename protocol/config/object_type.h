#pragma once
#include <boost/describe/enum.hpp>

// The kinds of object that stand in a cell of the board. The numbers travel between the players of a duel and
// stand in level files and arena settings, so they never change.
enum class ObjectType {
    Empty,  // a hole in a row, never created
    Brick,
    HalfBrick,
    DiamondBrick,
    HorizontalBonus,
    VerticalBonus,
    BounceBonus,
    PlusBonus,
    Coin,
    Skull,
    Bomb,
    Shield,
    Minus,
    LaserBrickVertical,
    LaserBrickHorizontal,
    LaserBrickCross,
    BombBrick,
    ShootingBrick,
    ShieldedBrick,
    DefenseBrick,
    KnightBrick,
    HealBonus,
    TankBrick
};

BOOST_DESCRIBE_ENUM(ObjectType, Empty, Brick, HalfBrick, DiamondBrick, HorizontalBonus, VerticalBonus,
                    BounceBonus, PlusBonus, Coin, Skull, Bomb, Shield, Minus, LaserBrickVertical,
                    LaserBrickHorizontal, LaserBrickCross, BombBrick, ShootingBrick, ShieldedBrick,
                    DefenseBrick, KnightBrick, HealBonus, TankBrick)
