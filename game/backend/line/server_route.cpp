/*
 * Leads to a server, either a remote one through TLS or this machine's own through the socket in
 * its folder. Both routes open their lines on a Network of their own. The local route can also
 * start the server as a detached process, and it learns of that process's end by asking whenever
 * StartServer, IsDown or FailureLog is called. Nothing here stops the server: it is told to end by
 * itself when idle.
 */
#include "backend/line/server_route.h"
#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>
#include <csignal>
#include <cstring>
#include <vector>
#include "backend/line/network.h"
#include "base/codec/digest.h"
#include "base/file.h"
#include "base/folder_lock.h"
#include "base/log.h"
#include "engine/app/app.h"
#include "protocol/wire/server_address.h"
#include "protocol/wire/server_folder.h"

namespace {
constexpr size_t keyDigits = 32;

class RemoteRoute : public ServerRoute {
public:
    // Port 0 is refused here, with the exception that To promises for a bad address.
    explicit RemoteRoute(ServerAddress address) : _address(std::move(address)) {
        if (_address.port == 0) throw std::invalid_argument("No server listens on port 0");
    }

    std::unique_ptr<Line> Open(const std::string& service) override {
        return _network.OpenRemote(_address, service);
    }

    // Only by what TLS proves, so that no server gets the login to another.
    std::string Key() const override {
        // With a fingerprint the key doesn't depend on host or port, so a server that moves keeps
        // it. Of the 64 hex digits of a SHA-256 the first 32 stay.
        return ToHex(Sha256(_address.fingerprint.empty() ? _address.Text() : _address.fingerprint))
            .substr(0, keyDigits);
    }

private:
    ServerAddress _address;
    Network _network;
};

// In a session of its own, without the game's terminal and files: it may outlive the game. 0 when it fails.
pid_t StartDetached(std::vector<std::string> command) {
    // posix_spawn wants writable pointers that end with a null. These point into the strings of
    // command, which must not change until the call is over.
    std::vector<char*> arguments;
    for (std::string& word : command) arguments.push_back(word.data());
    arguments.push_back(nullptr);

    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    for (int stream : {STDIN_FILENO, STDOUT_FILENO, STDERR_FILENO})
        posix_spawn_file_actions_addopen(&files, stream, "/dev/null", O_RDWR, 0);
    // Without this a server that outlives the game would keep the game's inherited files and
    // sockets open.
    posix_spawn_file_actions_addclosefrom_np(&files, STDERR_FILENO + 1);
    posix_spawnattr_t attributes;
    posix_spawnattr_init(&attributes);
    posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETSID);

    pid_t process = 0;
    // The error comes back as the result, not in errno. The program is taken as a path and isn't
    // searched for in PATH.
    int failure = posix_spawn(&process, arguments[0], &files, &attributes, arguments.data(), environ);
    posix_spawnattr_destroy(&attributes);
    posix_spawn_file_actions_destroy(&files);
    if (failure) LogError("Can't start ", command[0], ": ", std::strerror(failure));
    return failure ? 0 : process;
}

class LocalRoute : public ServerRoute {
public:
    LocalRoute(const std::string& folder, double idleTime)
        : _folder(std::make_shared<ServerFolder>(folder)), _idleTime(idleTime) {
        _folder->JoinAsPlayer();
    }

    std::unique_ptr<Line> Open(const std::string& service) override {
        return _network.OpenLocal(_folder, service);
    }
    std::string Key() const override { return "local"; }

    // When two games do this at once, one of their servers finds the folder taken, and ends.
    void StartServer() override {
        // Asked before _hasFailed is reset, since OwnServerRuns may set it while it collects a
        // server that has ended. The old failure is then forgotten for the new attempt.
        const bool isServed = OwnServerRuns() || _folder->HasListener();
        _hasFailed = false;
        if (isServed) return;
        std::vector<std::string> command{BesideProgram("brickvolley-server"), "--data", _folder->Path(),
                                         "--until-idle", ToText(_idleTime)};
        if (const std::string& content = App::ContentFolder(); !content.empty())
            command.insert(command.end(), {"--content", content});  // the same levels and prices
        _started = StartDetached(std::move(command));
    }

    bool IsDown() const override {
        // A server of our own that is still starting may not have the folder yet, so it counts as
        // up.
        if (OwnServerRuns()) return false;
        // Down if the folder can't be read, or if its lock can be had, which a running server
        // would prevent. The lock is a temporary and lasts no longer than this expression.
        return access(_folder->Path().c_str(), R_OK) != 0 || FolderLock(_folder->Path()).IsHeld();
    }
    std::string FailureLog() const override {
        // OwnServerRuns must come first, as it brings _hasFailed up to date.
        return isFailing || (!OwnServerRuns() && _hasFailed) ? _folder->LogPath() : "";
    }

private:
    std::shared_ptr<ServerFolder> _folder;
    double _idleTime;
    Network _network;
    // Mutable, since the const questions also collect the ended process.
    mutable pid_t _started = 0;
    mutable bool _hasFailed = false;

    // waitpid gives 0 while the process runs, and collects it once it has ended. Exit code 1 sets
    // _hasFailed; code 0 or death by a signal doesn't. _started then becomes 0, so that a process
    // id the system may use again isn't asked for.
    bool OwnServerRuns() const {
        int status = 0;
        if (!_started || waitpid(_started, &status, WNOHANG) == 0) return _started != 0;
        _hasFailed = WIFEXITED(status) && WEXITSTATUS(status) != 0;
        if (_hasFailed) LogError("The server has failed: see ", _folder->LogPath());
        _started = 0;
        return false;
    }
};
}  // namespace

std::shared_ptr<ServerRoute> ServerRoute::To(const std::string& address) {
    if (address.empty()) return ToLocal(ServerFolder::DefaultPath());
    return std::make_shared<RemoteRoute>(ServerAddress::Parse(address));
}

std::shared_ptr<ServerRoute> ServerRoute::ToLocal(const std::string& folder, double idleTime) {
    return std::make_shared<LocalRoute>(folder, idleTime);
}
