/*
 * Turns the command line into an Options value and works out the default folders for data and
 * cache. Parse walks the arguments once from left to right, and of two options that set the same
 * field the later one wins. Most results go into the returned value, but the level editor's
 * request and the picked avatars are kept outside it, in EditorRequest and Lineup. An unknown
 * option, a missing value or one that fails its check throws std::invalid_argument.
 */
#include "options.h"
#include <cstdio>
#include <cstdlib>
#include <stdexcept>
#include "base/parse_number.h"
#include "core/editor_request.h"
#include "pvp/lineup.h"
#include "ui/localization/localization_service.h"

namespace {
// Where the desktop keeps what programs store: the variable's folder, or the default one below the home.
std::string DesktopFolder(const char* variable, const char* below) {
    // A variable that is set but empty counts as not set. With HOME=/home/me and no XDG_DATA_HOME
    // the data goes to /home/me/.local/share/brickvolley; without HOME the path starts at the
    // current folder.
    if (const char* folder = std::getenv(variable); folder && *folder)
        return std::string(folder) + "/brickvolley";
    const char* home = std::getenv("HOME");
    return std::string(home ? home : ".") + below + "/brickvolley";
}
}  // namespace

// This text and the branches of Parse are kept in step by hand, so a new option needs a change in
// both.
std::string Options::Usage() {
    return "brickvolley [OPTION ...]\n"
           "  --server ADDRESS     plays on that server, as it printed it; else on this machine's own\n"
           "  --language en|pl     of all texts, from now on\n"
           "  --data FOLDER        keeps the player's data there, so that two can play on one machine\n"
           "  --size WIDTHxHEIGHT  of the window, else what fits the screen\n"
           "  --verbose            shows the whole log on the terminal, not only errors\n"
           "  --help               says this\n"
           "For developers:\n"
           "  --edit NAME          opens that level, or a new one, in the level editor\n"
           "  --import FILE        with --edit: shows a level of eleven columns, to take it over\n"
           "  --dev                lets the key ` open the terminal, and S take pictures; so does --edit\n"
           "  --content FOLDER     takes the game's content from there, built like build/release/content\n"
           "  --skip-tutorial      ends it for good; --scene, --arena and --avatars skip it in their start\n"
           "  --scene NAME         starts with another scene, without a server\n"
           "  --arena ID           plays there unless another is chosen: arena_1 to arena_5\n"
           "  --avatars ID,ID      picks yours and the bot's, with levels if you like: kovemi,orvex:5\n"
           "  --screenshot FILE    saves a picture of the window (PNG) and quits\n"
           "  --after SECONDS      when to take that picture, 2 unless given\n";
}

Options Options::Parse(int count, char** arguments) {
    Options options;
    options.app.width = options.app.height = 0;  // as the desktop has room
    options.app.dataFolder = DesktopFolder("XDG_DATA_HOME", "/.local/share");
    options.app.cacheFolder = DesktopFolder("XDG_CACHE_HOME", "/.cache");
    std::string importFile;
    for (int i = 1; i < count; ++i) {
        std::string name = arguments[i];
        // Moves i on to the value, so that the loop continues behind it; if the option came last,
        // i reaches count and this throws. wrongValue quotes arguments[i], so it may only be used
        // after value() has been called.
        auto value = [&]() -> std::string {
            if (++i == count) throw std::invalid_argument(name + " needs a value");
            return arguments[i];
        };
        auto wrongValue = [&] { return std::invalid_argument(name + " can't be " + arguments[i]); };

        // Stands apart from the chain below, because these three names have branches of their own
        // there.
        if (name == "--scene" || name == "--arena" || name == "--avatars") options.skipsTutorial = true;
        if (name == "--help" || name == "-h") {
            // Parsing goes on, so a wrong option after this one still throws.
            options.help = true;
        } else if (name == "--verbose") {
            options.verbose = true;
        } else if (name == "--skip-tutorial") {
            options.skipsTutorial = options.endsTutorial = true;
        } else if (name == "--data") {
            options.app.dataFolder = value();
            // The cache moves along, so two players on one machine share neither folder: --data
            // /tmp/b keeps it in /tmp/b/cache.
            options.app.cacheFolder = options.app.dataFolder + "/cache";
        } else if (name == "--content") {
            options.app.contentFolder = value();
        } else if (name == "--size") {
            int &width = options.app.width, &height = options.app.height;
            // Both numbers must be read: 1280x720 gives 2 and passes, 1280 alone gives 1 and is
            // refused. So is 0x720, as 0 is kept for a size that nobody chose.
            if (std::sscanf(value().c_str(), "%dx%d", &width, &height) != 2 || width < 1 || height < 1)
                throw wrongValue();
        } else if (name == "--server") {
            options.server = value();
        } else if (name == "--language") {
            options.language = value();
            if (options.language != LanguageInfo::English.Abbreviation &&
                options.language != LanguageInfo::Polish.Abbreviation)
                throw wrongValue();
        } else if (name == "--scene") {
            options.scene = value();
        } else if (name == "--edit") {
            EditorRequest::level = value();
            if (!EditorRequest::IsLevelName(EditorRequest::level)) throw wrongValue();
            options.scene = editorScene;
            options.showsDevTools = options.skipsTutorial = true;
        } else if (name == "--import") {
            importFile = value();
        } else if (name == "--dev") {
            options.showsDevTools = true;
        } else if (name == "--arena") {
            options.arena = value();
        } else if (name == "--avatars") {
            // Pick keeps the choice itself and only reports whether it could use the text.
            if (!Lineup::Pick(value())) throw wrongValue();
        } else if (name == "--screenshot") {
            options.screenshot = value();
        } else if (name == "--after") {
            // Text that is no number becomes -1, so the one test below refuses it along with
            // negative times. 0 is allowed.
            options.screenshotAfter = ParseNumber<float>(value()).value_or(-1);
            if (options.screenshotAfter < 0) throw wrongValue();
        } else {
            throw std::invalid_argument("There is no option " + name);
        }
    }
    // Checked after the loop, so that --import may stand before or after --edit. A --scene behind
    // --edit can also lead here, because it replaces the editor's scene.
    if (!importFile.empty() && options.scene != editorScene)
        throw std::invalid_argument("--import needs --edit");
    EditorRequest::importFile = importFile;
    return options;
}
