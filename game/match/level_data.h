#pragma once
#include <vector>
#include "protocol/config/object_type.h"
#include "base/describe.h"

struct LevelObjectData {
    ObjectType type = ObjectType::Brick;
    int x = 0;
    int y = 0;  // from the row in front of the upper edge row
    int health = 0;
    int rotation = 0;  // degrees

    BOOST_DESCRIBE_CLASS(LevelObjectData, (), (type, x, y, health, rotation), (), ())
};

struct LevelWaveData {
    std::vector<LevelObjectData> objects;

    BOOST_DESCRIBE_CLASS(LevelWaveData, (), (objects), (), ())
};

// A mission's level: what comes down, wave by wave.
struct LevelData {
    std::vector<LevelWaveData> Waves;

    static inline const LevelData* current = nullptr;  // the one that is played

    BOOST_DESCRIBE_CLASS(LevelData, (), (Waves), (), ())
};
