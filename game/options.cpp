#include "options.h"
#include <cstdio>
#include <cstdlib>

namespace {
// Where the desktop keeps what programs store: the variable's folder, or the default one below the home.
std::string DesktopFolder(const char* variable, const char* below) {
    if (const char* folder = std::getenv(variable); folder && *folder)
        return std::string(folder) + "/brickvolley";
    const char* home = std::getenv("HOME");
    return std::string(home ? home : ".") + below + "/brickvolley";
}
}  // namespace

std::string Options::Usage() {
    return "brickvolley [--data FOLDER] [--content FOLDER] [--size WIDTHxHEIGHT] [--scene NAME]\n"
           "            [--arena ID] [--screenshot FILE] [--after SECONDS]\n"
           "  --data     keeps the player's data in this folder, so that two players can run on one machine\n"
           "  --content  loads the game's content from there\n"
           "  --size     of the window, 540x960 unless given\n"
           "  --scene    starts with another scene\n"
           "  --arena    plays there: arena_1 to arena_5\n"
           "  --screenshot, --after  saves a picture of the window (PNG) after 2 or that many seconds, and "
           "quits\n"
           "  --help     says this\n";
}

bool Options::Parse(int count, char** arguments, Options& options) {
    options.app.dataFolder = DesktopFolder("XDG_DATA_HOME", "/.local/share");
    options.app.cacheFolder = DesktopFolder("XDG_CACHE_HOME", "/.cache");
    for (int i = 1; i < count; i += 2) {
        std::string name = arguments[i];
        if (name == "--help" || name == "-h") {
            options.help = true;
            return true;
        }
        if (i + 1 == count) return false;
        std::string value = arguments[i + 1];
        if (name == "--data") {
            options.app.dataFolder = value;
            options.app.cacheFolder = value + "/cache";
        } else if (name == "--content") {
            options.app.contentFolder = value;
        } else if (name == "--size") {
            if (std::sscanf(value.c_str(), "%dx%d", &options.app.width, &options.app.height) != 2)
                return false;
        } else if (name == "--scene") {
            options.scene = value;
        } else if (name == "--arena") {
            options.arena = value;
        } else if (name == "--screenshot") {
            options.screenshot = value;
        } else if (name == "--after") {
            options.screenshotAfter = std::strtof(value.c_str(), nullptr);
        } else {
            return false;
        }
    }
    return true;
}
