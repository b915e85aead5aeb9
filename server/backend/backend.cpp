#include "server/backend/backend.h"
#include "base/guid.h"
#include "base/log.h"
#include "server/backend/dispatch.h"
#include "server/backend/sessions.h"
#include "server/config/section_versions.h"
#include "server/storage/schema.h"

namespace {
// Beyond either, a client's further messages are left unread.
constexpr int mostCallsUnderWay = 16;
constexpr size_t mostUnsent = 256 << 10;  // bytes

constexpr UnixTime sweepPause = 10 * 60 * 1000;  // what a crash can take off a session's last day
constexpr size_t mostDepartures = 256;           // that wait to be noted
}  // namespace

// A connection as its calls know it, which may outlast it.
struct Backend::Visit {
    Client* client;  // relay thread; none once it has closed
    const std::string address;
    std::string ticketHash = {};  // database's thread

    void NoteConnected(Database& db, UnixTime now) const {
        if (!ticketHash.empty()) Sessions::NoteConnected(db, ticketHash, now);
    }
};

class Backend::Client : public Peer {
public:
    Client(Backend& backend, Connection& connection) : _backend(backend), _connection(connection) {
        _backend._visits.insert(_visit);
    }

    ~Client() override {
        SetAccount({});
        _visit->client = nullptr;
        _backend._visits.erase(_visit);
        _backend._departures.emplace_back(_visit, _backend._clock());
        if (_backend._departures.size() >= mostDepartures) _backend.NoteDepartures();
    }

    void OnMessage(std::string message) override {
        auto call = std::make_shared<Call>(Call{_backend, _visit, std::move(message), _backend._clock()});
        _backend._committer.Add(
            {[call](Database&) { call->Run(); }, [call](bool isOnDisk) { call->Finish(isOnDisk); }});
        ++_callsUnderWay;
        HoldBackIfBusy();
    }

    void OnSent() override { HoldBackIfBusy(); }

private:
    // One message, there and back.
    struct Call {
        Backend& backend;
        std::shared_ptr<Visit> visit;
        std::string message;
        UnixTime now;

        std::optional<Dispatched> dispatched = {};
        std::optional<int64_t> account = {};
        Tidings tidings = {};

        void Run() {
            ServerTransaction transaction = backend.Begin(now);
            transaction.address = visit->address;
            transaction.session = Sessions::Find(transaction.db, visit->ticketHash);
            dispatched = Dispatch(transaction, message);
            tidings = std::move(transaction.tidings);
            if (!transaction.session) return;
            visit->ticketHash = transaction.session->ticketHash;
            account = transaction.session->account;
        }

        void Finish(bool isOnDisk) {
            if (visit->client) visit->client->Answer(*this, isOnDisk);
            if (isOnDisk) backend.Deliver(tidings);
        }
    };

    Backend& _backend;
    Connection& _connection;
    std::shared_ptr<Visit> _visit = std::make_shared<Visit>(Visit{this, _connection.Address()});
    std::optional<decltype(Backend::_loggedIn)::iterator> _login;
    int _callsUnderWay = 0;

    void Answer(Call& call, bool isOnDisk) {
        --_callsUnderWay;
        if (!call.dispatched) return _connection.Close();
        if (isOnDisk) SetAccount(call.account);
        _connection.Send(isOnDisk ? std::move(call.dispatched->answer)
                                  : ScriptErrorAnswer(call.dispatched->id, "The server could not save"));
        HoldBackIfBusy();
    }

    void SetAccount(std::optional<int64_t> account) {
        if (_login && (*_login)->first == account) return;
        if (_login) _backend._loggedIn.erase(*std::exchange(_login, std::nullopt));
        if (!account) return;
        _login = _backend._loggedIn.emplace(*account, &_connection);
        _connection.Admit();
    }

    void HoldBackIfBusy() {
        _connection.SetReading(_callsUnderWay < mostCallsUnderWay && _connection.Unsent() < mostUnsent);
    }
};

Backend::Backend(ServerSettings settings, Clock clock, PostToRelay post)
    : _settings(std::move(settings)),
      _config(_settings.contentFolder + "/data"),
      _clock(std::move(clock)),
      _db(_settings.dataFolder + "/accounts.db"),
      _chance(_settings.seed.value_or(0)),
      _committer(_db, std::move(post)) {
    if (!_settings.waitsForDisk) _db.Run("PRAGMA synchronous = OFF");
    Schema::Migrate(_db);
    SectionVersions::Update(_db, _config);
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
    auto sweep = [visits = _visits, now](Database& db) {
        for (const auto& visit : visits) visit->NoteConnected(db, now);
        Sessions::RemoveEnded(db, now);
    };
    _committer.Add({std::move(sweep), nullptr});
}

// Nobody waits for these, so they share a commit: each by itself would cost a wait for the disk.
void Backend::NoteDepartures() {
    if (_departures.empty()) return;
    auto note = [departures = std::exchange(_departures, {})](Database& db) {
        for (const auto& [visit, time] : departures) visit->NoteConnected(db, time);
    };
    _committer.Add({std::move(note), nullptr});
}

void Backend::Transact(std::function<void(ServerTransaction&)> work, std::function<void(bool)> done) {
    auto tidings = std::make_shared<std::optional<Tidings>>();  // none unless it succeeds
    auto run = [this, work = std::move(work), now = _clock(), tidings](Database& db) {
        ServerTransaction transaction = Begin(now);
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

ServerTransaction Backend::Begin(UnixTime now) {
    if (!_settings.seed) _chance = Random(Guid::New().Hash());  // so that no chest gives away the next one
    return {_db, _config, _settings, _chance, now};
}

void Backend::Deliver(const Tidings& tidings) {
    if (onFriendsChanged)
        for (const std::string& id : tidings.withChangedFriends) onFriendsChanged(id);
    for (const PushMessage& push : tidings.pushes)
        for (auto [at, end] = _loggedIn.equal_range(push.account); at != end; ++at)
            at->second->Send(push.message);
}
