/*
 * Opens the popups that stop the game and decides when the one for a lost connection goes away
 * again. NetworkListener turns events from loading, requests, login and the version check into
 * popups. The lost connection popup keeps the ids that still wait, and is closed once answers have
 * emptied that set. lastOpened remembers it after it is covered or closed, so that the listener
 * can close it at a match's start or bring it back in the main menu.
 */
#include "screens/common/start_popups.h"
#include <cstring>
#include "backend/backend_client.h"
#include "backend/line/server_route.h"
#include "base/register.h"
#include "config/init_data.h"
#include "config/web_addresses.h"
#include "core/game_state_manager.h"
#include "engine/app/app.h"
#include "engine/app/input.h"
#include "engine/app/time.h"
#include "engine/scenes/scene.h"
#include "engine/ui/text.h"
#include "match/gameplay_controller.h"
#include "screens/common/close_popup.h"
#include "services/init_data/init_data_manager.h"
#include "services/login/login_calls.h"
#include "social/engagement.h"
#include "ui/framework/loading_screen.h"

namespace {
constexpr const char* cantSave = "CANTSAVE";
constexpr float retryPause = 15;  // seconds; whoever is there taps sooner
// Nobody else holds one that was closed before it came up.
std::shared_ptr<UILostConnectionPopupDM> lastOpened;

// As a shell takes it too, and mostly on one line.
std::string FromHome(std::string path) {
    // The slash is part of the match: with /home/player as home, /home/player2/log stays whole.
    const char* home = std::getenv("HOME");
    if (home && *home && path.starts_with(Concat(home, "/"))) path.replace(0, std::strlen(home), "~");
    return path;
}
}  // namespace

void UILostConnectionPopup::Open(const std::string& messageId, const std::string& reason) {
    if (!UIPopupGroup::IsPopupAvailable(TypeOf<UILostConnectionPopupDM>())) return;
    auto popup = std::dynamic_pointer_cast<UILostConnectionPopupDM>(UIPopupGroup::CurrentPopupDM());
    // The popup on screen keeps its first reason; a second failure only adds its id to the wait.
    if (popup) return void(popup->unanswered.insert(messageId));
    popup = std::make_shared<UILostConnectionPopupDM>();
    const std::string serverLog = BackendClient::Route() ? BackendClient::Route()->FailureLog() : "";
    // Any text in the route's failure log outranks the reason that the caller gave.
    popup->reason = serverLog.empty() ? reason : cantSave;
    if (popup->reason == cantSave) popup->lookHere = serverLog.empty() ? App::DataFolder() : serverLog;
    popup->unanswered = {messageId};
    // With "a" and "b" waiting, the answer to "a" changes nothing on screen and the one to "b"
    // closes it. Answers to other ids erase nothing, so they can't start the closing again. The
    // weak pointer keeps this subscription from holding its own popup alive.
    BackendClient::onAnswer.Add(popup.get(), [weak = std::weak_ptr(popup)](const std::string& answered) {
        auto popup = weak.lock();
        if (popup->unanswered.erase(answered) > 0 && popup->unanswered.empty())
            Scenes::FindFirst<NetworkListener>()->StartRoutine(CloseWhenCurrent(popup));
    });
    lastOpened = popup;
    UIPopupGroup::Open(popup);
}

bool UILostConnectionPopup::AwaitsAnswer() {
    return UIPopupGroup::IsPopupOpen(TypeOf<UILostConnectionPopupDM>()) ||
           (lastOpened && UIPopupGroup::IsInHistory(*lastOpened));
}

void UILostConnectionPopup::OnUpdateView() {
    const std::string &reason = DataModel()->reason, &place = DataModel()->lookHere;
    _title->Key = Concat("POPUP_", reason, "_TITLE");
    _title->Localize();
    _text->Key = Concat("POPUP_", reason, "_TEXT");
    _text->SetFormatString(place.empty() ? "" : Concat("{0}\n", Text::Escape(FromHome(place))));
    _text->Localize();
}

void UILostConnectionPopup::OnReloadClick() {
    UIPopupGroup::Close(TypeOf<UILostConnectionPopupDM>(), GameStateManager::ReloadGame);
}

void UIForceGameUpdatePopup::OnGoToStoreButtonClick() { WebAddresses::Open(InitData::StoreURL()); }

void NetworkListener::Awake() {
    LoadingSentinel::onLoadingError.Add(this, [] {
        LogWarning("Connection lost! Displaying popup...");
        UILostConnectionPopup::Open();
    });
    BackendClient::onConnectionLost.Add(this, [](const auto& id) { UILostConnectionPopup::Open(id); });
    BackendClient::onWrongServer.Add(this, [] { UILostConnectionPopup::Open("", "WRONGSERVER"); });
    PlayFabLoginCalls::OnNewPlayerRefused.Add(this, [] { UILostConnectionPopup::Open("", "NONEWPLAYERS"); });
    PlayFabLoginCalls::OnDeviceIdRefused.Add(this, [] { UILostConnectionPopup::Open("", cantSave); });
    InitDataVersionCheckerManager::onGameOutdated.Add(
        this, [] { UIPopupGroup::Open(std::make_shared<UIForceGameUpdatePopupDM>()); });
    // Its only button would give the match up, whose start the server has just answered.
    GameplayController::onGameStarted.Add(this, [this](GameplayController*) {
        if (lastOpened && UIPopupGroup::IsInHistory(*lastOpened)) StartRoutine(CloseWhenCurrent(lastOpened));
    });
    // That has closed it, or the way to a friend's room, and not the player.
    UIPopupGroup::onPopupClosed.Add(this, [this](const Type& type) {
        const bool isInMatch =
            Engagement::IsInDuel() || GameStateManager::CurrentType() == GameStateType::GamePVE;
        // A popup that is still in the history is only covered, so it needs no reopening.
        if (&type == &TypeOf<UILostConnectionPopupDM>() && isInMatch && lastOpened &&
            !UIPopupGroup::IsInHistory(*lastOpened))
            StartRoutine(ReopenInMenu(lastOpened));
    });
    if (GameStateManager::WasRefreshed()) StartRoutine(TryAgainWhileAway());
}

// Holds the popup itself, as lastOpened may point to another by the time the menu is back. Answers
// that come in meanwhile still empty its set, and then it stays closed.
Routine NetworkListener::ReopenInMenu(std::shared_ptr<UILostConnectionPopupDM> popup) {
    while (GameStateManager::CurrentType() != GameStateType::MainMenu || GameStateManager::IsChanging() ||
           Engagement::IsInDuel())
        co_await NextFrame{};
    if (!popup->unanswered.empty()) UIPopupGroup::Open(popup);
}

// After a reload that nobody has asked for, nobody may be there to tap "Try again" either. But a start logs
// in, and that would take the player from another machine if he has gone on there.
Routine NetworkListener::TryAgainWhileAway() {
    // Empty until FindPlayer answers, then true or false. It is shared because the answer may come
    // after a tap has ended this routine.
    auto isHere = std::make_shared<std::optional<bool>>();
    for (float waited = 0; !*isHere; co_await NextFrame{}) {
        // One press ends the retries for good.
        if (Input::IsButtonDown()) co_return;
        // Only an unbroken wait counts: when the popup goes, the time starts again from 0. While
        // it stays, the question is repeated every 15 seconds until an answer comes.
        waited = UILostConnectionPopup::AwaitsAnswer() ? waited + Time::UnscaledDelta() : 0;
        if (waited < retryPause) continue;
        waited = 0;
        BackendClient::BeginStartUp();
        BackendClient::FindPlayer([isHere](bool found) { *isHere = found; });
    }
    // An answer of false ends the loop too, but without a refresh.
    if (**isHere) GameStateManager::RefreshGame();
}

REGISTER(UILostConnectionPopupDM);
REGISTER(UILostConnectionPopup);
REGISTER(UIForceGameUpdatePopupDM);
REGISTER(UIForceGameUpdatePopup);
REGISTER(NetworkListener);
