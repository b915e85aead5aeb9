/*
 * Reads, checks and writes levels as JSON and computes the score for the first star. Load accepts
 * only levels that can be played, whereas Deserialize asks only that the text can be read. Both
 * log the fault and return null when they refuse.
 */
#include "match/level_data.h"
#include <boost/describe/enum_to_string.hpp>
#include "base/json.h"
#include "base/log.h"
#include "base/text.h"
#include "engine/scenes/resources.h"
#include "match/objects/arena_object.h"

namespace {
template <class T>
std::string Joined(const std::vector<T>& items, std::string_view between, auto toText) {
    std::string text;
    // The separator goes before each item but the first, so none trails at the end, which JSON
    // wouldn't allow.
    for (const T& item : items) text += Concat(text.empty() ? "" : between, toText(item));
    return text;
}
}  // namespace

std::string LevelObjectData::ToString() const {
    // A type without a name gives null here and is written as its number.
    const char* name = boost::describe::enum_to_string(type, nullptr);
    return Concat(name ? name : ToText(int(type)), ", ", x, ", ", y, ", ", health, ", ", rotation);
}

int LevelData::ScoreForFirstRank() const {
    int score = 0;
    for (const LevelWaveData& wave : Waves)
        for (const LevelObjectData& object : wave.objects)
            if (IsBrick(object.type)) score += pointsPerBrick;
    return score;
}

void LevelData::ComputeFirstRank() {
    // An empty list gets an entry first, so that index 0 exists. With 12 bricks, {1000, 4600,
    // 9000} becomes {1200, 4600, 9000}.
    if (ScorePerRank.empty()) ScorePerRank.emplace_back();
    ScorePerRank[0] = ScoreForFirstRank();
}

std::shared_ptr<LevelData> LevelData::Load(const std::string& levelId) {
    auto level = std::make_shared<LevelData>();
    std::string text, fault;
    // The order matters: the level's values are tested only once the text has been read, and the
    // first fault found is the one reported.
    if (!Resources::ReadText("Levels/" + levelId, text))
        fault = "its file is missing";
    else if (!FromJson(text, *level, &fault))
        fault = "its file is unreadable: " + fault;
    else if (level->ScorePerRank.empty())
        fault = "it has no score for a star";
    else if (level->Balls < 1)
        fault = "it has no ball";
    else
        return level;
    LogError("The level \"", levelId, "\" can't be played: ", fault);
    return nullptr;
}

// A line for each wave, so that a change to a level can be read.
std::string LevelData::Serialize(LevelData& data) {
    while (data.Waves.size() > 1 && data.Waves.back().objects.empty()) data.Waves.pop_back();
    // BonusBalls is written only when it isn't zero, so ordinary levels don't carry it.
    return Concat("{\n\"Balls\":", data.Balls, ",\n\"ScorePerRank\":", ToJson(data.ScorePerRank),
                  data.BonusBalls != 0 ? Concat(",\n\"BonusBalls\":", data.BonusBalls) : "",
                  ",\n\"Waves\":[\n", Joined(data.Waves, ",\n", ToJson<LevelWaveData>), "\n]}\n");
}

std::shared_ptr<LevelData> LevelData::Deserialize(std::string_view json) {
    auto level = std::make_shared<LevelData>();
    std::string error;
    if (FromJson(json, *level, &error)) return level;
    LogError("This is no level: ", error);
    return nullptr;
}
