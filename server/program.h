#pragma once
#include <optional>
#include <string>
#include <vector>
#include "protocol/wire/server_address.h"
#include "server/settings.h"
#include "server/wire/certificate.h"

// brickvolley-server: what its command line asks for, and the run from its start to its end.
struct ServerProgram {
    ServerSettings settings;
    std::optional<ServerAddress> listen;
    std::optional<Certificate> certificate;
    std::optional<double> idleTime;  // seconds without a player after which it ends
    bool isVerbose = false, wantsHelp = false;

    static const char* Usage();
    static ServerProgram Parse(const std::vector<std::string>& arguments);  // throws std::invalid_argument
    void Run() const;                                                       // throws when it can't start
};
