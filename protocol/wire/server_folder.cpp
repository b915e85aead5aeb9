/*
 * Lets a server and its user's games find each other through one folder. Games take a shared flock
 * on the file "players", and IfNoPlayers acts only if it isn't refused the exclusive one. Both
 * rest on the descriptors that the constructor opens and the destructor closes.
 */
#include "protocol/wire/server_folder.h"
#include <fcntl.h>
#include <sys/file.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>
#include <filesystem>
#include "base/text.h"

std::string ServerFolder::DefaultPath() {
    if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data)
        return Concat(data, "/brickvolley-server");
    const char* home = std::getenv("HOME");
    return Concat(home ? home : ".", "/.local/share/brickvolley-server");
}

ServerFolder::ServerFolder(std::string path) : _path(std::filesystem::absolute(path)) {
    if (std::filesystem::create_directories(_path))
        std::filesystem::permissions(_path, std::filesystem::perms::owner_all);
    _folder = open(_path.c_str(), O_PATH | O_DIRECTORY | O_CLOEXEC);
    if (_folder >= 0) _players = openat(_folder, "players", O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    if (_players >= 0) return;
    // Takes errno before close can change it. The destructor doesn't run after a throwing
    // constructor, so the folder is closed here.
    std::system_error error(errno, std::generic_category(), "Can't use " + _path);
    if (_folder >= 0) close(_folder);
    throw error;
}

ServerFolder::~ServerFolder() {
    close(_players);
    close(_folder);
}

// A socket's path has room for 107 bytes, which the folder's own may exceed.
std::string ServerFolder::SocketPath() const { return Concat("/proc/self/fd/", _folder, "/socket"); }

bool ServerFolder::HasListener() const {
    sockaddr_un address{AF_UNIX, {}};
    // copy writes no terminator; the zeroed last byte serves as one.
    SocketPath().copy(address.sun_path, sizeof address.sun_path - 1);
    int probe = socket(AF_UNIX, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    if (probe < 0) return false;
    bool listens =
        connect(probe, reinterpret_cast<sockaddr*>(&address), sizeof address) == 0 || errno == EAGAIN;
    close(probe);
    return listens;
}

void ServerFolder::JoinAsPlayer() {
    // Waits while the exclusive lock is held, and starts again when a signal interrupts.
    while (flock(_players, LOCK_SH) != 0 && errno == EINTR) {
    }
}

bool ServerFolder::IfNoPlayers(const std::function<void()>& action) {
    if (flock(_players, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK) return false;
    action();
    flock(_players, LOCK_UN);
    return true;
}
