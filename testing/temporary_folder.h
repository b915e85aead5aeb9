#pragma once
#include <cstdlib>
#include <filesystem>
#include <string>

// A new folder, which goes with all that is in it.
struct TemporaryFolder {
    std::string path;

    explicit TemporaryFolder(const std::filesystem::path& parent = std::filesystem::temp_directory_path())
        : path(parent / "brickvolley-XXXXXX") {
        if (!mkdtemp(path.data())) throw std::runtime_error("Can't make " + path);
    }
    ~TemporaryFolder() {
        std::error_code ignored;
        std::filesystem::remove_all(path, ignored);
    }
    TemporaryFolder(const TemporaryFolder&) = delete;
};
