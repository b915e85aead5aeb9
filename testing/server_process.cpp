/*
 * Runs the server program as a child process on a data folder and holds on to it until it is
 * stopped. The constructor forks, sends the child's standard output to a file in that folder and
 * polls until the server can be reached: by a printed line with --listen, by the folder's listener
 * otherwise. Stop signals the child, reaps it and forgets its id, so a later call does nothing.
 */
#include "testing/server_process.h"
#include <fcntl.h>
#include <sys/prctl.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>
#include <algorithm>
#include <stdexcept>
#include <thread>
#include <utility>
#include "backend/line/server_route.h"
#include "base/file.h"
#include "protocol/wire/server_folder.h"

using namespace std::chrono_literals;

ServerProcess::ServerProcess(std::string dataFolder, std::vector<std::string> options, unsigned descriptors)
    : _folder(std::move(dataFolder)) {
    ServerFolder folder(_folder);
    bool printsAddress = std::ranges::count(options, "--listen");
    options.insert(options.begin(), {BesideProgram("brickvolley-server"), "--data", _folder});
    // The pointers lead into options, whose strings must stay unchanged until execv.
    std::vector<char*> arguments;
    for (std::string& word : options) arguments.push_back(word.data());
    arguments.push_back(nullptr);

    // Emptied before the fork, or a line from an earlier run in this folder would pass for the new
    // address.
    std::string output = _folder + "/output";
    WriteFile(output, "");
    _id = fork();
    if (_id < 0) throw std::runtime_error("Can't start the server");
    if (_id == 0) {
        prctl(PR_SET_PDEATHSIG, SIGKILL);  // a test that crashes leaves nothing behind
        std::signal(SIGHUP, SIG_DFL);      // which a test run under nohup ignores
        if (rlimit files{descriptors, descriptors}; descriptors) setrlimit(RLIMIT_NOFILE, &files);
        // The copy that dup2 makes lacks O_CLOEXEC, so only standard output outlives execv.
        dup2(open(output.c_str(), O_WRONLY | O_CLOEXEC), STDOUT_FILENO);
        execv(arguments[0], arguments.data());
        // Reached only if execv fails.
        _exit(127);
    }

    while (printsAddress ? !ReadFile(output).ends_with('\n') : !folder.HasListener()) {
        if (waitpid(_id, nullptr, WNOHANG) != 0) throw std::runtime_error("The server ended at its start");
        std::this_thread::sleep_for(2ms);
    }
    if (!printsAddress) return;
    _address = ReadFile(output);
    _address.pop_back();
    // Keeps the last word: "Ready at host:123" becomes "host:123".
    _address.erase(0, _address.rfind(' ') + 1);
}

int ServerProcess::Stop(int signal) {
    if (!_id) return -1;
    int status = 0;
    kill(_id, signal);
    waitpid(std::exchange(_id, 0), &status, 0);
    return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
}

std::shared_ptr<ServerRoute> ServerProcess::LocalRoute() const { return ServerRoute::ToLocal(_folder); }
