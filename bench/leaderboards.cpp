// The lists with 100,000 accounts who have all won, from the call to its answer. Each should take under 5 ms.
#include "protocol/functions/leaderboards.h"
#include <benchmark/benchmark.h>
#include "base/random.h"
#include "server/social/friendship.h"
#include "server/social/leaderboards.h"
#include "server/storage/database.h"
#include "testing/test_server.h"

namespace {
constexpr int accountCount = 100'000, friendCount = 500;

// Four in ten have one win, and the sums of the others reach far up. The player is the last of those four.
struct Crowd {
    TestServer server;
    TestPlayer player{server};

    Crowd() {
        server.WithAccount(player.id, [&](Account& own) {
            Random random(1);
            for (int row = 2; row <= accountCount; ++row) {
                own.Db().Run("INSERT INTO accounts (row, id, created_at) VALUES (?, ?, 0)", row, ToText(row));
                int wins = random.Next(10) < 4 ? 1 : random.Next(2, 2 + random.Next(1, 20'000));
                CountForLeaderboards(own.Other(row), 100 * wins, server.Now());
                if (row % (accountCount / friendCount) == 0) MakeDirectFriends(own, own.Other(row));
            }
            CountForLeaderboards(own, 100, server.Now());
        });
    }
};

Crowd& TheCrowd() {
    static Crowd crowd;
    return crowd;
}

template <class Call>
void List(benchmark::State& state) {
    Crowd& crowd = TheCrowd();
    for (auto _ : state)
        if (!crowd.player.Try(Call{}).result) state.SkipWithError("No list");
}
BENCHMARK(List<direct::GetLeaderboard>)->Unit(benchmark::kMillisecond);
BENCHMARK(List<direct::GetLeaderboardAroundPlayer>)->Unit(benchmark::kMillisecond);
BENCHMARK(List<direct::GetFriendLeaderboard>)->Unit(benchmark::kMillisecond);
BENCHMARK(List<direct::GetFriendLeaderboardAroundPlayer>)->Unit(benchmark::kMillisecond);

// A week later he must still be the last of all.
void PreviousSeason(benchmark::State& state) {
    Crowd& crowd = TheCrowd();
    crowd.server.Skip(7 * 24 * 3600);
    TestPlayer player(crowd.server, crowd.player.deviceId);
    for (auto _ : state)
        if (player.Call(direct::GetLeaderboardAroundPlayer{{.Version = 0}}).Leaderboard.back().Position !=
            accountCount - 1)
            state.SkipWithError("The turn has lost players");
}
BENCHMARK(PreviousSeason)->Iterations(100)->Unit(benchmark::kMillisecond);
}  // namespace
