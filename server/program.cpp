/*
 * Turns the command line into a ServerProgram and carries its run from claiming the data folder to
 * the end of the listener's loop. Parse only collects and checks options. Run then goes in a fixed
 * order: the folder's lock, the log file, the check of the accounts, the local socket, the Server,
 * and the network if it was asked for. The listener's loop does the serving, and the Server hands
 * work back to it through Post.
 */
#include "server/program.h"
#include <sys/resource.h>
#include <sys/stat.h>
#include <unistd.h>
#include <csignal>
#include <cstdio>
#include "base/file.h"
#include "base/folder_lock.h"
#include "base/log.h"
#include "base/log_output.h"
#include "base/parse_number.h"
#include "protocol/wire/server_folder.h"
#include "server/data_folder.h"
#include "server/server.h"
#include "server/wire/listener.h"

using namespace std::chrono_literals;
using std::chrono::steady_clock;

namespace {
constexpr auto lockPatience = 10s;  // with a server that is just starting or ending
constexpr auto lockPause = 10ms;

// With 24 players per address, one household may so hold 6 × 24 = 144 lines.
constexpr size_t linesOfAPlayer = 6;  // backend, rooms and chat, and again as many that died unnoticed
constexpr rlim_t mostNetworkLines = 4096, ownDescriptors = 128;

// Dividing a duration by 1ms gives a plain count of milliseconds.
UnixTime SystemTime() { return std::chrono::system_clock::now().time_since_epoch() / 1ms; }

// Milliseconds since the machine started, including the time it was suspended. Unlike SystemTime,
// it doesn't jump when somebody sets the clock.
UnixTime Uptime() {
    timespec time{};
    clock_gettime(CLOCK_BOOTTIME, &time);
    return time.tv_sec * UnixTime(1000) + time.tv_nsec / 1'000'000;
}

// None when another server serves this folder.
std::unique_ptr<FolderLock> Claim(const ServerFolder& folder) {
    for (auto end = steady_clock::now() + lockPatience; steady_clock::now() < end;) {
        auto lock = std::make_unique<FolderLock>(folder.Path());
        if (lock->IsHeld()) return lock;
        // A held lock together with a listener means a server in full service, so waiting is
        // useless. Without a listener it is just starting or ending, and another try may succeed.
        if (folder.HasListener()) break;
        std::this_thread::sleep_for(lockPause);
    }
    return nullptr;
}

void PrepareProcess() {
    // Files and sockets made from here on belong to this user alone, so this has to come before
    // the log and the socket.
    umask(0077);
    // Writing to a connection that the other side has closed would otherwise end the whole
    // process. Now the write fails with an error.
    std::signal(SIGPIPE, SIG_IGN);
}

// Every line is a file descriptor, and those of the network leave some to the players on this machine.
size_t RoomForNetworkLines() {
    rlimit files{};
    getrlimit(RLIMIT_NOFILE, &files);
    // Raises the soft limit to the hard one, which needs no privileges.
    files.rlim_cur = files.rlim_max;
    setrlimit(RLIMIT_NOFILE, &files);
    // Keeps 128 descriptors back, or half of them if there are few: a limit of 1024 leaves 1024 -
    // 128 = 896 for the network, 200 leaves 100, and a very high one is cut to 4096.
    return std::min(mostNetworkLines, files.rlim_cur - std::min(files.rlim_cur / 2, ownDescriptors));
}

// A server that began anew would know none of its players.
void CheckAccounts(const std::string& folder) {
    for (const char* present : {"certificate.pem", "key.pem", "accounts.db-wal"})
        RefuseWithout("accounts.db", folder, present);
}

void ListenToNetwork(Listener& listener, ServerAddress address, const Certificate& certificate) {
    try {
        address.fingerprint = certificate.Fingerprint();
        // The address is this function's own copy. The port that comes back goes into the printed
        // line, since it may differ from the one asked for, as with port 0.
        address.port = listener.ListenWithTls(address.host, address.port, certificate);
    } catch (const std::exception& error) {
        std::string_view why = error.what();
        // If there is no such place, find returns npos and the whole text stays.
        why = why.substr(0, why.find(" ["));  // Boost adds a place in its source
        throw std::runtime_error(Concat("Can't listen on ", address.host, ":", address.port, " with ",
                                        certificate.file, ": ", why));
    }
    // These two mean every interface of this machine, and nobody can connect to them from
    // elsewhere, so the line gets a word to replace.
    if (address.host == "0.0.0.0" || address.host == "::") address.host = "HOST";  // its names differ by home
    std::printf("./run --server %s\n", address.Text().c_str());
    // Output into a pipe or a file is buffered, and a reader would otherwise wait for the line
    // until the server ends.
    std::fflush(stdout);
}

double Seconds(const std::string& text) {
    auto seconds = ParseNumber<double>(text);
    // Text that can't be read becomes -1 and fails like a negative number. NaN fails the
    // comparison too, while 0 is accepted.
    if (seconds.value_or(-1) >= 0) return *seconds;
    throw std::invalid_argument(text + " is no number of seconds");
}

size_t Count(const std::string& text) {
    auto count = ParseNumber<size_t>(text);
    // Unreadable text becomes 0, which is refused as well, since nobody could come in.
    if (count.value_or(0) > 0) return *count;
    throw std::invalid_argument(text + " is no number of players");
}

AppVersion Version(const std::string& text) {
    if (auto version = ParseAppVersion(text)) return *version;
    throw std::invalid_argument(text + " is no version of three numbers");
}
}  // namespace

const char* ServerProgram::Usage() {
    return "brickvolley-server [OPTION]...\n"
           "  --listen HOST:PORT      also serves other machines, over TLS, and prints the line for friends\n"
           "  --certificate FILE      with --key FILE: PEM files, in place of those that it makes itself\n"
           "  --players-per-address N  may come from one address, as from a school; unless given, 24\n"
           "  --data FOLDER           of the accounts; unless given, where this user's games look for it\n"
           "  --content FOLDER        holds the configuration, in data/\n"
           "  --oldest-version X.Y.Z  asks older games to update\n"
           "  --until-idle SECONDS    ends when it has had no player for so long\n"
           "  --verbose               shows every line of the log\n"
           "  --help                  says this\n";
}

ServerProgram ServerProgram::Parse(const std::vector<std::string>& arguments) {
    ServerProgram program;
    // The defaults come first, so that options simply overwrite them. An option given twice keeps
    // its last value.
    program.settings.dataFolder = ServerFolder::DefaultPath();
    program.settings.contentFolder = BesideProgram("content");
    Certificate given;
    for (auto next = arguments.begin(); next != arguments.end();) {
        const std::string& name = *next++;
        // Takes the argument after the option and moves past it, so the loop goes on with the next
        // name. An empty text counts as missing.
        auto value = [&]() -> const std::string& {
            if (next == arguments.end() || next->empty())
                throw std::invalid_argument(name + " needs a value");
            return *next++;
        };
        if (name == "--listen")
            program.listen = ServerAddress::Parse(value());
        else if (name == "--certificate")
            given.file = value();
        else if (name == "--key")
            given.keyFile = value();
        else if (name == "--players-per-address")
            program.settings.playersPerAddress = Count(value());
        else if (name == "--data")
            program.settings.dataFolder = value();
        else if (name == "--content")
            program.settings.contentFolder = value();
        else if (name == "--oldest-version")
            program.settings.oldestVersion = Version(value());
        else if (name == "--until-idle")
            program.idleTime = Seconds(value());
        else if (name == "--verbose")
            program.isVerbose = true;
        else if (name == "--help" || name == "-h")
            program.wantsHelp = true;
        else
            throw std::invalid_argument("There is no option " + name);
    }
    // Checked after the loop, so the two options may stand in either order.
    if (given.file.empty() != given.keyFile.empty())
        throw std::invalid_argument("--certificate and --key go together");
    if (!given.file.empty()) program.certificate = given;
    return program;
}

void ServerProgram::Run() const {
    PrepareProcess();
    LogOutput::SetVerbose(isVerbose);
    ServerFolder folder(settings.dataFolder);
    auto lock = Claim(folder);
    if (!lock && idleTime && !listen) return;  // two games started at once, and the other one's serves both
    if (!lock)
        throw std::runtime_error("Another server runs on " + folder.Path() +
                                 "; a game's own ends soon after the game");
    // Only the holder of the lock gets here, so two servers never write to the same log.
    LogOutput::OpenFile(folder.LogPath());
    CheckAccounts(folder.Path());

    // Listening comes first: clients that knock meanwhile wait, and need no second try.
    Listener listener({.linesPerHousehold = linesOfAPlayer * settings.playersPerAddress,
                       .networkLines = RoomForNetworkLines()});
    listener.StopOnSignals();
    listener.ListenLocally(folder.SocketPath());
    // The Server is declared after the listener and so destroyed before it, which keeps the
    // captured reference valid for as long as the Server can post work.
    Server server(settings, SystemTime, Uptime,
                  [&](std::function<void()> work) { listener.Post(std::move(work)); });
    if (listen)
        ListenToNetwork(listener, *listen, certificate ? *certificate : Certificate::OwnIn(folder.Path()));

    // Starts at the present, so a new server waits the full idle time for its first player.
    auto lastBusy = steady_clock::now();
    // Each check that finds a connection or a player moves lastBusy. With an idle time of 30
    // seconds and the last busy check at second 100, the first idle check at second 130 or later
    // stops the listener.
    auto endIfIdle = [&] {
        auto now = steady_clock::now();
        bool isIdle = listener.ConnectionCount() == 0 && folder.IfNoPlayers([&] {
            if (std::chrono::duration<double>(now - lastBusy).count() >= *idleTime) listener.Stop();
        });
        if (!isIdle) lastBusy = now;
    };
    LogInfo("Serving, as process ", getpid());
    listener.Run(server, idleTime ? std::function<void()>(endIfIdle) : nullptr);
    LogInfo("Ending");
}
