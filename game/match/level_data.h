#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>
#include "base/describe.h"
#include "engine/app/per_run.h"
#include "protocol/config/object_type.h"

struct LevelObjectData {
    ObjectType type = ObjectType::Empty;
    int x = 0;
    int y = 0;  // from the row in front of the upper edge row
    int health = 0;
    int rotation = 0;  // degrees

    std::string ToString() const;

    BOOST_DESCRIBE_CLASS(LevelObjectData, (), (type, x, y, health, rotation), (), ())
};

struct LevelWaveData {
    std::vector<LevelObjectData> objects;
    bool instantSkip = false;  // files carry it; nothing acts on it

    BOOST_DESCRIBE_CLASS(LevelWaveData, (), (objects, instantSkip), (), ())
};

// A mission's level, as in content/texts/Levels: what comes down, a wave in each turn.
struct LevelData {
    static constexpr int pointsPerBrick = 100;

    std::vector<LevelWaveData> Waves;
    int Balls = 1;
    std::vector<int> ScorePerRank{1000, 4600, 9000};  // for each star; a mission computes the first anew
    int BonusBalls = 0;                               // for this play only, from an advert

    static inline PerRun<std::shared_ptr<LevelData>> current{};  // the one that is played, or is played next

    int BallsWithBonus() const { return Balls + BonusBalls; }
    int ScoreForFirstRank() const;  // every brick, each with a shot of its own
    void ComputeFirstRank();

    // None, with an error, for a text that is no level, and for a level that can't be played.
    static std::shared_ptr<LevelData> Load(const std::string& levelId);
    static std::string Serialize(LevelData& data);  // takes the empty waves off its end, but never the first
    // Spare from here on: no caller in the game yet.
    static std::shared_ptr<LevelData> Deserialize(std::string_view json);  // also one that can't be played

    BOOST_DESCRIBE_CLASS(LevelData, (), (Waves, Balls, ScorePerRank, BonusBalls), (), ())
};
