#include "core/game_state.h"
#include <algorithm>
#include "base/register.h"
#include "engine/app/app.h"
#include "engine/app/input.h"
#include "engine/app/time.h"
#include "engine/scenes/scene.h"
#include "engine/ui/event_system.h"
#include "engine/ui/input_field.h"
#include "match/gameplay_controller.h"
#include "platform/adverts/advert_card.h"
#include "profile/tutorial_controller.h"

namespace {
constexpr float quitTime = 0.5f;  // seconds in which a second press of the back key quits
}

Event<> GameState::OnBackButtonPressed;
double GameState::_backButtonTime = 0;

void GameState::Enter() {
    RegisterEvents();
    EnableState();
}

void GameState::Exit() {
    UnregisterEvents();
    DisableState();
}

void GameState::EnableState() {
    _isActive = true;
    object->SetActive(true);
}

void GameState::DisableState() {
    _isActive = false;
    object->SetActive(false);
}

void GameState::CallAfterEnter() { std::exchange(callOnceAfterEnter, {})(); }

void GameState::Update() {
    if (Input::IsKeyDown("Escape") && !InputField::TakesEscape() && !AdvertCard::IsShown())
        EventSystem::ByHand([this] { OnBackButtonPress(); });
}

void GameState::OnBackButtonPress() {
    LogInfo("Back button was pressed!");
    if (EventSystem::OverlooksTaps()) return;  // and its repetition quits no game
    if (Time::Now() - _backButtonTime <= quitTime) App::Quit();
    _backButtonTime = Time::Now();
    // At the title a newcomer's lesson is still to come, and a dialog there goes away like any other.
    const bool isInLesson = GameplayController::Tutorial() &&
                            TutorialController::StepCompleted(TutorialController::NewStep::tutorial_start);
    if (!isInLesson) OnBackButtonPressed();
}

void AsyncGameState::ForceLoad() {
    for (const std::string& scene : SceneNames()) Scenes::Load(scene);
}

Routine AsyncGameState::LoadState() {
    for (const std::string& scene : SceneNames()) co_await Scenes::LoadAsync(scene);
}

Routine AsyncGameState::UnloadState() {
    std::vector<std::string> scenes = SceneNames();
    std::ranges::reverse(scenes);
    for (const std::string& scene : scenes) co_await Scenes::Unload(scene);
}

REGISTER(GameState);
REGISTER(AsyncGameState);
