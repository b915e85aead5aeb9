/*
 * Shows how many free chests are ready, counts down to the next one and claims one on a tap. The
 * counts belong to the system, and the panel redraws from them after a claim or a finished
 * countdown. A flag spans the time from the tap to the answer; it blocks a second claim and keeps
 * the throbber up.
 */
#include "screens/chests/free_chest_panel.h"
#include "base/log.h"
#include "base/register.h"
#include "engine/app/time.h"
#include "engine/ui/image.h"
#include "screens/chests/open_chest_popup.h"
#include "screens/chests/timer_panel.h"
#include "ui/framework/loading_throbber.h"
#include "ui/framework/notice.h"

void UIFreeChestPanel::OnInit() {
    _openingChest = false;
    _freeChestSystem->onChestClaimed.Add(this, &UIFreeChestPanel::OnChestClaimed);
}

void UIFreeChestPanel::OnDeInit() {
    if (_freeChestSystem) _freeChestSystem->onChestClaimed.Remove(this, &UIFreeChestPanel::OnChestClaimed);
    if (_timerPanel) _timerPanel->DeInit();
}

void UIFreeChestPanel::OnUpdateView() {
    // The result indexes arrays of three, so it has to stay within 0 to 2; five ready chests look
    // like two.
    int ready = std::clamp(_freeChestSystem->ToCollectCount(), 0, 2);
    LogInfo("UIFreeChestPanel.OnUpdateView ", std::array{"waiting", "one chest", "two chests"}[ready]);
    _noChest->SetActive(ready == 0);
    _oneChest->SetActive(ready == 1);
    _twoChests->SetActive(ready == 2);
    _progressBar->SetColor(std::array{_purpleProgressBar, _greenProgressBar, _yellowProgressBar}[ready]);
    _shineImage->sprite = ready == 2 ? _shineMaskTwoChests : _shineMaskOneChest;
    _shineImage->object->SetActive(ready > 0);

    // With room for only one chest, a countdown would finish anew in every frame.
    bool isCounting = ready < std::min(2, _freeChestSystem->ChestMaxCount());
    // With one chest ready, a maximum of 3 still counts down, while a maximum of 1 does not.
    _timerPanel->object->SetActive(isCounting);
    if (!isCounting) return _timerPanel->DeInit();
    _timerPanel->Init(this);
    _timerPanel->CountDown(_freeChestSystem->TimeToNextChest(), _freeChestSystem->WaitingTime(),
                           [panel = Ref(this)] { panel->OnTimerFinished(); });
}

void UIFreeChestPanel::OnTimerFinished() {
    // The system has to catch up first, since the redraw reads its count and starts the next
    // countdown from it.
    _freeChestSystem->Refresh();
    UpdateView();
}

void UIFreeChestPanel::OnClick() {
    if (_openingChest || _freeChestSystem->ToCollectCount() <= 0)
        return ShowNotice("FT_FREE_CHEST_IS_NOT_AVAIBLE");

    _openingChest = true;
    GlobalLoadingThrobber::Show(this, [this] { return !_openingChest; });
    // The system is captured apart from the panel, so the counts are brought up to date even if
    // the panel is gone by then.
    _freeChestSystem->ClaimChest([panel = Ref(this), chests = _freeChestSystem](const auto& answer) {
        if (answer && answer->FreeChestData)
            chests->ResetValues(answer->FreeChestData->LastOpenedAt, answer->FreeChestData->ToCollectCount);
        if (panel) panel->OnAnswer(answer);
    });
}

// The reward is booked after this, and then finds the popup waiting for it.
void UIFreeChestPanel::OnAnswer(const FreeChestSystem::Answer& answer) {
    // Cleared for a failed answer as well, or the panel would refuse further taps and the throbber
    // would stay.
    _openingChest = false;
    if (answer && answer->Status == 0 && answer->Reward)
        UIOpenChestPopup::CustomOpen(_freeChestSystem->LootBoxId());
    else if (answer)
        UpdateView();
}

Routine UIFreeChestPanel::Rotate(Ref<Object> target, float speed) {
    // Ends by itself once the target is gone. The frame's length scales the step: 90 degrees a
    // second over 0.02 seconds turns it by 1.8.
    for (co_await EndOfFrame{}; target; co_await EndOfFrame{})
        target->SetLocalAngle(target->LocalAngle() + speed * Time::Delta());
}

void UIFreeChestPanel::PlayRotateAnimation(Object* target, float speed) {
    _rotateAnimation.Stop();
    _rotateAnimation = StartRoutine(Rotate(target, speed));
}

REGISTER(UIFreeChestPanelDM);
REGISTER(UIFreeChestPanel);
