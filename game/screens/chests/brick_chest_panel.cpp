/*
 * Shows the brick chest as waiting, ready to open or collecting, and claims it on a tap. Counts
 * and times are read from the chest system at each refresh; of its own the panel keeps just the
 * flag of a claim under way. A tap sets the flag and sends the claim, and the system's claimed or
 * failed event clears it. The end of the countdown refreshes the view, which then picks its mode
 * anew.
 */
#include "screens/chests/brick_chest_panel.h"
#include "base/format.h"
#include "base/register.h"
#include "config/time_manager.h"
#include "core/sound/play_sound.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "profile/chests/brick_chest_system.h"
#include "screens/chests/timer_panel.h"
#include "screens/menu/outgame_hud.h"

void UIBrickChestPanel::OnInit() {
    SetOpening(false);
    _brickChestSystem->onChestClaimed.Add(this, &UIBrickChestPanel::OnChestClaimed);
    _brickChestSystem->onClaimFailed.Add(this, &UIBrickChestPanel::OnClaimFailed);
}

void UIBrickChestPanel::OnDeInit() {
    // Both references are tested, as their objects may be gone by the time the panel is torn down.
    if (_timerPanel) _timerPanel->DeInit();
    if (!_brickChestSystem) return;
    _brickChestSystem->onChestClaimed.Remove(this, &UIBrickChestPanel::OnChestClaimed);
    _brickChestSystem->onClaimFailed.Remove(this, &UIBrickChestPanel::OnClaimFailed);
}

bool UIBrickChestPanel::IsFull() const {
    return _brickChestSystem->Progress() == _brickChestSystem->Target();
}

UIBrickChestPanel::Mode UIBrickChestPanel::CurrentMode() const {
    // The wait comes first: a chest that is full but still rests shows the timer, not the way to
    // open it.
    if (_brickChestSystem->NextChestAt() >= TimeManager::UtcNow()) return Mode::Waiting;
    return IsFull() ? Mode::ToOpen : Mode::Collecting;
}

void UIBrickChestPanel::OnUpdateView() {
    Mode mode = CurrentMode();
    _waitingTransform->SetActive(mode == Mode::Waiting);
    _toOpenTransform->SetActive(mode == Mode::ToOpen);
    _collectingTransform->SetActive(mode == Mode::Collecting);

    if (mode == Mode::Waiting) {
        _timerPanel->Init(this);
        _timerPanel->CountDown(_brickChestSystem->TimeToNextChest(), _brickChestSystem->WaitingTime(),
                               [panel = Ref(this)] { panel->UpdateView(); });
    } else {
        _timerPanel->DeInit();
    }
    if (mode != Mode::Collecting) return;
    _slider->SetMinValue(0);
    _slider->SetMaxValue(float(_brickChestSystem->Target()));
    _slider->SetValue(float(_brickChestSystem->Progress()));
    _progressTMP->SetText(
        Format("{0:n0}/{1:n0}", _brickChestSystem->Progress(), _brickChestSystem->Target()));
}

// Whether it still rests is for the server to say.
void UIBrickChestPanel::OnClick() {
    // A tap during an unanswered claim is dropped, so the panel sends one claim at a time.
    if (_openingChest || !IsFull()) return;
    SetOpening(true);
    _brickChestSystem->ClaimChest();
}

// The flag and the spinner change together here, so the spinner turns exactly while taps are
// blocked.
void UIBrickChestPanel::SetOpening(bool isOpening) {
    _openingChest = isOpening;
    _spinner->SetActive(isOpening);
}

void UIBrickChestPanel::OnChestClaimed(const ChestReward& reward) {
    SetOpening(false);
    UpdateView();
    PlaySound(SoundId::menu_reward_claim);
    UIOutgameHUD::FlyReward(object, reward.SoftCurrency, reward.HardCurrency);
}

REGISTER(UIBrickChestPanelDM);
REGISTER(UIBrickChestPanel);
