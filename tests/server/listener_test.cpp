// The limits of a connection, with the relay thread and the database's thread running.
#include "server/wire/listener.h"
#include <future>
#include "backend/line/server_route.h"
#include "base/file.h"
#include "protocol/wire/messages.h"
#include "protocol/wire/secret.h"
#include "protocol/wire/server_folder.h"
#include "server/server.h"
#include "testing/bare_line.h"
#include "testing/temporary_folder.h"
#include "tests/server/server_test.h"

namespace {
// Members are destroyed from the last to the first: the server goes before the listener that its
// callback posts to, and the temporary folder goes last.
class Connections : public testing::Test {
protected:
    TemporaryFolder temporary;
    ServerFolder folder{temporary.path};
    std::shared_ptr<ServerRoute> route = ServerRoute::ToLocal(temporary.path);
    std::optional<Listener> listener;
    std::optional<Server> server;
    std::thread relay;
    std::atomic<int> ticks = 0;

    // The listener must exist before the server, which posts work to it, and before the relay
    // thread, which runs it. Both clocks given to the server stand at 0, so nothing that it times
    // by them ages.
    void Start(Listener::Limits limits = {}) {
        listener.emplace(limits).ListenLocally(folder.SocketPath());
        ServerSettings settings{
            .dataFolder = temporary.path, .contentFolder = BesideProgram("content"), .waitsForDisk = false};
        auto clock = [] { return 0; };
        server.emplace(settings, clock, clock, [this](auto work) { listener->Post(work); });
        relay = std::thread([this] { listener->Run(*server, [this] { ++ticks; }); });
    }
    // Stop is posted, not called, so that it takes its turn with the relay's other work. The join
    // must follow, as destroying a thread that can still be joined ends the program.
    void TearDown() override {
        listener->Post([this] { listener->Stop(); });
        relay.join();
    }

    static bool Closes(Line& line) {
        return Eventually([&] { return line.GetState() == Line::State::Closed; });
    }
};
}  // namespace

TEST_F(Connections, OnlyThoseWithoutALoginTimeOut) {
    Start({.loginTime = 10});  // seconds: a busy machine is slow to log in
    auto player = route->Open(wire::backendService);
    player->Send(wire::WriteRequest("1", direct::LoginWithDeviceId::name,
                                    ToJson(direct::LoginWithDeviceId{NewSecret(), true})));
    ASSERT_TRUE(Eventually([&] { return player->Receive().has_value(); }));
    // The silent line is opened after the player's. When it has timed out, the player's has been
    // open for longer still, so only its login can have kept it.
    EXPECT_TRUE(Closes(*route->Open(wire::backendService)));
    EXPECT_EQ(player->GetState(), Line::State::Open);
}

TEST_F(Connections, WakeAServerThatRestsWhileItIsEmpty) {
    Start();
    ASSERT_TRUE(Eventually([&] { return ticks > 0; }));
    std::this_thread::sleep_for(std::chrono::milliseconds(500));
    // Fewer than five ticks by now mean that an empty relay hardly ticks.
    const int rested = ticks;
    EXPECT_LT(rested, 5);
    auto line = route->Open(wire::backendService);
    ASSERT_TRUE(Eventually([&] { return line->GetState() == Line::State::Open; }));
    EXPECT_GT(ticks, rested);
    EXPECT_TRUE(Eventually([&] { return ticks > rested + 5; }));
}

TEST_F(Connections, EndOnAMessageThatIsTooLongOrAnUnknownService) {
    Start();
    auto line = route->Open(wire::backendService);
    std::string message = wire::WriteRequest("1", direct::GetRemoteConfig::name, "{}");
    // Blanks stretch the request to exactly the longest allowed, which is still answered; a single
    // one more ends the line without an answer.
    message.resize(wire::longestRequest, ' ');
    line->Send(message);
    EXPECT_TRUE(Eventually([&] { return line->Receive().has_value(); }));
    line->Send(message + ' ');
    EXPECT_TRUE(Closes(*line));
    EXPECT_FALSE(line->Receive());
    EXPECT_TRUE(Closes(*route->Open("nothing")));
}

TEST_F(Connections, EndOnARequestThatGoesOnWithoutEnd) {
    Start();
    BareLine line({.socketPath = folder.SocketPath()},
                  "backend HTTP/1.1\r\nTransfer-Encoding: chunked\r\nX:");
    // The header after "X:" never ends. Of the 16 writes of 1 MiB each one has to fail; which one
    // depends on how much the sockets buffer.
    const std::string digits(1 << 20, '0');
    EXPECT_THROW(for (int i = 0; i < 16; ++i) line.Write(digits), std::runtime_error);
}

TEST_F(Connections, EndWhenTooMuchWaitsUnsent) {
    Start({.mostUnsent = 1000});
    TestPlayer player(route);
    EXPECT_FALSE(player.Try(cloud::GetInitData{{"AvatarStats"}}).result);
    EXPECT_TRUE(player.Try(direct::GetTime{}).result);
}

TEST_F(Connections, AFloodIsHeldBackWhileTheDiskIsSlowAndThenAnsweredInOrder) {
    constexpr int count = 1000;
    Start();
    std::promise<void> disk;
    // The transaction waits for the promise and so occupies the database's thread, while the relay
    // stays free.
    listener->Post([&] { server->backend.Transact([&](auto&) { disk.get_future().wait(); }, nullptr); });
    auto flood = route->Open(wire::backendService), other = route->Open(wire::backendService);
    for (int i = 0; i < count; ++i)
        flood->Send(wire::WriteRequest(ToText(i), direct::GetRemoteConfig::name, "{}"));
    EXPECT_TRUE(Eventually([&] { return other->GetState() == Line::State::Open; }));  // the relay goes on
    EXPECT_FALSE(flood->Receive());

    disk.set_value();
    int next = 0;
    EXPECT_TRUE(Eventually([&] {
        // Each try drains what has come so far. The ids count up from 0, so comparing them with
        // next shows a lost, doubled or swapped answer.
        while (auto answer = flood->Receive())
            EXPECT_EQ(wire::ReadFromServer(*answer).value().id, ToText(next++));
        return next == count;
    }));
}
