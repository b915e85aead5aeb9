#include "server/backend/backend.h"
#include "base/guid.h"
#include "base/log.h"
#include "protocol/wire/secret.h"
#include "server/backend/dispatch.h"
#include "server/backend/sessions.h"
#include "server/config/section_versions.h"
#include "server/guestbook.h"
#include "server/storage/schema.h"

namespace {
// Bytes. Beyond either, a client's further messages are left unread; beyond the second, also unserved.
constexpr size_t mostUnserved = 16 << 10, mostUnsent = 64 << 10;
constexpr size_t mostLinesOfAnAccount = 4;

constexpr UnixTime sweepPause = 10 * 60 * 1000;  // what a crash can take off a session's last day
constexpr size_t mostDepartures = 256;           // that wait to be noted

// Milliseconds. After less than that, two players who meet here still find back to each other.
constexpr UnixTime longestBreak = 30'000;

std::string NewRun() { return RandomHex(8); }
}  // namespace

// The session of a connection, as the database's thread knows it.
struct Backend::Ticket {
    std::string hash;

    void NoteConnected(Database& db, UnixTime now) const {
        if (!hash.empty()) Sessions::NoteConnected(db, hash, now);
    }
};

// A connection as its calls know it, which may outlast it.
struct Backend::Visit {
    Client* client;  // none once it has closed
    const std::shared_ptr<const Origin> origin;
    const std::shared_ptr<Ticket> ticket = std::make_shared<Ticket>();
    std::deque<std::string> unserved = {};  // messages
    size_t unservedBytes = 0;
    bool isServed = false;  // one is under way, or waits for its turn
};

class Backend::Client : public Peer {
public:
    Client(Backend& backend, Connection& connection) : _backend(backend), _connection(connection) {
        _backend._tickets.insert(_visit->ticket);
    }

    ~Client() override {
        SetAccount({});
        _visit->client = nullptr;
        _backend._tickets.erase(_visit->ticket);
        _backend._departures.emplace_back(_visit->ticket, _backend._clock());
        if (_backend._departures.size() >= mostDepartures) _backend.NoteDepartures();
    }

    void OnMessage(std::string message) override {
        _visit->unservedBytes += message.size();
        _visit->unserved.push_back(std::move(message));
        GoOn();
    }

    void OnSent() override { GoOn(); }
    void Push(const std::string& message) { _connection.Send(message); }
    bool IsFull() const { return _connection.Unsent() >= mostUnsent; }

private:
    friend class Backend;

    // One message, there and back.
    struct Call {
        Backend& backend;
        std::shared_ptr<Visit> visit;
        std::string message;
        Moment moment;

        std::optional<Dispatched> dispatched = {};
        std::optional<int64_t> account = {};
        Tidings tidings = {};

        void Run() {
            ServerTransaction transaction = backend.Begin(moment);
            transaction.origin = *visit->origin;
            transaction.session = Sessions::Find(transaction.db, visit->ticket->hash);
            dispatched = Dispatch(transaction, message);
            tidings = std::move(transaction.tidings);
            if (!transaction.session) return;
            visit->ticket->hash = transaction.session->ticketHash;
            account = transaction.session->account;
        }

        void Finish(bool isOnDisk) {
            if (visit->client) visit->client->Answer(*this, isOnDisk);
            if (isOnDisk) backend.Deliver(tidings);
            visit->isServed = false;
            backend._turns.End(visit->origin->household);
            visit->client ? visit->client->GoOn() : backend.ServeNext(visit);
        }
    };

    Backend& _backend;
    Connection& _connection;
    std::shared_ptr<Visit> _visit = std::make_shared<Visit>(Visit{this, _connection.From()});
    std::optional<decltype(Backend::_loggedIn)::iterator> _login;

    void Answer(Call& call, bool isOnDisk) {
        if (!call.dispatched) return _connection.Close();
        if (isOnDisk) SetAccount(call.account);
        _connection.Send(isOnDisk ? std::move(call.dispatched->answer)
                                  : ScriptErrorAnswer(call.dispatched->id, "The server could not save"));
    }

    void SetAccount(std::optional<int64_t> account) {
        if (_login && (*_login)->first == account) return;
        if (_login) _backend._loggedIn.erase(*std::exchange(_login, std::nullopt));
        if (!account) return;
        if (_backend._loggedIn.count(*account) == mostLinesOfAnAccount)
            _backend._loggedIn.lower_bound(*account)->second->GiveWay();
        _login = _backend._loggedIn.emplace(*account, this);
        _connection.Admit();
    }

    // To a newer line of his account: the oldest has mostly died unnoticed.
    void GiveWay() {
        Guestbook::Note("Closed the oldest line of an account that opens ever more from " +
                        _visit->origin->address);
        SetAccount({});
        _visit->client = nullptr;
        _connection.Close();
    }

    void GoOn() {
        _backend.ServeNext(_visit);
        _connection.SetReading(_visit->unservedBytes < mostUnserved && !IsFull());
    }
};

Backend::Backend(ServerSettings settings, Clock clock, Clock uptime, PostToRelay post)
    : _settings(std::move(settings)),
      _config(_settings.contentFolder + "/data"),
      _clock(std::move(clock)),
      _uptime(std::move(uptime)),
      _lastNoticed(_uptime()),
      _run(NewRun()),
      _db(_settings.dataFolder + "/accounts.db"),
      _chance(_settings.seed.value_or(0)),
      _newcomers(_settings.playersPerAddress),
      _committer(_db, std::move(post)) {
    if (!_settings.waitsForDisk) _db.Run("PRAGMA synchronous = OFF");
    Schema::Migrate(_db);
    SectionVersions::Update(_db, _config);
    Sessions::OutdateAll(_db);
}

Backend::~Backend() { NoteDepartures(); }

std::unique_ptr<Peer> Backend::Accept(Connection& connection) {
    return std::make_unique<Client>(*this, connection);
}

void Backend::Tick() {
    UnixTime now = _clock();
    if (std::abs(now - _lastSweep) < sweepPause) return;
    _lastSweep = now;
    NoteDepartures();
    auto sweep = [tickets = _tickets, now](Database& db) {
        for (const auto& ticket : tickets) ticket->NoteConnected(db, now);
        Sessions::RemoveEnded(db, now);
    };
    _committer.Add({std::move(sweep), nullptr});
}

// Nobody waits for these, so they share a commit: each by itself would cost a wait for the disk.
void Backend::NoteDepartures() {
    if (_departures.empty()) return;
    auto note = [departures = std::exchange(_departures, {})](Database& db) {
        for (const auto& [ticket, time] : departures) ticket->NoteConnected(db, time);
    };
    _committer.Add({std::move(note), nullptr});
}

void Backend::Transact(std::function<void(ServerTransaction&)> work, std::function<void(bool)> done) {
    auto tidings = std::make_shared<std::optional<Tidings>>();  // none unless it succeeds
    auto run = [this, work = std::move(work), moment = Now(), tidings](Database& db) {
        ServerTransaction transaction = Begin(moment);
        db.Run("SAVEPOINT work");
        try {
            work(transaction);
            *tidings = std::move(transaction.tidings);
        } catch (const std::exception& error) {
            LogError("Work on the database failed: ", error.what());
            db.Run("ROLLBACK TO work");
        }
        db.Run("RELEASE work");
    };
    auto finish = [this, done = std::move(done), tidings](bool isOnDisk) {
        isOnDisk = isOnDisk && tidings->has_value();
        if (isOnDisk) Deliver(**tidings);
        if (done) done(isOnDisk);
    };
    _committer.Add({std::move(run), std::move(finish)});
}

// Asked in every tick, and for every call: one that was sent during a break may be read before the next tick.
const std::string& Backend::Run() {
    const UnixTime uptime = _uptime();
    if (uptime - std::exchange(_lastNoticed, uptime) >= longestBreak) _run = NewRun();
    return _run;
}

Backend::Moment Backend::Now() { return {_clock(), _uptime(), Run()}; }

ServerTransaction Backend::Begin(const Moment& moment) {
    if (!_settings.seed) _chance = Random(Guid::New().Hash());  // so that no chest gives away the next one
    return {_db, _config, _settings, _chance, _newcomers, moment.now, moment.uptime, moment.run};
}

// A line's calls come one after the other, each when it is its turn.
void Backend::ServeNext(const std::shared_ptr<Visit>& visit) {
    if (visit->isServed || visit->unserved.empty() || (visit->client && visit->client->IsFull())) return;
    visit->isServed = true;
    _turns.Await(visit->origin->household, [this, visit] {
        auto call = std::make_shared<Client::Call>(
            Client::Call{*this, visit, std::move(visit->unserved.front()), Now()});
        visit->unserved.pop_front();
        visit->unservedBytes -= call->message.size();
        _committer.Add(
            {[call](Database&) { call->Run(); }, [call](bool isOnDisk) { call->Finish(isOnDisk); }});
    });
}

void Backend::Deliver(const Tidings& tidings) {
    if (onFriendsChanged)
        for (const std::string& id : tidings.withChangedFriends) onFriendsChanged(id);
    for (const PushMessage& push : tidings.pushes)
        for (auto [at, end] = _loggedIn.equal_range(push.account); at != end; ++at)
            at->second->Push(push.message);
}
