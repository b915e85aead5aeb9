/*
 * Logs clicks on a daily bonus panel and starts or stops its countdown.
 */
#include "devtools/old_windows/spare_views.h"
#include "base/log.h"
#include "base/register.h"
#include "screens/chests/timer_panel.h"

void UIDailyBonusPanel::OnClick() { LogInfo("Daily bonus clicked"); }

void UIDailyBonusPanel::SetTimerPanel(bool isActive) {
    if (!isActive) return _timerPanel->DeInit();
    // The panel is initialized before it counts. At the end of the 60 minutes it calls
    // OnTimerFinished, which updates the view.
    _timerPanel->Init(this);
    _timerPanel->CountDown(TimeSpan::Minutes(60), {}, [this] { OnTimerFinished(); });
}

REGISTER(UIConfirmationPopupDM);
REGISTER(UIConfirmationPopup);
REGISTER(UIDailyBonusPanelDM);
REGISTER(UIDailyBonusPanel);
