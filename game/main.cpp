#include <cstdio>
#include <stdexcept>
#include <system_error>
#include "backend/backend_client.h"
#include "backend/line/server_route.h"
#include "base/log.h"
#include "base/log_output.h"
#include "engine/app/app.h"
#include "engine/draw/drawing.h"
#include "engine/draw/sprite.h"
#include "engine/objects/object.h"
#include "engine/scenes/resources.h"
#include "engine/scenes/scene.h"
#include "options.h"
#include "platform/stand_ins/local_games_service.h"
#include "platform/stand_ins/person_network.h"
#include "profile/tutorial_controller.h"
#include "pvp/game_pvp_game_state.h"
#include "services/analytics/analytics_manager.h"
#include "services/analytics/firebase_wrapper.h"
#include "ui/localization/localization_service.h"

namespace {
// Takes the picture that the command line asked for, and quits.
class Photographer : public Behaviour {
public:
    Routine Work(std::string file, float seconds, bool& isSaved) {
        co_await RealSeconds{seconds};
        co_await EndOfFrame{};
        isSaved = Drawing::SaveScreenshot(file);
        App::Quit();
    }
};

// A scene by itself, without the root: it gets what the root would have brought.
bool LoadAlone(const std::string& scene) {
    Object* analytics = Object::Create("Analytics");
    analytics->Add<FirebaseWrapper>();
    analytics->Add<AnalyticsManager>();
    if (scene == "GameplayPVP") Scenes::Load("UIGameplayPVP");
    return Scenes::Load(scene);
}

// The game trusts its content. An error in the figures ends it here, and so does a folder without pictures,
// which was never built.
bool IsContentUsable() {
    const int errors = ErrorCount();
    Resources::FindAsset("InitData");
    return ErrorCount() == errors && Sprite::Find("icon/back");
}

int Play(const Options& options) {
    if (!IsContentUsable()) return 1;
    if (!options.language.empty()) LocalizationService::SetCurrentLanguage(options.language);
    TutorialController::isSkipped = options.skipsTutorial;
    TutorialController::endsAtLogin = options.endsTutorial;
    GamePVPGameState::defaultArena = options.arena;
    if (!GamePVPGameState::SelectDefaultArena()) return 1;
    if (options.showsDevTools && !Scenes::Load("DevTools")) return 1;
    const bool needsNothing = options.scene == "Main" || options.scene == Options::editorScene;
    if (needsNothing ? !Scenes::Load(options.scene) : !LoadAlone(options.scene)) return 1;
    bool isDone = options.screenshot.empty();
    if (!isDone) {
        auto* photographer = Object::Create("Photographer")->Add<Photographer>();
        photographer->object->SurviveSceneLoads();
        photographer->StartRoutine(photographer->Work(options.screenshot, options.screenshotAfter, isDone));
    }
    App::Run();
    return isDone ? 0 : 1;
}
}  // namespace

int main(int count, char** arguments) {
    Options options;
    std::shared_ptr<ServerRoute> server;
    try {
        options = Options::Parse(count, arguments);
        if (options.help) {  // which leaves no trace on the disk
            std::fputs(Options::Usage().c_str(), stdout);
            return 0;
        }
        if (options.scene == "Main") server = ServerRoute::To(options.server);
    } catch (const std::invalid_argument& error) {
        std::fprintf(stderr, "%s\n\n%s", error.what(), Options::Usage().c_str());
        return 2;
    } catch (const std::system_error& error) {  // a full disk has no room for the server's folder
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
    LogOutput::SetVerbose(options.verbose);
    try {
        App::Start(options.app);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
    if (server) {
        SocialNetwork::instance = std::make_shared<PersonNetwork>();
        GamesService::instance = std::make_shared<LocalGamesService>();
    }
    BackendClient::SetRoute(std::move(server));
    int result = Play(options);
    App::Stop();
    BackendClient::SetRoute(nullptr);  // what was sent still leaves
    return result;
}
