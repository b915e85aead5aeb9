/*
 * Sends log lines to a file, to stderr if they are errors or the log is verbose, and from the main
 * thread to the handlers of onLogLine. WriteLog counts errors, puts the current LogPlace in front
 * of warnings and errors, and holds one mutex while it writes, so that lines of different threads
 * don't mix. LogOutput opens and closes the file under the same mutex.
 */
#include "base/log.h"
#include <fcntl.h>
#include <unistd.h>
#include <atomic>
#include <cerrno>
#include <cstdio>
#include <cstring>
#include <ctime>
#include <filesystem>
#include <mutex>
#include "base/log_event.h"
#include "base/log_output.h"

Event<const LogLine&> onLogLine;

namespace {
constexpr size_t longestLine = 16384;  // bytes of a line that reach the file

thread_local LogPlace* place = nullptr;
std::atomic<int> errorCount = 0;
std::atomic<bool> verbose = false;

bool IsMainThread() {
    thread_local const bool isMain = gettid() == getpid();
    return isMain;
}

// "2026-03-01 18:04:05.123 ", in UTC.
std::string TimeStamp() {
    timespec now;
    clock_gettime(CLOCK_REALTIME, &now);
    tm date;
    char text[64];
    size_t length = std::strftime(text, sizeof text, "%F %T", gmtime_r(&now.tv_sec, &date));
    std::snprintf(text + length, sizeof text - length, ".%03ld ", now.tv_nsec / 1'000'000);
    return text;
}

// Without a buffer: the lines before a crash are the ones that matter.
class LogFile {
public:
    bool Open(std::string path) {
        Close();
        _path = std::move(path);
        return Reopen();
    }
    void Close() {
        if (_descriptor >= 0) close(_descriptor);
        _descriptor = -1;
        _path.clear();
    }
    void Add(std::string_view text) {
        if (_path.empty()) return;
        std::string line = Concat(TimeStamp(), text.substr(0, longestLine), '\n');
        if (_descriptor >= 0 && _size + line.size() > LogOutput::largestFile) SetAside();
        // A path that couldn't be opened is kept and tried again with the next line, so logging
        // starts once it becomes possible.
        if (_descriptor < 0 && !Reopen()) return;
        if (write(_descriptor, line.data(), line.size()) > 0) _size += line.size();
    }

private:
    std::string _path;
    int _descriptor = -1;
    size_t _size = 0;

    bool Reopen() {
        _descriptor = open(_path.c_str(), O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, 0600);
        // The file may hold lines from an earlier run, and they count toward the limit.
        if (_descriptor >= 0) _size = size_t(lseek(_descriptor, 0, SEEK_END));
        return _descriptor >= 0;
    }
    void SetAside() {
        close(_descriptor);
        _descriptor = -1;
        // A file that can't be renamed is deleted, so that the next one starts empty instead of
        // staying above the limit.
        if (std::rename(_path.c_str(), (_path + ".old").c_str()) != 0) unlink(_path.c_str());
    }
};

std::mutex writing;
LogFile& File() {
    static LogFile& file = *new LogFile;  // static objects log before main and after it
    return file;
}
}  // namespace

void LogOutput::OpenFile(const std::string& path) {
    std::error_code told;  // by the opening
    std::filesystem::create_directories(std::filesystem::path(path).parent_path(), told);
    std::unique_lock lock(writing);
    if (File().Open(path)) return;
    const char* reason = std::strerror(errno);
    // LogError takes the same mutex, so it must be released first. The reason was read before,
    // while errno still belonged to the opening.
    lock.unlock();
    LogError("The log can't be written to ", path, ": ", reason);
}

void LogOutput::CloseFile() {
    std::lock_guard lock(writing);
    File().Close();
}

void LogOutput::SetVerbose(bool isVerbose) { verbose = isVerbose; }

int ErrorCount() { return errorCount; }

LogPlace::LogPlace(std::function<std::string()> tell) : _tell(std::move(tell)), _outer(place) {
    // Places form a stack for each thread: a new one remembers the outer one and puts it back at
    // its end, so they must end in reverse order, on the thread that made them.
    place = this;
}
LogPlace::~LogPlace() { place = _outer; }

void WriteLog(LogLevel level, std::string text) {
    if (level == LogLevel::Error) ++errorCount;
    if (place && level != LogLevel::Info) text = place->_tell() + text;
    // Indexed by the level, so the order must match LogLevel.
    const char* names[] = {"", "warning: ", "error: "};
    std::string line = names[int(level)] + text;
    {
        std::lock_guard lock(writing);
        File().Add(line);
        if (verbose || level == LogLevel::Error) std::fprintf(stderr, "%s\n", line.c_str());
    }
    // Outside the lock, so that a handler can log something itself without waiting for its own
    // thread.
    if (IsMainThread()) onLogLine({level, std::move(text)});
}

void event_detail::LogHandlerError(const char* what) { LogError("An event handler failed: ", what); }
