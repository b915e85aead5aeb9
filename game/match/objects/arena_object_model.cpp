#include "match/objects/arena_object_model.h"
#include "base/register.h"

bool ArenaObjectModel::Equals(const ArenaObjectModel* other) const {
    return other && PositionX == other->PositionX && PositionY == other->PositionY && Type == other->Type &&
           Value == other->Value;
}

bool BrickObjectModel::Equals(const ArenaObjectModel* other) const {
    return dynamic_cast<const BrickObjectModel*>(other) && MaxValue == other->MaxValue &&
           Rotation == other->Rotation && ArenaObjectModel::Equals(other);
}
