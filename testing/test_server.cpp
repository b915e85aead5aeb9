/*
 * Runs the real server inside the test's process, with queues in place of sockets and faults on
 * demand. A client's line hands its messages to Carry, which records them, applies the test's
 * rules and queues them for the server or answers in its stead. Step lets the server take what is
 * queued; its answers go through Pipe::Send to the client's queue, where Receive finds them once
 * they are due. Nothing moves on the server's side without Step, which a test calls itself or
 * ServeGame repeats through App::Post. Lines and routes hold the shared state weakly, so they may
 * outlive the server.
 */
#include "testing/test_server.h"
#include <algorithm>
#include <deque>
#include <filesystem>
#include <list>
#include "backend/backend_client.h"
#include "backend/line/server_route.h"
#include "base/date_conversions.h"
#include "base/file.h"
#include "engine/app/app.h"
#include "engine/app/time.h"
#include "protocol/functions/login.h"
#include "server/backend/dispatch.h"
#include "server/backend/persons.h"
#include "server/server.h"
#include "testing/temporary_folder.h"

namespace {
// What is to befall the next messages of a call.
struct Rule {
    // Empty stands for every call but the ticket.
    std::string call;
    // How many uses are left. At 0 the rule is spent but stays in the list; a negative number
    // lasts until Mend.
    int times;
    std::optional<Fault> fault = {};
    double delay = 0;
    std::optional<std::string> result = {};
    std::optional<ErrorCode> refusal = {};
};

// The parts of a client's message that the rules need, described so that FromJson can fill them.
struct Envelope {
    std::string id, call, args;
    BOOST_DESCRIBE_CLASS(Envelope, (), (id, call, args), (), ())
};

// The server's end of a line within the process.
struct Pipe final : Connection {
    // What becomes of the answer to a message.
    struct Fate {
        double delay = 0;
        bool isLost = false;
        std::optional<std::string> instead = {};
    };
    struct Arriving {
        double at;
        std::string message;
    };

    std::string service;
    std::unique_ptr<Peer> peer;
    std::deque<std::string> toServer;
    std::list<Arriving> toClient;
    // A multimap, since a test may send the same id twice, and each sending has a fate of its own.
    std::multimap<std::string, Fate> fates;  // by id
    // Abandoned means that the client dropped his line. The pipe closes only after the server has
    // taken what was sent before.
    bool isReading = true, isClosed = false, isAbandoned = false;

    // Taking the fate out makes it count for one answer only. Messages without a fate, such as
    // pushes, go out unchanged and at once.
    void Send(std::string message) override {
        if (isClosed) return;
        Fate fate;
        if (auto answer = fates.empty() ? std::nullopt : wire::ReadFromServer(message))
            if (auto found = fates.extract(answer->id)) fate = found.mapped();
        if (!fate.isLost)
            toClient.push_back({Time::SinceStart() + fate.delay, fate.instead.value_or(message)});
    }
    size_t Unsent() const override { return 0; }
    void SetReading(bool reading) override { isReading = reading; }
    void Admit() override {}
    void Close() override { isClosed = true; }
};
}  // namespace

struct TestServer::State : std::enable_shared_from_this<State> {
    TestServer& owner;
    std::optional<TemporaryFolder> folder;  // unless the options name one
    std::optional<Server> server;
    std::list<std::shared_ptr<Pipe>> pipes;
    std::list<Rule> rules;
    // In milliseconds. `ahead` moves both the server's clock and its uptime, `wrong` only the
    // clock.
    UnixTime ahead = 0, wrong = 0;
    bool servesGame = false;

    explicit State(TestServer& owner) : owner(owner) {}

    // Each job steps the server and posts the next one. The weak pointer ends the chain when the
    // state is gone; a strong one would keep it alive with a dangling owner.
    void StepWithFrames() {
        App::Post([weak = weak_from_this()] {
            auto self = weak.lock();
            if (!self) return;
            self->owner.Step();
            self->StepWithFrames();
        });
    }

    // Merges the rules for one message. The first fault, result or refusal wins and later ones
    // keep their uses, while a delay comes on top. With Fail("a", f, 1), Refuse("a", e, 1) and
    // Delay("a", 2, 1), the first "a" meets f after 2 seconds and the second is refused with e at
    // once.
    Rule RuleFor(const std::string& call) {
        Rule all{call, 1};
        // The client's own business, unless a test names it.
        bool isTicket = call == direct::ShowTicket::name;
        if (owner.chooseFault && !isTicket) all.fault = owner.chooseFault(call);
        for (Rule& rule : rules) {
            if (rule.times == 0 || (rule.call.empty() ? isTicket : rule.call != call)) continue;
            if (rule.delay == 0 && (all.fault || all.result || all.refusal)) continue;  // it waits its turn
            if (rule.times > 0) --rule.times;
            if (rule.delay > 0)
                all.delay = rule.delay;
            else
                all = {call, 1, rule.fault, all.delay, rule.result, rule.refusal};
        }
        return all;
    }

    void Carry(Pipe& pipe, std::string message) {
        Envelope envelope;
        if (pipe.service != wire::backendService || !FromJson(message, envelope))
            return pipe.toServer.push_back(std::move(message));
        // Recorded before any rule applies, so Count includes messages that the server never gets.
        owner.received.push_back({envelope.call, envelope.id, envelope.args});

        Rule rule = RuleFor(envelope.call);
        auto error = [&](ErrorCode code) {
            return wire::WriteAnswer(envelope.id,
                                     BackendError::Of(envelope.call, code, "As the test wants it"));
        };
        Pipe::Fate fate{.delay = rule.delay,
                        .isLost = rule.fault == Fault::LostBefore || rule.fault == Fault::LostAfter};
        // Both look the same to the client. They differ in whether the server does the work, which
        // is decided below.
        if (rule.fault == Fault::ErrorBefore || rule.fault == Fault::ErrorAfter)
            fate.instead = error(ErrorCode::NoAnswer);
        if (rule.fault == Fault::NoSession) fate.instead = error(ErrorCode::NoSession);
        if (rule.fault == Fault::ScriptError)
            fate.instead = ScriptErrorAnswer(envelope.id, "As the test wants it");
        if (rule.refusal) fate.instead = error(*rule.refusal);
        if (rule.result) fate.instead = wire::WriteAnswer(envelope.id, wire::Result{rule.result, {}, {}});

        // Untouched messages and the two "After" faults reach the server; the latter have their
        // answer swapped or dropped on its way back. Otherwise the server never sees the message:
        // the client gets the made-up answer, or nothing with LostBefore.
        bool isTouched = fate.instead || fate.isLost;
        if (!isTouched || rule.fault == Fault::ErrorAfter || rule.fault == Fault::LostAfter) {
            if (isTouched || fate.delay > 0) pipe.fates.emplace(envelope.id, fate);
            pipe.toServer.push_back(std::move(message));
        } else if (fate.instead) {
            pipe.toClient.push_back({Time::SinceStart() + fate.delay, *fate.instead});
        }
    }

    class PipeLine;
    class PipeRoute;
};

class TestServer::State::PipeLine : public Line {
public:
    PipeLine(std::weak_ptr<TestServer::State> state, std::shared_ptr<Pipe> pipe)
        : _state(std::move(state)), _pipe(std::move(pipe)) {}
    // Only marks the pipe, so that the messages already sent still reach the server at the next
    // Step.
    ~PipeLine() override { _pipe->isAbandoned = true; }

    Line::State GetState() const override {
        return _pipe->isClosed ? Line::State::Closed : Line::State::Open;
    }
    std::string Failure() const override { return "closed by the server"; }

    void Send(std::string message) override {
        if (auto state = _state.lock(); state && !_pipe->isClosed) state->Carry(*_pipe, std::move(message));
    }

    // Takes the first message that is due, not the first in the queue, so a delayed answer doesn't
    // hold up the others: one sent at 10 with a delay of 2 comes after one sent at 11. It also
    // works on a closed line, for what came before the end.
    std::optional<std::string> Receive() override {
        auto& arriving = _pipe->toClient;
        auto due =
            std::ranges::find_if(arriving, [](const auto& each) { return each.at <= Time::SinceStart(); });
        if (due == arriving.end()) return {};
        std::string message = std::move(due->message);
        arriving.erase(due);
        return message;
    }

private:
    std::weak_ptr<TestServer::State> _state;
    std::shared_ptr<Pipe> _pipe;
};

class TestServer::State::PipeRoute : public ServerRoute {
public:
    explicit PipeRoute(std::weak_ptr<State> state) : _state(std::move(state)) {}

    std::unique_ptr<Line> Open(const std::string& service) override {
        auto pipe = std::make_shared<Pipe>();
        pipe->service = service;
        auto state = _state.lock();
        // With the server down or the service unknown, the caller gets a line that is closed from
        // the start, not a null pointer.
        if (Service* found = IsDown() ? nullptr : state->server->Find(service)) {
            pipe->peer = found->Accept(*pipe);
            // The list keeps the pipe alive for its peer, even when the client drops his line.
            state->pipes.push_back(pipe);
        } else {
            pipe->isClosed = true;
        }
        return std::make_unique<PipeLine>(_state, pipe);
    }
    std::string Key() const override { return "test"; }
    void StartServer() override {
        if (auto state = _state.lock(); state && !state->server) state->owner.Restart();
    }
    bool IsDown() const override {
        auto state = _state.lock();
        return !state || !state->server;
    }

private:
    std::weak_ptr<State> _state;
};

TestServer::TestServer(Options options)
    : options(std::move(options)), _state(std::make_shared<State>(*this)) {
    Restart();
}

TestServer::~TestServer() {
    if (_state->servesGame) BackendClient::SetRoute(nullptr);
    Kill();
}

void TestServer::ServeGame() {
    BackendClient::SetRoute(Route());
    // A second call sets the route again but must not start a second chain of steps.
    if (!std::exchange(_state->servesGame, true)) _state->StepWithFrames();
}

void TestServer::Step() {
    if (!_state->server) return;
    Inner().Tick();
    // Goes round until neither a message nor the backend has anything left to do, since each can
    // make work for the other.
    for (bool isBusy = true; isBusy;) {
        isBusy = false;
        for (const auto& pipe : _state->pipes) {
            // Looks at the flags before each message, because handling one may pause or close the
            // pipe.
            for (; pipe->isReading && !pipe->isClosed && !pipe->toServer.empty();
                 pipe->toServer.pop_front()) {
                pipe->peer->OnMessage(std::move(pipe->toServer.front()));
                isBusy = true;
            }
            if (pipe->isAbandoned && pipe->toServer.empty()) pipe->isClosed = true;
            if (pipe->isClosed) pipe->peer.reset();
        }
        std::erase_if(_state->pipes, [](const auto& pipe) { return !pipe->peer; });
        isBusy |= Inner().backend.Step();
    }
}

void TestServer::Fail(const std::string& call, Fault fault, int times) {
    _state->rules.push_back({.call = call, .times = times, .fault = fault});
}

void TestServer::Delay(const std::string& call, double seconds, int times) {
    if (seconds > 0) _state->rules.push_back({.call = call, .times = times, .delay = seconds});
}

void TestServer::Replace(const std::string& call, const std::string& resultJson, int times) {
    _state->rules.push_back({.call = call, .times = times, .result = resultJson});
}

void TestServer::Refuse(const std::string& call, ErrorCode code, int times) {
    _state->rules.push_back({.call = call, .times = times, .refusal = code});
}

void TestServer::Mend() {
    _state->rules.clear();
    chooseFault = nullptr;
}

// Makes the temporary folder at the first request and keeps it, so the data outlast a restart.
std::string TestServer::DataFolder() const {
    if (!options.dataFolder.empty()) return options.dataFolder;
    if (!_state->folder) _state->folder.emplace();
    return _state->folder->path;
}

void TestServer::Kill() {
    // The peers come from the server's services, so they go before it.
    CutLines();
    _state->server.reset();
}

void TestServer::Crash() {
    if (!_state->server) return;
    namespace fs = std::filesystem;
    // Copies the files as they lie while the server still runs, then puts them back after Kill.
    // Whatever the orderly end writes is thus undone, as if the process had died here. The server
    // stays down until it is restarted.
    TemporaryFolder present;
    fs::copy(DataFolder(), present.path, fs::copy_options::overwrite_existing | fs::copy_options::recursive);
    Kill();
    for (const auto& file : fs::directory_iterator(DataFolder())) fs::remove_all(file);
    fs::copy(present.path, DataFolder(), fs::copy_options::recursive);
}

void TestServer::Restart() {
    // The old server has to let go of the folder before a new one opens it.
    Kill();
    ServerSettings settings{
        .dataFolder = DataFolder(),
        .contentFolder = options.contentFolder.empty() ? BesideProgram("content") : options.contentFolder,
        .oldestVersion = ParseAppVersion(options.oldestVersion).value(),
        .seed = options.seed++,  // or every start would bring the same chests
        .waitsForDisk = false};
    std::filesystem::create_directories(settings.dataFolder);
    auto clock = [this] { return Now(); };
    // Taking `wrong` off again leaves the uptime true when the clock is not. After Skip(60) and
    // SetClock(-5) the clock is 55 seconds ahead and the uptime 60.
    auto uptime = [this] { return Now() - _state->wrong; };
    _state->server.emplace(settings, clock, uptime, nullptr);
}

void TestServer::CutLines() {
    // Empties the list first, so nothing a peer does at its end can disturb the loop. Answers
    // still under way are lost, and the client sees a closed line.
    for (const auto& pipe : std::exchange(_state->pipes, {})) {
        pipe->isClosed = true;
        pipe->toClient.clear();
        pipe->peer.reset();
    }
}

// The pipes don't count as closed, so the client still sees an open line, but no Step visits them
// any more and his messages stay unhandled.
void TestServer::CutLinesUnnoticed() {
    for (const auto& pipe : std::exchange(_state->pipes, {})) pipe->peer.reset();
}

// Adds up over calls, while SetClock replaces the last value.
void TestServer::Skip(double seconds) { _state->ahead += std::llround(seconds * 1000); }

void TestServer::SetClock(double seconds) { _state->wrong = std::llround(seconds * 1000); }

int TestServer::Count(const std::string& call) const {
    return int(std::ranges::count(received, call, &Received::call));
}

void TestServer::Transact(const std::function<void(ServerTransaction&)>& work) {
    bool isDone = false;
    Inner().backend.Transact(work, [&](bool isOnDisk) { isDone = isOnDisk; });
    // The work has to be finished within this one step. If the callback hasn't reported success by
    // then, it counts as failed.
    Inner().backend.Step();
    if (!isDone) throw std::runtime_error("The work on the server's books failed");
}

void TestServer::WithAccount(const std::string& id, const std::function<void(Account&)>& work) {
    Transact([&](ServerTransaction& transaction) {
        Account account = Account(transaction, 0).Other(id).value();
        work(account);
    });
}

std::string TestServer::NewSocialToken(const std::string& name) {
    std::string key;
    Transact([&](ServerTransaction& transaction) { key = Persons::Create(transaction.db, name).key; });
    return key;
}

UnixTime TestServer::Now() const { return ToTimestamp(DateTime::UtcNow()) + _state->ahead + _state->wrong; }

std::shared_ptr<ServerRoute> TestServer::Route() { return std::make_shared<State::PipeRoute>(_state); }

// Throws when the server is down, where Step just returns.
Server& TestServer::Inner() { return _state->server.value(); }
