/*
 * Counts down to an end time that is fixed when the panel is prepared, so slow or skipped frames
 * don't stretch it. CountDown builds a data model and prepares the panel with it; from then on
 * Update refreshes the view until the end has passed or Stop is called. The second shown last
 * decides whether a refresh changes anything.
 */
#include "screens/chests/timer_panel.h"
#include <algorithm>
#include <climits>
#include <cmath>
#include "base/date_conversions.h"
#include "base/format.h"
#include "base/register.h"
#include "config/time_manager.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "profile/chests/chest_slots_system.h"
#include "ui/localization/gui_text.h"
#include "ui/localization/sprite_strings.h"

void UITMPTimerPanel::CountDown(TimeSpan left, TimeSpan total, std::function<void()> onFinished) {
    auto countdown = std::make_shared<UITMPTimerPanelDM>();
    countdown->TimeSpan = left;
    countdown->TotalTimeInSeconds = int(total.TotalSeconds());
    countdown->OnFinished = std::move(onFinished);
    Prepare(countdown);
}

void UITMPTimerPanel::OnPrepare() {
    _startTime = TimeManager::UtcNow();
    _endTime = _startTime + DataModel()->TimeSpan;
    _lastTotalSeconds = -1;
    _isPrepared = true;
    _finished = false;
    ShowBarAndPrice(0);
}

void UITMPTimerPanel::Update() {
    if (_isPrepared) UpdateView();
}

// It acts only when the rounded second changes, so it finishes half a second after the end.
void UITMPTimerPanel::OnUpdateView() {
    if (!DataModel()) return;
    TimeSpan left = _endTime - TimeManager::UtcNow();
    // Clamped before the cast, since C++ doesn't define the conversion of a double outside the
    // range of int.
    int seconds = int(std::clamp<double>(std::nearbyint(left.TotalSeconds()), INT_MIN, INT_MAX));
    if (seconds == _lastTotalSeconds) return;
    _timerTMP->SetText(ToTimeString(left, 2));
    if (_finished) return;

    if (left < TimeSpan()) {
        // Both flags are set before the callback, so that a new countdown started inside it isn't
        // undone afterwards.
        _isPrepared = false;
        _finished = true;
        // A copy: it often prepares this panel again, which frees the data model.
        if (auto onFinished = DataModel()->OnFinished) onFinished();
        return;
    }
    _lastTotalSeconds = seconds;
    ShowBarAndPrice(seconds);
}

void UITMPTimerPanel::ShowBarAndPrice(int secondsLeft) {
    if (_slider) {
        _slider->SetMinValue(0);
        _slider->SetMaxValue(float(DataModel()->TotalTimeInSeconds));
        // The bar shows the time spent: of 60 seconds with 45 left it stands at 15.
        _slider->SetValue(_slider->MaxValue() - float(secondsLeft));
    }
    if (!_hcValueTMP) return;
    int price = ChestSlotsSystem::SecondsToHardCurrency(secondsLeft);
    _hcValueTMP->SetText(price != 0 ? Format("{0:n0}{1}", price, TMPSpriteStrings::HardCurrency)
                                    : GuiText("FREE"));
}

// Frees what the callback has captured, even while someone else still holds the data model.
void UITMPTimerPanel::OnFlushView() {
    if (DataModel()) DataModel()->OnFinished = {};
}

REGISTER(UITMPTimerPanelDM);
REGISTER(UITMPTimerPanel);
