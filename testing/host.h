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

    // A file of the data folder. It counts from the server's next start, which is now.
    template <class Figures>
    void Change(TestServer& server, const std::string& name, const std::function<void(Figures&)>& change) {
        const std::string file = _content.path + "/data/" + name;
        Figures figures;
        if (!FromJson(ReadFile(file), figures)) throw std::runtime_error(file);
        change(figures);
        WriteFile(file, ToJson(figures));
        server.options.contentFolder = _content.path;
        server.Restart();
    }
    void ChangeArena(TestServer& server, const std::function<void(ArenaData&)>& change, size_t which = 0) {
        Change<ArenaConfigs>(server, "ArenaConfig.json",
                             [&](ArenaConfigs& arenas) { change(arenas.ArenaData.at(which)); });
    }

private:
    TemporaryFolder _content;
};
