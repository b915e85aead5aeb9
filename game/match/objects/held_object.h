#pragma once
#include "match/objects/arena_object.h"

// An object of the board in its present life. It reads as none once that has ended, also when the pool has
// given the object out again.
class HeldObject {
public:
    HeldObject() = default;
    explicit HeldObject(ArenaObject* object) : _object(object), _id(object->ArenaObjectID()) {}
    ArenaObject* Get() const {
        return _object && _object->ArenaObjectID() == _id && !_object->IsDestroyed() ? _object.Get()
                                                                                     : nullptr;
    }

private:
    Ref<ArenaObject> _object;
    int _id = 0;
};
