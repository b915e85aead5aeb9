#pragma once
#include <filesystem>
#include <functional>
#include <stdexcept>
#include "base/file.h"
#include "base/json.h"
#include "protocol/config/arena_data.h"
#include "testing/temporary_folder.h"
#include "testing/test_server.h"

// Whoever runs the server, with a copy of the game's data.
class Host {
public:
    Host() { std::filesystem::copy(BesideProgram("content/data/"), _content.path + "/data"); }

    // It counts from the server's next start, which is now.
    void ChangeArena(TestServer& server, const std::function<void(ArenaData&)>& change, size_t which = 0) {
        const std::string file = _content.path + "/data/ArenaConfig.json";
        ArenaConfigs arenas;
        if (!FromJson(ReadFile(file), arenas)) throw std::runtime_error(file);
        change(arenas.ArenaData.at(which));
        WriteFile(file, ToJson(arenas));
        server.options.contentFolder = _content.path;
        server.Restart();
    }

private:
    TemporaryFolder _content;
};
