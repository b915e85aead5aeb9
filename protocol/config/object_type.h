#pragma once
#include <boost/describe/enum.hpp>
#include <boost/describe/enumerators.hpp>
#include <boost/mp11/list.hpp>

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

// For numbers from outside: files, settings, the other player.
constexpr bool IsObjectType(int number) {
    return number >= 0 &&
           number < int(boost::mp11::mp_size<boost::describe::describe_enumerators<ObjectType>>());
}
