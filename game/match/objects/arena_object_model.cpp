/*
 * Compares models of board objects, and turns them into records and back.
 */
#include "match/objects/arena_object_model.h"
#include "base/register.h"

// The answer depends on who is asked: a plain model can equal a brick's, but a brick's never
// equals a plain one.
bool ArenaObjectModel::Equals(const ArenaObjectModel* other) const {
    return other && PositionX == other->PositionX && PositionY == other->PositionY && Type == other->Type &&
           Value == other->Value;
}

bool BrickObjectModel::Equals(const ArenaObjectModel* other) const {
    return dynamic_cast<const BrickObjectModel*>(other) && MaxValue == other->MaxValue &&
           Rotation == other->Rotation && ArenaObjectModel::Equals(other);
}

ArenaObjectRecord ArenaObjectRecord::Of(const ArenaObjectModel& model) {
    ArenaObjectRecord record;
    // Copies the base fields only. A brick model adds none of its own, so nothing is lost.
    static_cast<ArenaObjectModel&>(record) = model;
    record.Class = dynamic_cast<const BrickObjectModel*>(&model) ? "BrickObjectModel" : "ArenaObjectModel";
    return record;
}

ArenaObjectModelPtr ArenaObjectRecord::Rebuild() const {
    ArenaObjectModelPtr model;
    if (Class == "ArenaObjectModel") model = std::make_shared<ArenaObjectModel>();
    if (Class == "BrickObjectModel") model = std::make_shared<BrickObjectModel>();
    // Fills in the fields but not the class, which the object made above already has.
    if (model) *model = *this;
    return model;
}
