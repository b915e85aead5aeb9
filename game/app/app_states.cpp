/*
 * Loads the login scenes, sends kept match reports from the main menu, and looks up entries in a
 * scene's list of states. InitializingGameState loads its scenes in Enter itself, because
 * ChangeState does that only for an AsyncGameState such as the main menu.
 */
#include "app/app_states.h"
#include <algorithm>
#include "backend/match_reports.h"
#include "base/register.h"
#include "core/sound/sound_manager.h"
#include "engine/scenes/scene.h"

namespace {
constexpr float reportPause = 10;  // seconds
}

void InitializingGameState::Enter() {
    GameState::Enter();
    Scenes::Load("UICommon");  // stays until a reload
    Scenes::Load("UILogin");
}

void InitializingGameState::Exit() {
    GameState::Exit();
    Scenes::Unload("UILogin");
}

void MainMenuGameState::Enter() {
    GameState::Enter();
    if (auto* sounds = SoundManager::Instance()) sounds->SetSoundEnabled(true);
    StartRoutine(ReportMatches());
}

// Those that were left before their result was reported. The server may know only later how a duel has ended.
Routine MainMenuGameState::ReportMatches() {
    while (true) {
        MatchReports::SendKept();
        // The first send comes before this pause, so entering the menu reports at once.
        co_await RealSeconds{reportPause};
    }
}

const GameStateItem* GameStates::GetGameStateItem(GameStateType type) const {
    auto item = std::ranges::find(stateItems, type, &GameStateItem::Type);
    // The pointer leads into stateItems and goes stale when that vector grows.
    return item == stateItems.end() ? nullptr : &*item;
}

const GameStateItem* GameStates::GetGameStateItem(const GameState* state) const {
    auto item = std::ranges::find_if(stateItems, [&](const GameStateItem& it) { return it.State == state; });
    return item == stateItems.end() ? nullptr : &*item;
}

REGISTER(InitializingGameState);
REGISTER(MainMenuGameState);
REGISTER(GamePVEGameState);
REGISTER(GameStates);
