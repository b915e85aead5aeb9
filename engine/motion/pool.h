#pragma once
#include <string_view>
#include "engine/objects/object.h"

// Objects that come and go often: templates "Pool/<kind>.json", reused instead of destroyed.
// A behaviour that implements IPooled is told of every use.
class IPooled {
public:
    virtual ~IPooled() = default;
    virtual void OnTaken() {}
    virtual void OnReturned() {}
};

// Instances lie below the object "Pool" of the active scene until their user gives them another parent. They
// die with the scene that they are in, so nothing of a match outlives it.
class Pool {
public:
    // Place, scale and active flag start fresh. None for an unknown kind.
    static Object* Take(std::string_view kind, Vector3 position = {}, float angle = 0);
    static Object* Take(Object* objectTemplate, Vector3 position = {}, float angle = 0);
    static void Return(Object* object);  // returning twice does nothing; what no pool gave out is destroyed
    static void Return(Object* object, float afterSeconds);
    static bool IsInPool(Object* object);
};
