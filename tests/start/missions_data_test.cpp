/*
 * Feeds the shared missions asset with made-up levels, stars and chest claims and checks the
 * answers it derives from them. The tests work on the single asset that Data() finds, so what one
 * call changes is what the following calls see. The second test spoils it on purpose and expects a
 * reload to fill it again from the profile and the config.
 */
#include "config/init_data.h"
#include "engine/scenes/resources.h"
#include "pve/pve_data.h"
#include "tests/start/start_test.h"

class MissionsData : public StartTest {
protected:
    static PVEData& Data() { return *Resources::FindAsset<PVEData>("PVEData"); }
};

TEST_F(MissionsData, FollowsTheStarsOfItsLevels) {
    PVEData& data = Data();
    data.listOfLevels = {{"a", LevelDifficutly::Hard}, {"b"}, {"c"}, {"d"}, {"e"}};
    auto unlocked = [&] {
        std::string levels;
        for (int level = 0; level <= 6; ++level) levels += data.LevelUnlocked(level) ? "o" : "-";
        return levels;
    };
    data.Initialize({}, {{"gone", {2}}});
    EXPECT_EQ(unlocked(), "oo-----");
    EXPECT_EQ(data.FindLatestMission(), 1);

    data.UpdateLevel("a", 3);
    data.UpdateLevel("e", 1);
    data.UpdateLevel("", 3);
    EXPECT_EQ(unlocked(), "ooo-o--");
    EXPECT_EQ(data.FindLatestMission(), 2);
    // The sum is 2 for "gone", 3 for "a" and 1 for "e": stars of a level that is not listed still
    // count, and the update with an empty id adds none.
    EXPECT_EQ(data.StarCount(), 6);
    EXPECT_EQ(data.LevelRewardAvailable(1), 0);
    EXPECT_EQ(data.LevelRewardAvailable(5), data.LevelRewardMax(5) - data.LevelReward(5, 1));
    EXPECT_EQ(data.StarsEarned(0) + data.StarsEarned(6), 0);
    EXPECT_EQ(data.GetLevelIdByLevel(0) + data.GetLevelIdByLevel(6), "a");
    EXPECT_EQ(data.GetDifficultyForLevel(0), LevelDifficutly::Hard);
    // Packs two answers into one number: "c" is 3 and the unlisted "gone" is 0, so 3 * 10 + 0 is
    // 30.
    EXPECT_EQ(data.GetLevelNumberByLevelID("c") * 10 + data.GetLevelNumberByLevelID("gone"), 30);

    data.Initialize({{"x", true}, {"y", false}}, {});
    EXPECT_EQ(data.GetEarliestUnclaimedPVEChestIndex(), 1);
    data.UpdateClaimList({{"x", true}});
    // With every chest claimed there is no index to give, hence -1.
    EXPECT_EQ(data.GetEarliestUnclaimedPVEChestIndex(), -1);
}

TEST_F(MissionsData, IsTheProfilesAgainAfterEveryStart) {
    StartInMenu();
    Data().UpdateLevel("a", 3);
    Data().UpdateClaimList({});
    Reload();
    EXPECT_EQ(Data().StarCount(), 0);
    EXPECT_EQ(Data().PVEChestClaimStatus.size(),
              Resources::FindAsset<InitData>("InitData")->PvEChestRewards.PvEChestRewards.size());
    EXPECT_EQ(Data().GetEarliestUnclaimedPVEChestIndex(), 0);
}
