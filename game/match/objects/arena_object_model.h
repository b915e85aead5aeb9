#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include "base/describe.h"
#include "protocol/config/object_type.h"

// What the rules know of an object on the board. Snapshots carry these, and boards are built from them. The
// object made from a model keeps that very model.
struct ArenaObjectModel {
    ObjectType Type = ObjectType::Empty;
    int PositionX = 0;     // column
    int PositionY = 0;     // row
    int Value = 0;         // a brick's life
    int MaxValue = 0;      // its life cap
    uint8_t Rotation = 0;  // quarter turns
    int Frozen = 0;        // turns that a brick still stands still

    explicit ArenaObjectModel(ObjectType type = ObjectType::Empty) : Type(type) {}
    virtual ~ArenaObjectModel() = default;
    virtual bool Equals(const ArenaObjectModel* other) const;  // kind, place and life only

    // The name that the life travels under.
    int ValueS() const { return Value; }
    void SetValueS(int value) { Value = value; }

    BOOST_DESCRIBE_CLASS(ArenaObjectModel, (),
                         (Type, PositionX, PositionY, ValueS, SetValueS, MaxValue, Rotation, Frozen), (), ())
};

struct BrickObjectModel : ArenaObjectModel {
    explicit BrickObjectModel(ObjectType type = ObjectType::Brick) : ArenaObjectModel(type) {}
    bool Equals(const ArenaObjectModel* other) const override;  // only to another brick; cap and rotation too

    BOOST_DESCRIBE_CLASS(BrickObjectModel, (ArenaObjectModel), (), (), ())
};

using ArenaObjectModelPtr = std::shared_ptr<ArenaObjectModel>;

// A model as it is written down. Its class is part of it, for the two compare differently.
struct ArenaObjectRecord : ArenaObjectModel {
    std::string Class;  // "ArenaObjectModel" or "BrickObjectModel"

    static ArenaObjectRecord Of(const ArenaObjectModel& model);
    ArenaObjectModelPtr Rebuild() const;  // none for an unknown class

    BOOST_DESCRIBE_CLASS(ArenaObjectRecord, (ArenaObjectModel), (Class), (), ())
};
