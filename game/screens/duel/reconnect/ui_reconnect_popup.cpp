/*
 * Shows a countdown while either side is disconnected. ReconnectPopups opens the matching popup
 * and closes it when a side returns, the time runs out or the duel ends. The popup itself draws
 * the seconds left and passes on a surrender. The opponent's variant differs in its timer event
 * and data model type.
 */
#include "screens/duel/reconnect/ui_reconnect_popup.h"
#include <algorithm>
#include <cmath>
#include "base/register.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "pvp/gameplay_controller_pvp.h"
#include "pvp/online/reconnect.h"
#include "screens/common/close_popup.h"
#include "ui/localization/gui_text.h"

Event<float>& UIReconnectPopup::TimerEvent() const { return GameplayStateReconnect::onDisconnectedTimer; }

Event<float>& UIOpponentReconnectPopup::TimerEvent() const {
    return GameplayStateReconnect::onOpponentDisconnectedTimer;
}

void UIReconnectPopup::OnPrepare() {
    LogInfo("Open popup ", NameOf(*TypeOfObject(*this)), " with ", NameOf(DataModelType()));
}

// The full time counts as not yet counting, so the popup opens with a full bar and no number.
void UIReconnectPopup::OnUpdateView() { OnTimer(GameplayStateReconnect::ReconnectTime); }

void UIReconnectPopup::OnTimer(float seconds) {
    // If ReconnectTime were 30, then 12.4 s left would show [12] and fill about 0.41 of the bar.
    // Negative times count as 0.
    seconds = std::max(seconds, 0.f);
    const bool isCounting = seconds < GameplayStateReconnect::ReconnectTime;
    _timerLabel->SetText(Concat(GuiText("POPUP_RECONNECT_RECONNECTING"),
                                isCounting ? Concat(" [", int(std::nearbyint(seconds)), "]") : ""));
    _timerSlider->fillAmount = seconds / GameplayStateReconnect::ReconnectTime;
}

void UIReconnectPopup::OnSurrenderButtonClick() {
    if (!UIPopupGroup::IsPopupOpen(DataModelType())) return;  // a tap while it leaves
    GameplayControllerPVP::onSurrender();
    // Listeners to the surrender may have closed the popup already.
    if (UIPopupGroup::IsPopupOpen(DataModelType())) Close();
}

void ReconnectPopups::Awake() {
    using Reconnect = GameplayStateReconnect;
    Reconnect::onDisconnected.Add(this, [this] { Open(std::make_shared<UIReconnectPopupDM>()); });
    Reconnect::onOpponentDisconnected.Add(this,
                                          [this] { Open(std::make_shared<UIOpponentReconnectPopupDM>()); });
    for (Event<>* onBack : {&Reconnect::onReconnected, &Reconnect::onOpponentReconnected})
        onBack->Add(this, [this] {
            LogInfo("Reconnected hide popup", bool(_open));
            SafeClose();
        });
    for (Event<float>* onTimer : {&Reconnect::onDisconnectedTimer, &Reconnect::onOpponentDisconnectedTimer})
        onTimer->Add(this, [this](float seconds) {
            if (seconds <= 0) SafeClose();
        });
    GameplayControllerPVP::OnEndGameRequestCall.Add(this, [this](GameplayController*) { SafeClose(); });
}

void ReconnectPopups::Open(std::shared_ptr<UIPopupDM> popup) {
    // Stops a close still under way for the previous popup before the new one opens.
    StopRoutines();
    UIPopupGroup::CloseAll();
    _open = popup;
    UIPopupGroup::Open(popup);
}

void ReconnectPopups::SafeClose() {
    // Emptying _open at once means that several reasons to close, such as the timer's end and the
    // duel's, start one closing only.
    if (_open) StartRoutine(CloseWhenCurrent(std::exchange(_open, nullptr)));
}

REGISTER(UIReconnectPopupDM);
REGISTER(UIOpponentReconnectPopupDM);
REGISTER(UIReconnectPopup);
REGISTER(UIOpponentReconnectPopup);
REGISTER(ReconnectPopups);
