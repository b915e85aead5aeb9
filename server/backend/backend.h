#pragma once
#include <map>
#include <set>
#include "base/random.h"
#include "server/backend/newcomers.h"
#include "server/backend/transaction.h"
#include "server/backend/turns.h"
#include "server/config/configuration.h"
#include "server/settings.h"
#include "server/storage/committer.h"
#include "server/storage/database.h"
#include "server/wire/service.h"

using Clock = std::function<UnixTime()>;  // milliseconds

// The service of accounts. It carries each message to the database's thread, and the answer back once it is
// on disk.
class Backend : public Service {
public:
    // The uptime goes on while the machine sleeps, and nobody sets it.
    Backend(ServerSettings settings, Clock clock, Clock uptime, PostToRelay post);
    ~Backend() override;

    std::unique_ptr<Peer> Accept(Connection& connection) override;
    void Tick() override;

    // For other services, which must not wait for the disk: `work` runs on the database's thread, and `done`
    // on the relay thread. Sessions::FindByRoomToken there tells who a client is. Work that throws is
    // undone.
    void Transact(std::function<void(ServerTransaction&)> work, std::function<void(bool isOnDisk)> done);

    // Another one after each start and each long break: its machine may sleep.
    const std::string& Run();

    std::function<void(const std::string& id)> onFriendsChanged;  // on the relay thread

    bool Step() { return _committer.Step(); }  // for a server without threads

private:
    class Client;
    struct Ticket;
    struct Visit;
    struct Moment {
        UnixTime now, uptime;
        std::string run;
    };

    const ServerSettings _settings;
    const Configuration _config;
    Clock _clock, _uptime;
    UnixTime _lastNoticed;
    std::string _run;
    Database _db;
    Random _chance;
    Newcomers _newcomers;  // database's thread
    Turns _turns;
    std::set<std::shared_ptr<Ticket>> _tickets;                             // of all connections
    std::multimap<int64_t, Client*> _loggedIn;                              // by account, the oldest first
    std::vector<std::pair<std::shared_ptr<Ticket>, UnixTime>> _departures;  // not yet on disk
    UnixTime _lastSweep = 0;
    Committer _committer;  // last, so that its work ends first

    Moment Now();
    ServerTransaction Begin(const Moment& moment);
    void ServeNext(const std::shared_ptr<Visit>& visit);
    void NoteDepartures();
    void Deliver(const Tidings& tidings);
};
