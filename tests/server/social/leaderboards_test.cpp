/*
 * Tests the weekly leaderboards: what counts, how places are ordered and cut into stretches, the
 * friends' board, and the change of seasons. Most wins are booked straight into an account through
 * Win, and the boards are then read through the players' calls as lines of place, id and coins.
 * Places count from 0, and among equal sums the one who reached it first stands higher.
 */
#include "protocol/functions/leaderboards.h"
#include "base/date_conversions.h"
#include "base/random.h"
#include "server/social/leaderboards.h"
#include "tests/server/social/social_test.h"

namespace {
class Boards : public SocialTest {
protected:
    // Call is the request to send; the four boards take the same query, so one reader serves for
    // them.
    template <class Call>
    static LeaderboardResult Read(TestPlayer& player, int count = 50, std::optional<int> version = {}) {
        return player.Call(Call{{.MaxResultsCount = count, .Version = version}});
    }
    static std::string Line(int position, const std::string& id, int coins) {
        return Concat(position, " ", id, " ", coins);
    }
    static Ids Lines(const LeaderboardResult& result) {
        Ids lines;
        for (const auto& entry : result.Leaderboard)
            lines.push_back(Line(entry.Position, entry.PlayFabId, entry.StatValue));
        return lines;
    }
    // Books the coins without playing a match, dated by the server's clock, which decides the
    // season.
    void Win(TestPlayer& player, int coins) {
        server.WithAccount(player.id,
                           [&](Account& account) { CountForLeaderboards(account, coins, server.Now()); });
    }
    // Goes to the season's end and on by the given seconds; a negative number stops short of it.
    // NextReset is turned into milliseconds, hence the division.
    void SkipToTurn(double seconds) {
        server.Skip(double(ToTimestamp(*Read<direct::GetLeaderboard>(ada).NextReset) - server.Now()) / 1000 +
                    seconds);
    }
};

TEST_F(Boards, OnlyAWinCountsAndOnlyOnce) {
    // The win comes last, so the check at the head of each round shows that the loss and the draw
    // before it left the board empty.
    for (MatchResult result : {MatchResult::Lose, MatchResult::Draw, MatchResult::Win}) {
        EXPECT_THAT(Lines(Read<direct::GetLeaderboard>(ada)), IsEmpty());
        auto log = ada.Call(cloud::StartGame{"arena_1", {}, {.Id = "BOT"}}).GameLog.value();
        // The second call reports the same match again and must add nothing.
        for (int i = 0; i < 2; ++i) ada.Call(cloud::EndGame{log.StartTimeEpoch, int(result)});
    }
    EXPECT_THAT(Lines(Read<direct::GetLeaderboard>(bob)),
                ElementsAre(Line(0, ada.id, InfoOf(ada).Statistics["SoftCurrencyWon"])));
}

TEST_F(Boards, EveryStretchAgreesWithAPlainSort) {
    std::vector<TestPlayer> players;
    for (int i = 0; i < 60; ++i) players.emplace_back(server);
    std::vector<std::pair<std::string, int>> board;
    // A fixed seed, so that a failure can be repeated.
    Random random(3);
    for (int i = 0; i < 150; ++i) {
        TestPlayer& winner = players[size_t(random.Next(60))];
        int coins = 100 * random.Next(1, 3);
        Win(winner, coins);
        auto old = std::ranges::find(board, winner.id, &std::pair<std::string, int>::first);
        // A winner leaves his old place and joins the end with his new sum. The stable sort below
        // then keeps equal sums in the order in which they were reached.
        if (old != board.end()) coins += old->second, board.erase(old);
        board.emplace_back(winner.id, coins);
    }
    std::ranges::stable_sort(board, std::greater(), &std::pair<std::string, int>::second);
    int size = int(board.size());
    // With 50 or fewer the first reading would show the whole board and not test the cut.
    ASSERT_GT(size, 50);
    // Holds the board by reference, so it also sees the line for ada added at the end.
    auto stretch = [&](int first, int count) {
        Ids lines;
        for (int i = first; i < first + count; ++i)
            lines.push_back(Line(i, board[size_t(i)].first, board[size_t(i)].second));
        return lines;
    };

    EXPECT_EQ(Lines(Read<direct::GetLeaderboard>(ada)), stretch(0, 50));
    for (int place = 0; place < size; ++place) {
        TestPlayer& player = *std::ranges::find(players, board[size_t(place)].first, &TestPlayer::id);
        // The stretch begins five places above the player and is moved to fit the board. With 58
        // on it, place 2 gets 0 to 9 and place 57 gets 48 to 57.
        EXPECT_EQ(Lines(Read<direct::GetLeaderboardAroundPlayer>(player, 10)),
                  stretch(std::clamp(place - 5, 0, size - 10), 10));
        EXPECT_EQ(Lines(Read<direct::GetLeaderboardAroundPlayer>(player, 1)), stretch(place, 1));
    }
    // Ada has won nothing, so she is shown after the last winner with 0 coins.
    board.emplace_back(ada.id, 0);
    EXPECT_EQ(Lines(Read<direct::GetLeaderboardAroundPlayer>(ada, 10)), stretch(size - 9, 10));
}

TEST_F(Boards, TheFriendsBoardHoldsAllFriendsAndNoStranger) {
    TestPlayer idle(server);
    Befriend(server, ada, bob);
    Befriend(server, ada, idle);
    Win(eve, 900);
    Win(bob, 100);
    // Friends without a win are listed with 0, and so is the reader; eve's 900 must not show.
    EXPECT_THAT(Lines(Read<direct::GetFriendLeaderboard>(ada)),
                ElementsAre(Line(0, bob.id, 100), Line(1, idle.id, 0), Line(2, ada.id, 0)));
    // Equal to bob but later, so she stays behind him.
    Win(ada, 100);
    EXPECT_THAT(Lines(Read<direct::GetFriendLeaderboard>(ada, 1)), ElementsAre(Line(0, bob.id, 100)));
    // Even in a stretch of one, the place is that on the whole friends' board.
    EXPECT_THAT(Lines(Read<direct::GetFriendLeaderboardAroundPlayer>(ada, 1)),
                ElementsAre(Line(1, ada.id, 100)));
}

TEST_F(Boards, SeasonsTurnOnMondayAlsoWhileTheServerIsOff) {
    // The last millisecond of season 0; the next win falls in season 1 and starts from nothing, 30
    // and not 130.
    SkipToTurn(-0.001);
    Win(ada, 100);
    EXPECT_EQ(Read<direct::GetLeaderboard>(ada).Version, 0);
    server.Skip(0.001);
    constexpr int64_t aMonday = 1'704'067'200'000;  // 1 January 2024
    // Seasons turn at midnight UTC, a whole number of weeks from a known Monday.
    EXPECT_EQ((server.Now() - aMonday) % int64_t(7 * day * 1000), 0);
    Win(ada, 30);
    EXPECT_THAT(Lines(Read<direct::GetLeaderboard>(bob)), ElementsAre(Line(0, ada.id, 30)));
    EXPECT_THAT(Lines(Read<direct::GetLeaderboard>(bob, 50, 0)), ElementsAre(Line(0, ada.id, 100)));

    server.Kill();
    // Fifteen days from a Monday's start pass two more Mondays, so season 1 becomes 3, and season
    // 1 must still be readable.
    server.Skip(15 * day);
    server.Restart();
    // The same device id leads back to ada's account.
    TestPlayer again(server, ada.deviceId);
    EXPECT_EQ(Read<direct::GetFriendLeaderboard>(again).Version, 3);
    EXPECT_THAT(Lines(Read<direct::GetFriendLeaderboard>(again, 50, 1)), ElementsAre(Line(0, ada.id, 30)));
}

TEST_F(Boards, NoOtherStatisticCountOrVersionIsAnswered) {
    // Each query is wrong in one field only. Version 1 is refused because the board is still in
    // season 0.
    LeaderboardQuery wrong[] = {{.StatisticName = "Last_Login"},
                                {.MaxResultsCount = 0},
                                {.MaxResultsCount = 51},
                                {.Version = -1},
                                {.Version = 1}};
    for (const auto& query : wrong)
        EXPECT_EQ(ada.ErrorOf(direct::GetLeaderboard{query}), ErrorCode::InvalidArguments) << ToJson(query);
}
}  // namespace
