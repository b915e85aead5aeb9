#pragma once
#include <functional>
#include <string>

// A server's data folder, which is also where it and the games of its user find each other. The server holds
// a FolderLock on it and listens on the socket in it; every game holds a share of the lock "players".
class ServerFolder {
public:
    static std::string DefaultPath();  // one for each user

    explicit ServerFolder(std::string path);  // makes it, for its owner only; throws std::system_error
    ~ServerFolder();
    ServerFolder(const ServerFolder&) = delete;

    const std::string& Path() const { return _path; }
    std::string LogPath() const { return _path + "/server.log"; }
    std::string SocketPath() const;  // good within this process, while this object lives
    bool HasListener() const;

    // A game that has joined and then finds a listener can rely on it to stay: the server stops listening
    // only inside IfNoPlayers, and nobody joins meanwhile.
    void JoinAsPlayer();
    bool IfNoPlayers(const std::function<void()>& action);

private:
    std::string _path;
    int _folder = -1, _players = -1;
};
