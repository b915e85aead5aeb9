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

std::optional<std::string> ReadWhole(const std::string& path,
                                     const std::function<bool(std::string_view)>& isUsable) {
    if (!std::filesystem::exists(path)) return {};
    std::string file = ReadFile(path);
    size_t end = file.size() - lastLineSize;
    bool hasSum = file.size() >= lastLineSize && file.compare(end, sumMark.size(), sumMark) == 0;
    std::string content = hasSum ? file.substr(0, end) : file;
    if ((!hasSum || file.ends_with(LastLine(content))) && isUsable(content)) return content;

    std::filesystem::rename(path, path + ".damaged");
    LogError(path, " is damaged, and was set aside");
    return {};
}

// A file that is written only once would else never get back a twin that it has lost.
void MendTwin(const std::string& path, std::string_view content,
              const std::function<bool(std::string_view)>& isUsable) {
    try {
        if (ReadWhole(TwinOf(path), isUsable) != content)
            WriteFile(TwinOf(path), Concat(content, LastLine(content)));
    } catch (const std::system_error& error) {
        LogError(error.what());  // the file itself is good
    }
}
}  // namespace

void WriteGuardedFile(const std::string& path, std::string_view content) {
    std::filesystem::create_directories(std::filesystem::path(path).parent_path());
    std::string file = Concat(content, LastLine(content));
    WriteFile(path, file);
    WriteFile(TwinOf(path), file);
}

std::optional<std::string> ReadGuardedFile(const std::string& path,
                                           const std::function<bool(std::string_view)>& isUsable) {
    if (std::optional<std::string> content = ReadWhole(path, isUsable)) {
        MendTwin(path, *content, isUsable);
        return content;
    }
    std::optional<std::string> content = ReadWhole(TwinOf(path), isUsable);
    if (!content) return {};
    try {
        WriteGuardedFile(path, *content);
        LogInfo(path, " was restored from its copy");
    } catch (const std::system_error& error) {
        LogError(error.what());  // a full disk must not keep the copy from being read
    }
    return content;
}
