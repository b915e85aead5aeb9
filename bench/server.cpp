// The real server over its socket, against SQLite alone. Both write where TMPDIR points, which should be a
// disk.
#include <benchmark/benchmark.h>
#include <chrono>
#include <thread>
#include "backend/line/server_route.h"
#include "bench/processor_time.h"
#include "protocol/functions/account.h"
#include "protocol/functions/login.h"
#include "protocol/functions/startup.h"
#include "protocol/functions/store.h"
#include "protocol/functions/title.h"
#include "protocol/wire/messages.h"
#include "protocol/wire/secret.h"
#include "server/config/configuration.h"
#include "server/storage/database.h"
#include "testing/server_process.h"
#include "testing/temporary_folder.h"
#include "testing/test_server.h"

using namespace std::chrono_literals;

namespace {
constexpr int clientCount = 200;
constexpr auto roundTime = 1s;

// `work` tells how many it has done.
template <class Work>
double PerSecond(Work work) {
    // Time is checked between calls of `work`, so the last one may overrun. Dividing by the time
    // really taken corrects that: 1,050 done in 1.05 s give 1,000 a second.
    auto start = std::chrono::steady_clock::now(), now = start;
    long done = 0;
    for (; now - start < roundTime; now = std::chrono::steady_clock::now()) done += work();
    return double(done) / std::chrono::duration<double>(now - start).count();
}

template <class Call>
void Send(Line& line, const Call& call) {
    line.Send(wire::WriteRequest(RandomHex(16), Call::name, ToJson(call)));
}

// Every client has one call under way. The ratio should be at least 1.
void WritingCallsAgainstBareCommits(benchmark::State& state) {
    TemporaryFolder folder;
    Database bare(folder.path + "/bare.db");
    bare.Run("CREATE TABLE settings (account INTEGER PRIMARY KEY, value TEXT)");
    ServerProcess server(folder.path + "/server");
    auto route = server.LocalRoute();
    std::vector<std::unique_ptr<Line>> clients;
    // The logins are sent without waiting; callAgain collects their answers later like any others.
    for (int i = 0; i < clientCount; ++i)
        Send(*clients.emplace_back(route->Open(wire::backendService)),
             direct::LoginWithDeviceId{NewSecret(), true});

    long serial = 0;
    // No transaction is opened around the statement, so each is a commit of its own. The remainder
    // keeps the table at no more than 200 rows, one for each client on the other side.
    auto commit = [&] {
        ++serial;
        return bare.Run("REPLACE INTO settings VALUES (?, ?)", serial % clientCount, ToText(serial));
    };
    // Goes over the clients once without waiting for any. Whoever has his answer sends the next
    // call at once, so each keeps one under way. An answer without a result ends the benchmark, as
    // failed calls would otherwise count as fast ones. The new serial makes every call write a
    // different value.
    auto callAgain = [&] {
        int answered = 0;
        for (auto& client : clients) {
            auto answer = client->Receive();
            if (!answer) continue;
            if (answer->find(R"("result")") == answer->npos) throw std::runtime_error(*answer);
            Send(*client, direct::UpdateUserData{"SelectedBall", ToText(++serial)});
            ++answered;
        }
        // Without this pause the loop would take processor time from the server while there is
        // nothing to collect.
        if (answered == 0) std::this_thread::sleep_for(100us);
        return answered;
    };

    // The result is dropped: this round takes in the login answers and gets the writing calls
    // going before anything counts.
    PerSecond(callAgain);  // the logins
    double calls = 0, commits = 0;
    for (auto _ : state) {
        // The two take turns within each iteration, so a change in the machine's load affects both
        // sides of the ratio.
        commits += PerSecond(commit);
        calls += PerSecond(callAgain);
    }
    state.counters["calls/s"] = {calls, benchmark::Counter::kAvgIterations};
    state.counters["commits/s"] = {commits, benchmark::Counter::kAvgIterations};
    state.counters["ratio"] = calls / commits;
}
BENCHMARK(WritingCallsAgainstBareCommits)->Iterations(4)->Unit(benchmark::kSecond);

// A connection and all that a game asks on its way to the menu, each call waited for: of a returning player,
// and of a new one, who fetches every section. It should cost the server under 2 ms on its own machine.
// Friends come with TLS.
void StartUp(benchmark::State& state, bool isNew, bool withTls) {
    TemporaryFolder folder;
    // The new players all come from one address, 200 in a run, so the limit per address is set
    // well above that.
    ServerProcess server(folder.path, {"--listen", "127.0.0.1:0", "--players-per-address", "1000"});
    auto route = withTls ? ServerRoute::To(server.Address()) : server.LocalRoute();
    // This player exists just to leave an account behind, with which the returning case logs in
    // again.
    std::string device = TestPlayer(route).deviceId;
    cloud::GetInitData fetch{{"Promotions", "MatchMaking"}};
    // The names come from the type's own members, so a section added to Sections is fetched here
    // without a change.
    if (isNew)
        for (const Member& section : static_cast<const ClassType&>(TypeOf<Sections>()).Members())
            fetch.KeysToRequest.emplace_back(section.name);

    // Read after the server has started and the first player was made, so neither counts.
    double before = ProcessorMilliseconds(server.Id());
    for (auto _ : state) {
        // Connecting is inside the loop, so the server's share of the handshake counts, with TLS
        // too.
        TestPlayer game(route, TestPlayer::WithoutLogin{});
        game.Call(direct::GetRemoteConfig{});
        // A new secret in each iteration makes a new account each time; the known device finds its
        // old one.
        game.Call(direct::LoginWithDeviceId{isNew ? NewSecret() : device, true});
        game.Call(cloud::PostLoginUserUpdate{"default", "0.1.0"});
        game.Call(cloud::CheckForInitDataElementVersions{});
        game.Call(fetch);
        game.Call(direct::GetTime{});
        game.Call(direct::GetCombinedInfo{});
        game.Call(direct::GetCatalogItems{});
        game.Call(direct::GetStoreItems{"basic"});
        game.Call(direct::UpdateUserData{"SelectedAvatar", "wolvane"});
        game.Call(direct::UpdateUserData{"SelectedBall", "Ball_White"});
        game.Call(direct::GetRoomToken{});
        game.Call(direct::GetTitleNews{5});
    }
    // This is the server's processor time, not the time waited: 300 ms over 200 iterations show as
    // 1.5 ms.
    state.counters["server ms"] = {ProcessorMilliseconds(server.Id()) - before,
                                   benchmark::Counter::kAvgIterations};
}
BENCHMARK_CAPTURE(StartUp, returning, false, false)->Iterations(200)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(StartUp, new, true, false)->Iterations(200)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(StartUp, returning_with_tls, false, true)->Iterations(200)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(StartUp, new_with_tls, true, true)->Iterations(200)->Unit(benchmark::kMillisecond);
}  // namespace
