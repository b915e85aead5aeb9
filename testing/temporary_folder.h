#pragma once
#include <cstdlib>
#include <filesystem>
#include <string>

// A new folder, which goes with all that is in it.
struct TemporaryFolder {
    std::string path = std::filesystem::temp_directory_path() / "brickvolley-XXXXXX";

    TemporaryFolder() {
        if (!mkdtemp(path.data())) throw std::runtime_error("Can't make " + path);
    }
    ~TemporaryFolder() {
        std::error_code ignored;
        std::filesystem::remove_all(path, ignored);
    }
    TemporaryFolder(const TemporaryFolder&) = delete;
};
