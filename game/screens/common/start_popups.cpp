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

void UILostConnectionPopup::Open(bool isWrongServer) {
    const Type& type = TypeOf<UILostConnectionPopupDM>();
    if (!UIPopupGroup::IsPopupAvailable(type) || UIPopupGroup::IsPopupOpen(type)) return;
    auto popup = std::make_shared<UILostConnectionPopupDM>();
    popup->isWrongServer = isWrongServer;
    lastOpened = popup;
    UIPopupGroup::Open(popup);
}

bool UILostConnectionPopup::AwaitsAnswer() {
    auto popup = lastOpened.lock();
    return popup && UIPopupGroup::IsInHistory(*popup);
}

void UILostConnectionPopup::OnUpdateView() {
    _text->Key = DataModel()->isWrongServer ? "POPUP_WRONGSERVER_TEXT" : "POPUP_LOSTCONNECTION_TEXT";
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
    BackendClient::onConnectionLost.Add(this, [] { UILostConnectionPopup::Open(); });
    BackendClient::onWrongServer.Add(this, [] { UILostConnectionPopup::Open(true); });
    InitDataVersionCheckerManager::onGameOutdated.Add(
        this, [] { UIPopupGroup::Open(std::make_shared<UIForceGameUpdatePopupDM>()); });
}

REGISTER(UILostConnectionPopupDM);
REGISTER(UILostConnectionPopup);
REGISTER(UIForceGameUpdatePopupDM);
REGISTER(UIForceGameUpdatePopup);
REGISTER(NetworkListener);
