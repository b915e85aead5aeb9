/*
 * Reads and replaces whole files with plain POSIX calls, and finds paths beside the running
 * program. A failed open, read, write or rename ends in a std::system_error made from errno. New
 * content is written under a second name and then renamed over the old file, so a reader meets one
 * version or the other.
 */
#include "base/file.h"
#include <fcntl.h>
#include <unistd.h>
#include <cerrno>
#include <cstdio>
#include <filesystem>
#include <system_error>

namespace {
// An open file that closes itself.
struct Descriptor {
    int number;
    ~Descriptor() {
        if (number >= 0) close(number);
    }
};

[[noreturn]] void Fail(const char* what, const std::string& path) {
    throw std::system_error(errno, std::generic_category(), what + path);
}

bool WriteAll(int file, std::string_view content) {
    while (!content.empty()) {
        // A write may take just a part, so that part is cut off and the rest offered again. After
        // an interruption by a signal nothing is cut.
        ssize_t written = write(file, content.data(), content.size());
        if (written < 0 && errno != EINTR) return false;
        if (written > 0) content.remove_prefix(size_t(written));
    }
    // The data must be on disk before WriteFile renames, or a power cut could leave the final name
    // on an incomplete file.
    return fsync(file) == 0;
}
}  // namespace

std::string ReadFile(const std::string& path) {
    Descriptor file{open(path.c_str(), O_RDONLY | O_CLOEXEC)};
    if (file.number < 0) Fail("Can't read ", path);
    std::string content;
    char buffer[65536];
    while (ssize_t count = read(file.number, buffer, sizeof buffer)) {
        if (count < 0 && errno != EINTR) Fail("Can't read ", path);
        if (count > 0) content.append(buffer, size_t(count));
    }
    return content;
}

void WriteFile(const std::string& path, std::string_view content) {
    std::string unfinished = path + ".new";
    {
        Descriptor file{open(unfinished.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600)};
        if (file.number < 0 || !WriteAll(file.number, content)) Fail("Can't write ", path);
    }
    if (std::rename(unfinished.c_str(), path.c_str()) != 0) Fail("Can't write ", path);
}

std::string BesideProgram(std::string_view name) {
    return std::filesystem::read_symlink("/proc/self/exe").parent_path() / name;
}
