/*
 * Gives each economy test a server on its own copy of the game's data, one player, and the same
 * data loaded for comparison. Some helpers play through calls as a game would, others write
 * straight into the account to set up a state that would take long to reach. What is read back
 * comes from the server each time, so a test has to keep a value from before a call if it wants
 * the difference.
 */
#pragma once
#include <filesystem>
#include "base/file.h"
#include "protocol/functions/chests.h"
#include "protocol/functions/duels.h"
#include "server/economy/economy_config.h"
#include "testing/record_of.h"
#include "testing/temporary_folder.h"
#include "tests/server/server_test.h"

inline constexpr int most = std::numeric_limits<int>::max();

// A new player on a server whose clock stands until it is skipped. The server has a copy of the game's data.
class EconomyTest : public testing::Test {
protected:
    // The order of these members matters. The folder has to exist before Prepare fills it for the
    // server, the configuration reads that copy, and the player needs the running server. They go
    // in reverse order, so the folder outlasts the server.
    TemporaryFolder content;
    TestServer server{Prepare()};
    Configuration config{content.path + "/data"};
    TestPlayer player{server};

    // Changes a file of the data, and restarts the server.
    template <class Record>
    void Reconfigure(const std::string& file, const Record& record) {
        // The fixture's own configuration isn't loaded again and still holds the figures from
        // before.
        WriteFile(content.path + "/data/" + file + ".json", ToJson(record));
        server.Restart();
    }

    template <class Record>
    Record Stored(const std::string& key) {
        return RecordOf<Record>(InfoOf(player), key);
    }
    int Coins() { return InfoOf(player).Balances["SC"]; }
    int Bucks() { return InfoOf(player).Balances["HC"]; }
    int Statistic(const std::string& name) { return InfoOf(player).Statistics[name]; }
    // An item without an entry counts as 0. Ask only for items with a number of uses, since that
    // number is read without a check.
    int Count(const std::string& itemId) {
        for (const ItemInstance& item : InfoOf(player).Inventory)
            if (item.ItemId == itemId) return *item.RemainingUses;
        return 0;
    }

    void SetBalance(const char* currency, int amount) {
        server.WithAccount(player.id, [&](Account& account) {
            // Spends all there is first, so the balance is exact: from 70 to 10 it takes 70 and
            // adds 10. A failed assertion leaves only this lambda, not the test.
            ASSERT_TRUE(account.Spend(currency, account.Balance(currency)));
            account.AddBalance(currency, amount);
        });
    }
    void Give(const char* itemId, int count) {
        server.WithAccount(player.id, [&](Account& account) { account.AddItem(itemId, count); });
    }
    template <class Record>
    void Store(const char* key, const Record& record) {
        server.WithAccount(player.id, [&](Account& account) { account.SetRecord(key, record); });
    }

    // If the start is refused there is no log, and value() throws instead of handing on a wrong
    // time.
    int64_t Start(const std::string& arena = "arena_1", const std::string& ball = "Ball_White") {
        return player.Call(cloud::StartGame{arena, {.BallId = ball}, {.Id = "BOT"}})
            .GameLog.value()
            .StartTimeEpoch;
    }
    // Only builds the report and sends nothing, so a table can hold one with the start 0 and fill
    // it in later.
    static cloud::EndGame End(int64_t start, MatchResult result, int bricks = 0) {
        return {start, int(result), {{"BricksDestroyed", bricks}}};
    }
    cloud::EndGame::Response Play(MatchResult result, int bricks = 0, const std::string& arena = "arena_1",
                                  const std::string& ball = "Ball_White") {
        return player.Call(End(Start(arena, ball), result, bricks));
    }

    // A function is refused with that Status, a direct call with an error. Neither changes the books.
    template <class Call>
    void ExpectRefused(const Call& call, int status = 2) {
        SCOPED_TRACE(Call::name + ToJson(call));
        std::string before = ToJson(InfoOf(player));
        // Chosen at compile time by whether the response has a Status. The expected status plays
        // no part for a call without one.
        if constexpr (requires { Call::Response::Status; })
            EXPECT_EQ(player.Call(call).Status, status);
        else
            EXPECT_EQ(player.ErrorOf(call), ErrorCode::InvalidArguments);
        EXPECT_EQ(ToJson(InfoOf(player)), before);
    }

private:
    TestServer::Options Prepare() {
        std::filesystem::copy(BesideProgram("content/data/"), content.path + "/data");
        return {.contentFolder = content.path};
    }
};
