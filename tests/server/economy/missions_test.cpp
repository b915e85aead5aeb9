/*
 * Tests the missions against the server: lives that come back with time, revives, stars, star
 * chests and power-ups. A win is reported in two steps, since an attempt has to be started, which
 * takes a life, before its stars are accepted. Refused calls are checked with their status and
 * must leave the account as it was.
 */
#include "protocol/functions/missions.h"
#include "base/log.h"
#include "base/log_event.h"
#include "protocol/config/campaign.h"
#include "tests/server/economy/economy_test.h"

using namespace cloud;

namespace {
class ServerMissions : public EconomyTest {
protected:
    // The two numbers below are read through this reference, so it has to be declared before them.
    const GameConfig& game = config.GameConfigs;
    int limit = game.LifeCurrencyLimit;
    int period = game.LifeCurrencyReffillRateSeconds;

    void SetUp() override {
        // Three bare levels in a known order, so the tests don't depend on the levels of the real
        // game.
        Reconfigure("Levels", std::vector<MissionLevel>{{"Level1"}, {"Level2"}, {"Level3"}});
    }
    UpdatePVEProgress::Response Win(const char* level, int stars) {
        player.Call(StartPVEGame{});
        return player.Call(UpdatePVEProgress{level, stars});
    }
};
}  // namespace

TEST_F(ServerMissions, LivesComeBackByTheClock) {
    int64_t began = server.Now();
    // Uses up all lives, one each second. The time noted stays that of the first one, because the
    // wait for a new life began then and isn't restarted by the next.
    for (int left = limit - 1; left >= 0; --left) {
        auto start = player.Call(StartPVEGame{});
        EXPECT_EQ(start.CurrentLives, left);
        EXPECT_EQ(start.LifeCurrencyData.value().LastUsedLife, began);
        server.Skip(1);
    }
    // The loop took as many seconds as there are lives, so this stops one millisecond before the
    // first one is due.
    server.Skip(period - limit - 0.001);
    ExpectRefused(StartPVEGame{}, 1);
    // Now exactly two periods have passed since the beginning, so two lives are due. Buying none
    // is refused, but tells the current numbers.
    server.Skip(period + 0.001);
    auto refusal = player.Call(BuyExtraLife{0});
    EXPECT_EQ(refusal.LivesAfterTransaction, 2);
    EXPECT_EQ(refusal.HardCurrencyAfterTransaction, Bucks());
    EXPECT_EQ(InfoOf(player).Balances["LC"], 0);  // the game adds what is due

    server.Skip(10);
    auto start = player.Call(StartPVEGame{});
    EXPECT_EQ(start.CurrentLives, 1);
    // One of the two lives is used, and the clock moves on by two whole periods only. The 10
    // seconds since then still count for the next life.
    EXPECT_EQ(start.LifeCurrencyData->LastUsedLife, began + 2 * period * 1000);
    // Far more time than is needed to fill up. Lives stop at the limit, the rest of the time is
    // dropped, and the wait starts anew with this attempt.
    server.Skip(100.5 * period);
    start = player.Call(StartPVEGame{});
    EXPECT_EQ(start.CurrentLives, limit - 1);
    EXPECT_EQ(start.LifeCurrencyData->LastUsedLife, server.Now());
}

TEST_F(ServerMissions, OnlyMissingLivesAreSold) {
    for (int i = 0; i < 3; ++i) player.Call(StartPVEGame{});
    server.Skip(period);
    SetBalance("HC", most);
    // Three were used and one came back, so two are missing and 3 is one too many. The largest int
    // would overflow if it were simply added to the lives.
    for (int amount : {-1, 0, 3, most}) ExpectRefused(BuyExtraLife{amount}, 1);
    SetBalance("HC", 2 * game.LifeCurrencyHCCost - 1);
    ExpectRefused(BuyExtraLife{2}, 1);
    SetBalance("HC", 2 * game.LifeCurrencyHCCost);
    EXPECT_EQ(player.Call(BuyExtraLife{2}).LivesAfterTransaction, limit);
    EXPECT_EQ(Bucks(), 0);
}

TEST_F(ServerMissions, EachReviveOfAnAttemptCostsTheNextPrice) {
    SetBalance("HC", 1000);
    ExpectRefused(ReviveRequest{}, -1);
    player.Call(StartPVEGame{});
    int bucks = 1000;
    // Each further revive takes the next price in the list.
    for (int cost : game.ReviveCost)
        EXPECT_EQ(player.Call(ReviveRequest{}).HardCurrencyAfterBought, bucks -= cost);
    server.Restart();
    // The restart must not forget how many were bought. Past the end of the list the last price
    // stays.
    EXPECT_EQ(player.Call(ReviveRequest{}).HardCurrencyAfterBought, bucks - game.ReviveCost.back());

    // Enough for the first price but not for the last, so it suffices only once a new attempt has
    // begun.
    SetBalance("HC", game.ReviveCost.front());
    ExpectRefused(ReviveRequest{}, -1);
    player.Call(StartPVEGame{});
    EXPECT_EQ(player.Call(ReviveRequest{}).Status, 0);
}

TEST_F(ServerMissions, AWinPaysItsNewStarsAndGivesTheLifeBack) {
    ExpectRefused(UpdatePVEProgress{"Level1", 1}, 1);
    player.Call(StartPVEGame{});
    // A level whose predecessor isn't won, an unknown one, and stars outside 1 to 3. None of them
    // ends the attempt, which the win below still needs.
    for (const UpdatePVEProgress& wrong :
         {UpdatePVEProgress{"Level2", 1}, {"Level9", 1}, {"Level1", 0}, {"Level1", 4}})
        ExpectRefused(wrong, 1);

    int coins = Coins();
    auto win = player.Call(UpdatePVEProgress{"Level1", 1, true});
    EXPECT_EQ(win.Reward, game.PVERewards[0]);
    EXPECT_EQ(win.LivesAmount, limit);
    ExpectRefused(UpdatePVEProgress{"Level1", 3}, 1);  // the attempt is over
    // These stars are already booked, so a repeat is accepted with status 0 but pays nothing.
    ExpectRefused(UpdatePVEProgress{"Level1", 1}, 0);

    player.Call(StartPVEGame{});
    ExpectRefused(UpdatePVEProgress{"Level1", 1}, 0);  // a late repeat takes nothing from this attempt
    // The life is back by time already, so the one returned for the win must not lift the number
    // above the limit.
    server.Skip(period);
    win = player.Call(UpdatePVEProgress{"Level1", 3});
    // The level had one star, so three stars pay only for the second and third.
    EXPECT_EQ(win.Reward, game.PVERewards[1] + game.PVERewards[2]);
    EXPECT_EQ(win.LivesAmount, limit);
    EXPECT_EQ(Coins(), coins + game.PVERewards[0] + win.Reward);
    EXPECT_EQ(Win("Level2", 2).Status, 0);
    EXPECT_EQ(Statistic("MissionStars"), 5);
    EXPECT_EQ(InfoOf(player).ReadOnlyData["PVEProgressStatus"],
              R"({"Level1":{"StarAmount":3},"Level2":{"StarAmount":2}})");
}

TEST_F(ServerMissions, AStarChestOpensOnceAsItIsConfigured) {
    // The chest and the number named here differ from the configured ones; the server has to go by
    // its own, which is silver.
    ClaimPVEChest claim{"StarChest_1", "Chest_Diamond", 5};
    Win("Level1", 3);
    Win("Level2", 2);
    // Five stars are one too few; the third star in the second level makes six.
    ExpectRefused(claim, -1);
    Win("Level2", 3);
    ExpectRefused(ClaimPVEChest{"StarChest_0"}, -1);
    auto opened = player.Call(claim);
    EXPECT_EQ(opened.LootBoxID, "Chest_Silver");
    EXPECT_LT(opened.Reward.value().SoftCurrency, 500);
    ASSERT_EQ(opened.ClaimStatus.size(), config.PvEChestRewards.PvEChestRewards.size());
    EXPECT_TRUE(opened.ClaimStatus[0].isClaimed);
    EXPECT_FALSE(opened.ClaimStatus[1].isClaimed);
    EXPECT_EQ(InfoOf(player).ReadOnlyData["PVEChestClaimStatus"], ToJson(opened.ClaimStatus));
    ExpectRefused(claim, -1);
}

TEST_F(ServerMissions, OnlyAnOwnedPowerUpOrBoosterIsUsed) {
    for (const char* id : {"PowerUp_StepBack", "Booster_CreateBombs"}) {
        Give(id, 1);
        EXPECT_EQ(player.Call(UsePowerUp{id}).SkillId, id);
        ExpectRefused(UsePowerUp{id}, 1);
    }
    for (const char* id : {"Ball_White", "felisko", "Nothing"}) ExpectRefused(UsePowerUp{id}, 1);
    // Used-up items leave no entry with zero uses behind.
    EXPECT_EQ(InfoOf(player).Inventory.size(), 2u);
}

TEST_F(ServerMissions, UnknownLevelsDontFillTheLog) {
    size_t written = 0;
    Referable listener;
    onLogLine.Add(&listener, [&](const LogLine& line) { written += line.text.size(); });
    // Twenty names of 4000 characters make 80'000. Something has to be logged, but in all less
    // than a single one of these names.
    for (int i = 0; i < 20; ++i) ExpectRefused(UpdatePVEProgress{std::string(4000, 'x'), 1}, 1);
    EXPECT_GT(written, 0u);
    EXPECT_LT(written, 4000u);
}
