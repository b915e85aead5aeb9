#include "core/game_state.h"
#include <algorithm>
#include "base/register.h"
#include "engine/app/app.h"
#include "engine/app/input.h"
#include "engine/app/time.h"
#include "engine/scenes/scene.h"
#include "engine/ui/event_system.h"
#include "engine/ui/input_field.h"
#include "engine/ui/tap_guard.h"
#include "match/gameplay_controller.h"
#include "platform/adverts/advert_card.h"
#include "profile/tutorial_controller.h"
#include "screens/quit/ui_quit_game_popup.h"

namespace {
constexpr float quitTime = 0.5f;  // seconds in which a second press of the back key quits
}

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
    if (TapGuard::OverlooksTaps()) return;  // and its repetition quits no game
    if (Time::SinceStart() - _backButtonTime <= quitTime) App::Quit();
    const std::shared_ptr<UIPopupDM> window = UIPopupGroup::CurrentPopupDM();
    // At the title a newcomer's lesson is still to come, and a dialog there goes away like any other.
    const bool isInLesson = GameplayController::Tutorial() &&
                            TutorialController::StepCompleted(TutorialController::NewStep::tutorial_start);
    if (!isInLesson) OnBackButtonPressed();
    // A window that takes no notice is what he wants to leave by pressing again, and not the game. Only one
    // asks about the game itself.
    const bool isIgnored = window && UIPopupGroup::CurrentPopupDM() == window;
    if (!isIgnored || UIPopupGroup::IsPopupOpen(TypeOf<UIQuitGamePopupDM>()))
        _backButtonTime = Input::EarliestTime();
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
