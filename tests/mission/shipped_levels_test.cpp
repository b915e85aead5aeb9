/*
 * Loads every mission level listed in the PVEData asset and checks that it obeys the rules of the
 * board, the editor and the campaign. Four tests hand a lambda to ForEach, which walks the list in
 * its order and passes on one freshly loaded level at a time. The others use the asset's numbers
 * alone, to compare neighbouring levels, stars and rewards. The order of the list matters: a level
 * may mix only kinds that earlier ones have shown.
 */
#include <gmock/gmock.h>
#include <set>
#include "base/file.h"
#include "base/json.h"
#include "base/random.h"
#include "engine/scenes/resources.h"
#include "match/level_data.h"
#include "match/objects/arena_object.h"
#include "profile/achievement_manager.h"
#include "protocol/config/reward_records.h"
#include "pve/pve_data.h"
#include "testing/mission_bot.h"
#include "tests/engine/engine_test.h"

namespace {
using testing::AllOf;
using testing::Ge;
using testing::Le;

constexpr int columns = 9, rowsBeforeThePlayer = 12;
constexpr int mostWaves = 88, mostLife = 999, mostBalls = 999, highestThreshold = 100000;  // of the editor

// The others need an opponent, health, or a state that a mission does not have.
const std::set<ObjectType> missionKinds{ObjectType::Brick,
                                        ObjectType::HalfBrick,
                                        ObjectType::DiamondBrick,
                                        ObjectType::ShieldedBrick,
                                        ObjectType::BombBrick,
                                        ObjectType::LaserBrickHorizontal,
                                        ObjectType::LaserBrickVertical,
                                        ObjectType::LaserBrickCross,
                                        ObjectType::PlusBonus,
                                        ObjectType::BounceBonus,
                                        ObjectType::HorizontalBonus,
                                        ObjectType::VerticalBonus,
                                        ObjectType::Skull};

class ShippedLevels : public EngineTest {
protected:
    static PVEData& Missions() { return *Resources::FindAsset<PVEData>("PVEData"); }

    // A level that does not load stops the walk, because ASSERT_TRUE returns from this function.
    // An ASSERT inside a check leaves just that lambda, and the next level is still tried.
    static void ForEach(const std::function<void(LevelData&, const std::string& id)>& check) {
        for (const MissionLevel& entry : Missions().listOfLevels) {
            SCOPED_TRACE(entry.Id);
            auto level = LevelData::Load(entry.Id);
            ASSERT_TRUE(level);
            check(*level, entry.Id);
        }
    }
};

TEST_F(ShippedLevels, FitTheBoardAndTheEditor) {
    ForEach([](LevelData& level, const std::string& id) {
        EXPECT_LE(level.Balls, mostBalls);
        EXPECT_EQ(level.BonusBalls, 0);
        EXPECT_THAT(int(level.Waves.size()), AllOf(Ge(1), Le(mostWaves)));
        // The first wave may fill rows 0 to 11, a later one only row 0: an object at y = 1 passes
        // in the first wave and fails in the second.
        for (int rows = rowsBeforeThePlayer; const LevelWaveData& wave : level.Waves) {
            std::set<std::pair<int, int>> cells;
            for (const LevelObjectData& object : wave.objects) {
                SCOPED_TRACE(object.ToString());
                EXPECT_TRUE(missionKinds.contains(object.type));
                EXPECT_TRUE(object.x >= 0 && object.x < columns && object.y >= 0 && object.y < rows);
                EXPECT_TRUE(cells.emplace(object.x, object.y).second) << "the cell is taken";
                EXPECT_THAT(object.health, AllOf(Ge(IsBrick(object.type) ? 1 : 0), Le(mostLife)));
                EXPECT_THAT(object.rotation, testing::AnyOf(0, 90, 180, 270));
            }
            rows = 1;  // in every later wave
        }
        std::string file;
        Resources::ReadText("Levels/" + id, file);
        EXPECT_TRUE(LevelData::Serialize(level) == file) << "saving would change the file";
    });
}

TEST_F(ShippedLevels, HaveThreeRisingThresholds) {
    ForEach([](LevelData& level, const std::string&) {
        const std::vector<int>& scores = level.ScorePerRank;
        // Asserted rather than expected, since the lines below index up to scores[2].
        ASSERT_EQ(int(scores.size()), Campaign::mostStars);
        EXPECT_EQ(scores[0], level.ScoreForFirstRank());
        EXPECT_TRUE(0 < scores[0] && scores[0] < scores[1] && scores[1] < scores[2]);
        EXPECT_LE(scores[2], highestThreshold);
    });
}

TEST_F(ShippedLevels, ShowEachKindAloneAmongPlainBricksBeforeTheyMixIt) {
    std::set<ObjectType> met{ObjectType::Brick};
    ForEach([&](LevelData& level, const std::string&) {
        std::set<ObjectType> kinds;
        for (const LevelWaveData& wave : level.Waves)
            for (const LevelObjectData& object : wave.objects) kinds.insert(object.type);
        kinds.erase(ObjectType::Brick);
        // A level with skulls as its only special kind passes by its size of 1, and skulls are
        // then known. Skulls together with plus bonuses pass only if both came before. A level of
        // plain bricks passes because the empty set is included in any other. Both sets are
        // sorted, as includes requires.
        EXPECT_TRUE(kinds.size() == 1 || std::ranges::includes(met, kinds));
        met.merge(kinds);
    });
    EXPECT_EQ(met, missionKinds);
}

TEST_F(ShippedLevels, GiveARestAfterEachHardOne) {
    // Starts at 2 because each level is judged by the one before it: if level 5 is hard, level 6
    // must be easy. A hard last level has nothing after it to check.
    for (int number = 2; number <= Missions().LevelsCount(); ++number)
        if (Missions().GetDifficultyForLevel(number - 1) == LevelDifficutly::Hard) {
            EXPECT_EQ(Missions().GetDifficultyForLevel(number), LevelDifficutly::Easy) << number;
        }
}

TEST_F(ShippedLevels, ReachTheLastStarChestAndEveryLevelAchievement) {
    PVEChestRewardConfig chests;
    ASSERT_TRUE(FromJson(ReadFile(App::ContentFolder() + "/data/PvEChestRewards.json"), chests));
    // A dearer last chest could not be reached with all the stars there are, and a cheaper one
    // would leave stars that lead to no chest.
    EXPECT_EQ(chests.PvEChestRewards.back().StarAmount, Missions().TotalStarsAvailable());
    for (const auto& achievement : AchievementManager::Achievements())
        if (auto* forALevel = dynamic_cast<LevelAchievement*>(achievement.get())) {
            EXPECT_LE(forALevel->Condition, Missions().LevelsCount()) << achievement->Id;
        }
}

// How well it does is the business of trial_levels.
TEST_F(ShippedLevels, ArePlayedToTheirEndByTheBotWithoutAnError) {
    // Seeded once for the whole walk, so that a failing run can be repeated.
    SharedRandom::Seed(1);
    ForEach([](LevelData& level, const std::string&) { EXPECT_GT(BotGame::Play(level).score, 0); });
}
}  // namespace
