#include "screens/common/start_popups.h"
#include "backend/backend_client.h"
#include "base/register.h"
#include "config/init_data.h"
#include "config/web_addresses.h"
#include "core/game_state_manager.h"
#include "services/init_data/init_data_manager.h"
#include "ui/framework/loading_screen.h"

namespace {
std::weak_ptr<UILostConnectionPopupDM> lastOpened;
}

void UILostConnectionPopup::Open() {
    const Type& type = TypeOf<UILostConnectionPopupDM>();
    if (!UIPopupGroup::IsPopupAvailable(type) || UIPopupGroup::IsPopupOpen(type)) return;
    auto popup = std::make_shared<UILostConnectionPopupDM>();
    lastOpened = popup;
    UIPopupGroup::Open(popup);
}

bool UILostConnectionPopup::AwaitsAnswer() {
    auto popup = lastOpened.lock();
    return popup && UIPopupGroup::IsInHistory(*popup);
}

void UILostConnectionPopup::OnReloadClick() {
    UIPopupGroup::Close(TypeOf<UILostConnectionPopupDM>(), GameStateManager::ReloadGame);
}

void UIForceGameUpdatePopup::OnGoToStoreButtonClick() { WebAddresses::Open(InitData::StoreURL()); }

void NetworkListener::Awake() {
    LoadingSentinel::onLoadingError.Add(this, [] {
        // The server has answered then, and the player has been told what it said.
        if (UIPopupGroup::IsPopupOpen(TypeOf<UIForceGameUpdatePopupDM>())) return;
        LogWarning("Connection lost! Displaying popup...");
        UILostConnectionPopup::Open();
    });
    BackendClient::onConnectionLost.Add(this, UILostConnectionPopup::Open);
    InitDataVersionCheckerManager::onGameOutdated.Add(
        this, [] { UIPopupGroup::Open(std::make_shared<UIForceGameUpdatePopupDM>()); });
}

REGISTER(UILostConnectionPopupDM);
REGISTER(UILostConnectionPopup);
REGISTER(UIForceGameUpdatePopupDM);
REGISTER(UIForceGameUpdatePopup);
REGISTER(NetworkListener);
