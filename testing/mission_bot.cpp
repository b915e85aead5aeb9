/*
 * Plays one level in the match scene by stepping the app's frames itself, and keeps the figures
 * that the mission has when it announces its end. The level and the test mode are global: they are
 * set before the scene loads and put back after it is unloaded.
 */
#include "testing/mission_bot.h"
#include <optional>
#include <stdexcept>
#include "core/time/delayed_job.h"
#include "engine/app/app.h"
#include "engine/app/time.h"
#include "engine/scenes/scene.h"
#include "match/aiming/auto_test_data.h"
#include "match/aiming/shoot_handler.h"
#include "match/level_data.h"
#include "match/match_mode.h"
#include "match/player_controller.h"
#include "pve/gameplay_controller_pve.h"

namespace {
constexpr double frameTime = 0.1, longestGame = 3600;  // seconds of the game's time

// Called after each frame, so it returns quietly while there is no player, no turn or a shot still
// under way.
void ShootForTheBot(BotGame::Aim* aim) {
    PlayerController* player = Scenes::FindFirst<GameplayControllerPVE>()->CurrentPlayer();
    if (!player) return;
    player->IsControlledByAI = false;
    if (player->HasTurn() && player->shootHandler->Status() == ShootState::CanShoot)
        player->shootHandler->MakeLocalShoot(aim(*player));
}
}  // namespace

BotGame BotGame::Play(const LevelData& level, Aim* aim) {
    std::optional<BotGame> game;
    Referable listener;
    GameplayControllerPVE::onTestGameEnded.Add(&listener, [&](bool) {
        auto* mission = Scenes::FindFirst<GameplayControllerPVE>();
        game = {mission->LocalPlayerWon, mission->Score(), mission->Rank(), mission->CurrentTurn()};
    });
    LevelData::current = std::make_shared<LevelData>(level);
    MatchMode::inTestMode = true;
    AutoTestData::Init();
    Scenes::Load("GameplayPVE");
    for (double time = 0; !game && time < longestGame; time += frameTime) {
        // At a time scale of 4 the frame gets 0.025 seconds, which make 0.1 of the game's time.
        App::Frame(frameTime / Time::Scale());
        if (aim && !game) ShootForTheBot(aim);
    }

    AutoTestData::Dispose();
    DelayedJob::AbortAll();
    Scenes::Unload("GameplayPVE");
    App::Frame(0);
    MatchMode::inTestMode = false;
    LevelData::current = nullptr;
    // Thrown after the clean-up, so a game that ran out of time leaves no test mode behind.
    if (!game) throw std::runtime_error("The bot's mission did not end");
    return *game;
}
