// The rules that hold for every call.
#include "server/backend/calls.h"
#include <sys/resource.h>
#include <csignal>
#include "backend/line/server_route.h"
#include "protocol/wire/messages.h"
#include "tests/server/server_test.h"

namespace {
// Gives tokens to another player and tells him so, and then ends as it is asked to.
struct Gift {
    // The name under which the call travels. The tests that write their own requests use it too.
    static constexpr const char* name = "TestGift";
    std::string To;
    int Amount = 1;
    // Without a value the call succeeds. The endings Give knows are "refusal", "failure" and
    // "status"; any other text changes nothing.
    std::optional<std::string> Ending = {};
    // Boost.Describe sees just the members that are listed here, so a new one has to be added to
    // the list as well.
    BOOST_DESCRIBE_CLASS(Gift, (), (To, Amount, Ending), (), ())

    struct Response {
        int Status = 0, Total = 0;
        BOOST_DESCRIBE_CLASS(Response, (), (Status, Total), (), ())
    };
};

// The tokens and the push come first and the ending last. So there is something to undo when the
// call doesn't succeed, which is what the tests look for.
Gift::Response Give(Account& account, const Gift& gift, UnixTime) {
    Account other = account.Other(gift.To).value();
    other.AddBalance("TK", gift.Amount);
    other.Push("Gift", ToJson(account.Id()));
    // A Refusal reaches the caller as InvalidArguments, any other exception as a script error.
    if (gift.Ending == "refusal") throw Refusal("No");
    if (gift.Ending == "failure") throw std::runtime_error("Broken");
    // Status 2 is an ordinary answer without an exception, and yet nothing of the call may remain.
    return {gift.Ending == "status" ? 2 : 0, other.Balance("TK")};
}

// Ada makes the calls and Bob gets the gifts, so an effect on him shows that a call has reached
// beyond its own account.
class EveryCall : public testing::Test {
protected:
    TestServer server;
    TestPlayer ada{server}, bob{server};

    int BobsTokens() { return InfoOf(bob).Balances["TK"]; }
};
}  // namespace

REGISTER_CALL(Give);

TEST_F(EveryCall, IsAppliedOnceHoweverOftenItsIdComes) {
    auto first = ada.Try(Gift{bob.id}, "one").result;
    EXPECT_EQ(ada.Try(Gift{bob.id}, "one").result, first);
    server.Restart();
    // A new session after a restart still gets the old answer, so the ids are kept on disk and
    // belong to the account, not to the connection.
    EXPECT_EQ(TestPlayer(server, ada.deviceId).Try(Gift{bob.id}, "one").result, first);
    EXPECT_EQ(BobsTokens(), 1);

    // An id that was used for one call can't be used for another.
    EXPECT_EQ(ada.Try(cloud::SetTester{}, "one").error.value().Code, ErrorCode::InvalidArguments);
    EXPECT_EQ(bob.Try(Gift{bob.id}, "one").result, R"({"Status":0,"Total":2})");  // ids are the account's own
}

TEST_F(EveryCall, ARepeatWithinTheSameCommitIsNotAppliedAgain) {
    auto line = server.Route()->Open(wire::backendService);
    // The ticket gives the line its session and has to come before the gifts.
    line->Send(wire::WriteRequest("t", direct::ShowTicket::name, ToJson(direct::ShowTicket{ada.ticket})));
    // i / 2 sends every id twice in a row: 0, 0, 1, 1 and so on up to 19.
    for (int i = 0; i < 40; ++i)
        line->Send(wire::WriteRequest(ToText(i / 2), Gift::name, ToJson(Gift{bob.id})));
    // A single step takes in everything sent so far, so a repeat arrives before its first call is
    // committed.
    server.Step();
    line->Receive();
    // Both calls of a pair get the same answer. The totals run from 1 to 20, not to 40.
    for (int i = 0; i < 40; ++i)
        EXPECT_EQ(line->Receive(),
                  Concat(R"({"id":")", i / 2, R"(","result":{"Status":0,"Total":)", i / 2 + 1, "}}"));
}

TEST_F(EveryCall, AnAccountKeepsItsNewest200Answers) {
    // These are 201 calls, so the answer to "0" has just been dropped, and "1" is the oldest one
    // kept.
    for (int i = 0; i <= 200; ++i) ada.Try(Gift{bob.id}, ToText(i));
    ada.Try(Gift{bob.id}, "1");
    EXPECT_EQ(BobsTokens(), 201);
    // Its answer is forgotten, so the call is applied as a new one.
    ada.Try(Gift{bob.id}, "0");
    EXPECT_EQ(BobsTokens(), 202);
}

TEST_F(EveryCall, LeavesNoTraceUnlessItSucceeds) {
    EXPECT_EQ(ada.Call(Gift{bob.id, 1, "status"}).Status, 2);
    EXPECT_EQ(ada.ErrorOf(Gift{bob.id, 1, "refusal"}), ErrorCode::InvalidArguments);
    EXPECT_TRUE(ada.Try(Gift{bob.id, -1}).scriptError);  // the table knows no debts
    EXPECT_TRUE(ada.Try(Gift{bob.id, 1, "failure"}, "again").scriptError);
    // This is a call of Bob's own, which would also have brought him any push that was waiting.
    EXPECT_EQ(BobsTokens(), 0);
    EXPECT_THAT(bob.pushes, testing::IsEmpty());

    // The same id works now, and with other arguments, since nothing was kept of the failed call.
    EXPECT_TRUE(ada.Try(Gift{bob.id, INT32_MAX}, "again").result);  // the failure was not stored
    ada.Call(Gift{bob.id});
    // One more token than an int can hold leaves the balance at its maximum, and the call succeeds
    // all the same.
    EXPECT_EQ(BobsTokens(), INT32_MAX);
    auto push = testing::Pair("Gift", ToJson(ada.id));
    EXPECT_THAT(bob.pushes, testing::ElementsAre(push, push));
    EXPECT_THAT(ada.pushes, testing::IsEmpty());
}

TEST_F(EveryCall, IsAScriptErrorWhenTheDiskTakesNothing) {
    rlimit before, none;
    getrlimit(RLIMIT_FSIZE, &before);
    // Just the soft limit goes down to zero. The hard one stays, so the process may raise the soft
    // one again.
    none = {0, before.rlim_max};
    // Without this, the first write beyond the limit would kill the process by a signal instead of
    // failing with an error.
    std::signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &none);
    auto answer = ada.Try(Gift{bob.id}, "one");
    // The limit holds for the whole process, so it is lifted before the expectations, which may
    // want to write too.
    setrlimit(RLIMIT_FSIZE, &before);

    EXPECT_TRUE(answer.scriptError);
    EXPECT_EQ(BobsTokens(), 0);
    EXPECT_THAT(bob.pushes, testing::IsEmpty());
    // The failed attempt has left no answer under this id, so the repeat is applied, and for the
    // first time.
    EXPECT_EQ(ada.Try(Gift{bob.id}, "one").result, R"({"Status":0,"Total":1})");
}

TEST_F(EveryCall, ReadsItsArgumentsStrictly) {
    // An object that is still open, so that each case can add its fields and the closing brace.
    std::string to = Concat(R"({"To":")", bob.id, "\"");
    // Each case has the arguments and the key under which the error's details must name the bad
    // field, which is empty if the whole is no object. 2147483648 is one more than an int holds,
    // and 4097 characters are one too many.
    std::pair<std::string, const char*> cases[] = {
        {to + "}", "Amount"},
        {to + R"(,"Amount":null})", "Amount"},
        {to + R"(,"Amount":"5"})", "Amount"},
        {to + R"(,"Amount":1.5})", "Amount"},
        {to + R"(,"Amount":2147483648})", "Amount"},
        {to + R"(,"Amount":1,"Ending":7})", "Ending"},
        {ToJson(Gift{bob.id, 1, std::string(4097, 'x')}), "Ending"},
        {ToJson(Gift{bob.id, 1, "\x01"}), "Ending"},
        {"[]", ""}};
    for (const auto& [arguments, place] : cases) {
        BackendError error = ada.Send(Gift::name, arguments).error.value();
        EXPECT_EQ(error.Code, ErrorCode::InvalidArguments) << arguments;
        EXPECT_TRUE(error.Details.contains(place)) << ToJson(error);
    }
    EXPECT_EQ(BobsTokens(), 0);
    // A field that the call doesn't know is passed over.
    EXPECT_TRUE(ada.Send(Gift::name, to + R"(,"Amount":1,"Computed":0})").result);
    EXPECT_EQ(
        ToJson(ada.Send("Nonsense", "{}").error),
        R"({"Call":"Nonsense","Code":1000,"CodeName":"InvalidArguments","HttpStatus":400,"Details":{},"Message":"There is no such call"})");
}

TEST_F(EveryCall, OnlyAFifthLineEndsAnAccountsOldest) {
    // A deque doesn't move its elements when it grows at the end, so the players stay where they
    // are.
    std::deque<TestPlayer> lines;
    auto open = [&] {
        lines.emplace_back(server, TestPlayer::WithoutLogin{}).ticket = ada.ticket;
        EXPECT_EQ(InfoOf(lines.back()).PlayFabId, ada.id);
    };
    // A push comes in with the answer to the player's next call, so a call without any effect is
    // enough to see whether his line still gets them.
    auto hears = [&](TestPlayer& player) {
        size_t before = player.pushes.size();
        server.WithAccount(ada.id, [](Account& account) { account.Push("Hello", "1"); });
        player.Call(direct::GetTime{});
        return player.pushes.size() > before;
    };
    while (lines.size() < 3) open();
    // With her own line these are four, and the oldest still hears.
    EXPECT_TRUE(hears(ada));
    open();
    EXPECT_TRUE(hears(lines.front()));
    EXPECT_FALSE(hears(ada));  // who has to come again
}

TEST_F(EveryCall, NeedsASessionButForLoginsAndTheRemoteValues) {
    TestPlayer stranger(server, TestPlayer::WithoutLogin{});
    for (const auto& [name, call] : Calls::All()) {
        if (name.starts_with("LoginWith") || name == direct::GetRemoteConfig::name) continue;
        // Every call gets default arguments of its own type, well formed, so that the missing
        // session is the reason for the error.
        const Type& type = call.arguments();
        std::shared_ptr<void> arguments(type.create(), type.destroy);
        auto error = stranger.Send(call.name, json_detail::Write(type, arguments.get())).error;
        EXPECT_TRUE(error && error->Code == ErrorCode::NoSession) << name;
    }
    EXPECT_EQ(stranger.Call(direct::GetRemoteConfig{}).Values.at("group_name"), "default");
}

TEST_F(EveryCall, BytesThatAreNoMessageCloseOnlyTheirOwnConnection) {
    // No text, no JSON, no object, a call without an id, and an id without a call.
    for (const char* bytes : {"", "hello", "[]", R"({"call":"GetTime","args":{}})", R"({"id":5})"}) {
        auto line = server.Route()->Open(wire::backendService);
        line->Send(bytes);
        // Ada's call lets the server work through the bytes, and shows that her own line has
        // survived them.
        EXPECT_EQ(InfoOf(ada).PlayFabId, ada.id);
        EXPECT_EQ(line->GetState(), Line::State::Closed) << bytes;
    }
}

TEST(OwnData, APlayerWritesHisSettingsAndNoRecord) {
    TestServer server;
    TestPlayer player(server);
    player.Call(direct::UpdateUserData{"PVPBallHistory", std::string(4096, 'x')});
    player.Call(direct::UpdateUserData{"SelectedBall", ""});
    // A key that is not the player's to write, a value one character too long, and a key with a
    // zero byte inside. The last needs its length of 14, or the text would end at the zero byte
    // and be a valid key.
    for (const auto& wrong : {direct::UpdateUserData{"IsTester", "True"},
                              {"SelectedBall", std::string(4097, 'x')},
                              {std::string("SelectedBall\0x", 14), "x"}})
        EXPECT_EQ(player.ErrorOf(wrong), ErrorCode::InvalidArguments) << wrong.Key;
    EXPECT_THAT(InfoOf(player).UserData,
                testing::ElementsAre(testing::Key("PVPBallHistory"), testing::Pair("SelectedBall", "")));
    EXPECT_FALSE(InfoOf(player).ReadOnlyData.contains("IsTester"));

    player.Call(cloud::SetTester{});
    player.Call(cloud::PostLoginUserUpdate{"blue", "0.1.0"});
    CombinedInfo info = InfoOf(player);
    EXPECT_EQ(info.ReadOnlyData["IsTester"], "True");
    EXPECT_EQ(info.ReadOnlyData["ABTestGroupName"], "blue");
    // The statistic counts minutes and the server's clock milliseconds. Two minutes are allowed
    // for the time the test takes.
    EXPECT_NEAR(info.Statistics["Last_Login"], double(server.Now() / 60'000), 2);
}

TEST(OwnData, ANameIsTrimmedAndCountedInCharacters) {
    TestServer server;
    TestPlayer player(server);
    // An empty second text means that the name is refused. Length is counted after trimming and in
    // characters, not bytes: two ż are four bytes but too short. Characters that can't be seen,
    // such as U+2060 and U+3164, are trimmed like spaces, and a name of nothing else is refused.
    std::pair<const char*, const char*> cases[] = {
        {"  Ada L \n", "Ada L"},    {"żżżżżżżżżżżżżżżż", "żżżżżżżżżżżżżżżż"},
        {"12345678901234567", ""},  {" żż ", ""},
        {"two\nlines", ""},         {"ab\u0085c", ""},
        {"\u2060\u2060\u2060", ""}, {"\u3164\u3164\u3164\u3164", ""},
        {"\u3164Ada\u2060", "Ada"}};
    for (auto [given, stored] : cases) {
        if (!*stored) {
            EXPECT_EQ(player.ErrorOf(direct::UpdateDisplayName{given}), ErrorCode::InvalidArguments) << given;
            continue;
        }
        EXPECT_EQ(player.Call(direct::UpdateDisplayName{given}).DisplayName, stored);
        EXPECT_EQ(InfoOf(player).DisplayName, stored);
    }
}
