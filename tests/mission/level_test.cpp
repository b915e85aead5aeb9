/*
 * Takes level data through reading and writing, lets a bot play two small missions to their end
 * and feeds results to an automated run. The JSON cases compare a level with the copy read back
 * from its own text. Bot and run use static state, so the bot must leave automation off and time
 * at its normal scale, and the run is disposed of by hand.
 */
#include <gmock/gmock.h>
#include "match/aiming/auto_test_data.h"
#include "match/level_data.h"
#include "testing/mission_bot.h"
#include "tests/engine/engine_test.h"

namespace {
using testing::ElementsAre;
using testing::HasSubstr;
using Levels = EngineTest;

TEST_F(Levels, AreReadWithDefaultsAndWrittenWithoutEmptyWavesAtTheEnd) {
    auto empty = LevelData::Deserialize(R"({"Waves": [{}], "Unknown": 3})");
    EXPECT_EQ(empty->Balls, 1);
    EXPECT_THAT(empty->ScorePerRank, ElementsAre(1000, 4600, 9000));
    // Trimming stops at one wave: a level whose single wave is empty keeps it.
    EXPECT_EQ(LevelData::Deserialize(LevelData::Serialize(*empty))->Waves.size(), 1u);

    auto level = LevelData::Deserialize(R"({"Balls": 5, "BonusBalls": 3, "Waves": [
        {"objects": [{"type": 1, "x": 3, "health": 10}, {"type": 7}, {}], "instantSkip": true}, {},
        {"objects": [{"type": 99}, {"type": 16, "rotation": 90}]}, {}, {}]})");
    std::string text = LevelData::Serialize(*level);
    EXPECT_THAT(text, HasSubstr(R"("type":16)"));
    auto again = LevelData::Deserialize(text);
    // Of five waves the last two are empty and go. The second is empty too but stays, as it holds
    // the third in its place.
    ASSERT_EQ(again->Waves.size(), 3u);
    EXPECT_EQ(level->Waves.size(), 3u);
    EXPECT_TRUE(again->Waves[0].instantSkip);
    EXPECT_EQ(again->Waves[0].objects[0].ToString(), "Brick, 3, 0, 10, 0");
    EXPECT_EQ(again->Waves[0].objects[2].type, ObjectType::Empty);
    EXPECT_EQ(again->Waves[2].objects[0].ToString(), "99, 0, 0, 0, 0");
    EXPECT_EQ(again->BallsWithBonus(), 8);
    EXPECT_EQ(again->ScoreForFirstRank(), 200);
}

TEST_F(Levels, TheBotWinsAnEasyOneAndLosesAHopelessOneAndLeavesNoTrace) {
    BotGame game = BotGame::Play(
        {.Waves = {{std::vector<LevelObjectData>{
             {ObjectType::Brick, 3, 2, 2}, {ObjectType::BombBrick, 4, 2, 2}, {ObjectType::Brick, 5, 2, 2}}}},
         .Balls = 40});
    EXPECT_TRUE(game.isWon);
    EXPECT_GE(game.stars, 1);

    game = BotGame::Play({.Waves = {{{{ObjectType::Brick, 0, 9, 999}}}}});
    EXPECT_FALSE(game.isWon);
    EXPECT_EQ(game.turns, 3) << "from row 10 to row 13";
    EXPECT_FALSE(AutoTestData::Active());
    EXPECT_EQ(Time::Scale(), 1);
}

TEST_F(Levels, AnAutomatedRunReportsItsGames) {
    AutoTestData::Init();
    AutoTestData& run = *AutoTestData::instance;
    run.MaxGames = 4;
    for (int score : {100, 250, 400}) EXPECT_TRUE(run.Add(score, 1, true, 5));
    // Add() answers whether the run goes on: the fourth game reaches MaxGames.
    EXPECT_FALSE(run.Add(0, 0, false, 9));
    // The score average covers the wins, (100 + 250 + 400) / 3 = 250, while the ranks include the
    // loss: (1 + 1 + 1 + 0) / 4 = 0.75.
    for (const char* line : {"Played games: 4 \n", "% of winnings : 75 \n",
                             "ScoreWins(min,max,avg): 100 400 250)\n", "RankAll(min,max,avg): 0 1 0.75\n"})
        EXPECT_THAT(run.ToString(), HasSubstr(line));
    AutoTestData::Dispose();
}
}  // namespace
