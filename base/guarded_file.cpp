#include "base/guarded_file.h"
#include <filesystem>
#include "base/codec/digest.h"
#include "base/file.h"
#include "base/log.h"

namespace {
constexpr std::string_view sumMark = "\n// ";
constexpr size_t sumDigits = 16, lastLineSize = sumMark.size() + sumDigits + 1;

std::string LastLine(std::string_view content) {
    return Concat(sumMark, ToHex(Sha256(content)).substr(0, sumDigits), '\n');
}

std::string TwinOf(const std::string& path) { return path + ".copy"; }

struct Whole {
    std::string content;
    bool isProven;  // by its checksum
};

std::optional<Whole> ReadWhole(const std::string& path,
                               const std::function<bool(std::string_view)>& isUsable) {
    if (!std::filesystem::exists(path)) return {};
    std::string file = ReadFile(path);
    size_t end = file.size() - lastLineSize;
    bool hasSum = file.size() >= lastLineSize && file.compare(end, sumMark.size(), sumMark) == 0;
    std::string content = hasSum ? file.substr(0, end) : file;
    if ((!hasSum || file.ends_with(LastLine(content))) && isUsable(content)) return Whole{content, hasSum};

    std::filesystem::rename(path, path + ".damaged");
    LogError(path, " is damaged, and was set aside");
    return {};
}

// The file may have been put there by hand, and its twin be the only one that is left of the one before.
void SetAside(const std::string& path) {
    int number = 1;
    while (std::filesystem::exists(Concat(path, ".", number))) ++number;
    std::filesystem::rename(path, Concat(path, ".", number));
}

// A file that is written only once would else never get back a twin that it has lost.
void MendTwin(const std::string& path, std::string_view content,
              const std::function<bool(std::string_view)>& isUsable) {
    try {
        std::optional<Whole> twin = ReadWhole(TwinOf(path), isUsable);
        if (twin && twin->content == content) return;
        if (twin && twin->isProven) SetAside(TwinOf(path));
        WriteFile(TwinOf(path), Concat(content, LastLine(content)));
    } catch (const std::system_error& error) {
        LogError(error.what());  // the file itself is good
    }
}
}  // namespace

// The old twin goes first: after a kill in between, one of other content would look like the work of
// somebody's hands.
void WriteGuardedFile(const std::string& path, std::string_view content) {
    std::filesystem::create_directories(std::filesystem::path(path).parent_path());
    std::filesystem::remove(TwinOf(path));
    std::string file = Concat(content, LastLine(content));
    WriteFile(path, file);
    WriteFile(TwinOf(path), file);
}

std::optional<std::string> ReadGuardedFile(const std::string& path,
                                           const std::function<bool(std::string_view)>& isUsable) {
    if (std::optional<Whole> file = ReadWhole(path, isUsable)) {
        MendTwin(path, file->content, isUsable);
        return file->content;
    }
    std::optional<Whole> twin = ReadWhole(TwinOf(path), isUsable);
    if (!twin) return {};
    try {
        WriteGuardedFile(path, twin->content);
        LogInfo(path, " was restored from its copy");
    } catch (const std::system_error& error) {
        LogError(error.what());  // a full disk must not keep the copy from being read
    }
    return twin->content;
}
