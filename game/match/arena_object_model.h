#pragma once
#include <cstdint>
#include <memory>
#include "app/object_type.h"
#include "engine/describe.h"

// What the rules know of an object on the board. Snapshots carry these, and boards are built from them. The
// object made from a model keeps that very model.
struct ArenaObjectModel {
    ObjectType Type = ObjectType::Empty;
    int PositionX = 0;     // column
    int PositionY = 0;     // row
    int Value = 0;         // a brick's life
    int ValueS = 0;        // the same, as snapshots carry it
    int MaxValue = 0;      // its life cap
    uint8_t Rotation = 0;  // quarter turns
    int Frozen = 0;        // turns that a brick still stands still

    explicit ArenaObjectModel(ObjectType type = ObjectType::Empty) : Type(type) {}
    virtual ~ArenaObjectModel() = default;
    virtual bool Equals(const ArenaObjectModel* other) const;  // kind, place and life only

    BOOST_DESCRIBE_CLASS(ArenaObjectModel, (),
                         (Type, PositionX, PositionY, ValueS, MaxValue, Rotation, Frozen), (), ())
};

struct BrickObjectModel : ArenaObjectModel {
    explicit BrickObjectModel(ObjectType type = ObjectType::Brick) : ArenaObjectModel(type) {}
    bool Equals(
        const ArenaObjectModel* other) const override;  // also cap and rotation, and only to another brick

    BOOST_DESCRIBE_CLASS(BrickObjectModel, (ArenaObjectModel), (), (), ())
};

using ArenaObjectModelPtr = std::shared_ptr<ArenaObjectModel>;
