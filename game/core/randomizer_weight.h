#pragma once
#include <vector>

enum class ObjectType;  // the kinds of object on the board

// How often arenas draw what. Weights are chances from 0 to 1.
struct RandomizerWeight {
    ObjectType BoardElement{};
    double Weight = 0;
};

struct RandomizerWeightExtended {
    std::vector<ObjectType> BoardElements;  // placed together
    double Weight = 0;
};
