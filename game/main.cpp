#include <cstdio>
#include <stdexcept>
#include "base/log_output.h"
#include "config/arena_set.h"
#include "engine/app/app.h"
#include "engine/draw/drawing.h"
#include "engine/objects/object.h"
#include "engine/scenes/resources.h"
#include "engine/scenes/scene.h"
#include "options.h"

namespace {
// Takes the picture that the command line asked for, and quits.
class Photographer : public Behaviour {
public:
    Routine Work(std::string file, float seconds) {
        co_await RealSeconds{seconds};
        co_await EndOfFrame{};
        Drawing::SaveScreenshot(file);
        App::Quit();
    }
};

int Play(const Options& options) {
    if (!Resources::FindAsset<ArenaSet>("ArenaSet")->SelectArena(options.arena)) {
        LogError("There is no arena ", options.arena);
        return 1;
    }
    if (options.scene == "GameplayPVP") Scenes::Load("UIGameplayPVP");
    if (!Scenes::Load(options.scene)) return 1;
    if (!options.screenshot.empty()) {
        auto* photographer = Object::Create("Photographer")->Add<Photographer>();
        photographer->object->SurviveSceneLoads();
        photographer->StartRoutine(photographer->Work(options.screenshot, options.screenshotAfter));
    }
    App::Run();
    return 0;
}
}  // namespace

int main(int count, char** arguments) {
    Options options;
    try {
        options = Options::Parse(count, arguments);
    } catch (const std::invalid_argument& error) {
        std::fprintf(stderr, "%s\n\n%s", error.what(), Options::Usage().c_str());
        return 2;
    }
    if (options.help) {
        std::fputs(Options::Usage().c_str(), stdout);
        return 0;
    }
    LogOutput::SetVerbose(options.verbose);
    try {
        App::Start(options.app);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
    int result = Play(options);
    App::Stop();
    return result;
}
