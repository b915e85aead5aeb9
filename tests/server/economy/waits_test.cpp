/*
 * Moves the server's clock by days in both directions and checks that waits, quests, promotions
 * and the order of games come out as they would by a right clock. A test begins something at one
 * time, shifts the clock, logs the player in again and then looks at his records or tries to
 * claim. The login comes before these checks, so they see the records as it leaves them.
 */
#include "protocol/functions/missions.h"
#include "protocol/functions/quests.h"
#include "protocol/functions/shop.h"
#include "tests/server/economy/economy_test.h"

using namespace cloud;

namespace {
using ServerWaits = EconomyTest;
}

// A clock was a month ahead for an evening, and is right again when he comes back.
TEST_F(ServerWaits, BegunByAWrongClockLastNoLongerThanAnyOther) {
    const LootboxConfig& chests = config.LootboxConfigs;
    auto openingTime = [&](const std::string& kind) {
        return double(FindById(config.Lootboxes.Lootboxes, kind)->OpeningTimeInSeconds);
    };
    server.Skip(30 * day);
    Store("ChestSlotsData", std::vector<ChestSlotData>{{0, "Chest_Silver", 1}});
    Store("BrickChestData", BrickChestData{chests.BrickChestTarget});
    player.Call(StartOpeningSlotChest{0});
    player.Call(ClaimBrickChest{});
    // Claims until refused, so that no chest in stock hides the wait. The lives below are used up
    // for the same reason.
    while (player.Call(ClaimFreeChest{}).Status == 0) {
    }
    while (player.Call(StartPVEGame{}).Status == 0) {
    }
    const int64_t questStart = player.Call(GetNewDailyQuest{}).Quest->StartedAtEpoch;
    player.Call(UpdatePromotionLog{{{"starter_pack", std::to_string(server.Now())}}});
    server.Skip(-30 * day);
    player.Call(direct::LoginWithDeviceId{player.deviceId});

    // The start was logged a month ahead and has been pulled back to the present.
    EXPECT_EQ(Stored<std::vector<PromotionLog>>("PromotionLogs").at(0).LastStartedAt,
              std::to_string(server.Now()));
    struct Wait {
        const char* of;
        double seconds;
        std::function<bool()> isOver;
    } waits[] = {{"a life", double(config.GameConfigs.LifeCurrencyReffillRateSeconds),
                  [&] { return player.Call(StartPVEGame{}).Status == 0; }},
                 {"the free chest", openingTime(chests.FreeChestId),
                  [&] { return player.Call(ClaimFreeChest{}).Status == 0; }},
                 {"a slot's chest", openingTime("Chest_Silver"),
                  [&] { return player.Call(ClaimSlotChest{0}).Status == 0; }},
                 {"the brick chest", day,
                  [&] {
                      // Progress counts again once the wait is over, so it takes a game to show
                      // it.
                      Play(MatchResult::Lose, 10);
                      return Stored<BrickChestData>("BrickChestData").Progress > 0;
                  }},
                 {"the quest", 20 * 3600.0, [&] {
                      // A new quest must have begun at this very moment; the old one would come
                      // back with its own start.
                      const int64_t start = player.Call(GetNewDailyQuest{}).Quest->StartedAtEpoch;
                      return start == server.Now() && start != questStart;
                  }}};
    // The loop can only move time forward, so the shortest wait comes first and each Skip adds the
    // difference: waits of 600 and 3600 seconds give skips of 600 and 3000.
    std::ranges::stable_sort(waits, {}, &Wait::seconds);
    for (double passed = 0; const Wait& wait : waits) {
        server.Skip(wait.seconds - passed);
        passed = wait.seconds;
        EXPECT_TRUE(wait.isOver()) << wait.of;
    }
}

// As an empty battery leaves it: years behind, until somebody sets it.
TEST_F(ServerWaits, AreLeftAloneByAClockThatIsKnownToBeWrong) {
    player.Call(GetNewDailyQuest{});
    Play(MatchResult::Win, 5);
    player.Call(UpdatePromotionLog{{{"starter_pack", std::to_string(server.Now())}}});
    // Has no promotion log yet, and so shows whether a new one is written while the clock is
    // wrong.
    TestPlayer newcomer(server);
    const std::string before = ToJson(InfoOf(player).ReadOnlyData);

    server.SetClock(-10'000 * day);
    player.Call(direct::LoginWithDeviceId{player.deviceId});
    newcomer.Call(UpdatePromotionLog{{{"starter_pack", std::to_string(server.Now())}}});
    server.SetClock(0);
    player.Call(direct::LoginWithDeviceId{player.deviceId});
    EXPECT_EQ(ToJson(InfoOf(player).ReadOnlyData), before);
    EXPECT_FALSE(InfoOf(newcomer).ReadOnlyData.contains("PromotionLogs")) << "or it would be over by now";
}

TEST_F(ServerWaits, DuelsAfterAWrongClockHaveTheRightTime) {
    TestPlayer rival(server);
    Store("DailyQuest", DailyQuest{{{"PlayXTimes", 0, 9}}, {{1, 10, "SC"}}, server.Now(), 24});
    server.Skip(30 * day);
    Play(MatchResult::Lose);
    server.Skip(-30 * day);
    player.Call(direct::LoginWithDeviceId{player.deviceId});

    server.Skip(60);
    Play(MatchResult::Win);
    // The loss, played a month after the quest began, doesn't count towards it; the win does.
    EXPECT_EQ(Stored<DailyQuest>("DailyQuest").Subquests[0].Progress, 1);
    // Uncorrected, the end of the first game would lie almost 30 days after that of the second.
    EXPECT_TRUE(
        std::ranges::is_sorted(Stored<std::vector<GameLog>>("GameQueue"), {}, &GameLog::EndTimeEpoch));

    EndGame left{.MatchResult = int(MatchResult::Lose), .IsUndecided = true};
    left.StartTimeEpoch =
        player.Call(StartGame{"arena_1", {}, {.Id = rival.id}}).GameLog.value().StartTimeEpoch;
    server.Skip(60);
    server.Restart();
    EXPECT_EQ(player.Call(left).GameLog->MatchResult, MatchResult::Draw);
}
