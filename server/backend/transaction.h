#pragma once
#include <optional>
#include <string>
#include <vector>
#include "protocol/wire/backend_error.h"
#include "server/backend/account.h"
#include "server/wire/origin.h"

class Newcomers;
struct ServerSettings;

struct Session {
    int64_t row;
    int64_t account;
    std::string ticketHash;
};

struct PushMessage {
    int64_t account;
    std::string message;
};

// What a call has to tell once it is on disk.
struct Tidings {
    std::vector<PushMessage> pushes;
    std::vector<std::string> withChangedFriends;  // ids
};

// One call while it runs, on the database's thread.
struct ServerTransaction {
    Database& db;
    const Configuration& config;
    const ServerSettings& settings;
    Random& chance;
    Newcomers& newcomers;
    UnixTime now;
    UnixTime uptime;  // nobody sets this clock; its times compare only within one run
    std::string run;  // the server's, without a break

    std::optional<Session> session = {};  // the connection's; a login replaces it
    std::vector<ServerLogLine> logs = {};
    Tidings tidings = {};
    Origin origin = {};  // of the caller
};
