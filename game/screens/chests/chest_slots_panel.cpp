/*
 * Shows a row of chest slots and keeps each one in step with its view model. The row copies its
 * template for the number of slots that the system reports, then prepares each copy with a data
 * model that points to one view model. From then on a slot redraws itself when its view model
 * reports a change. Each redraw ends or restarts the slot's motion, which is a clip for its state
 * and a glare that sweeps across it.
 */
#include "screens/chests/chest_slots_panel.h"
#include <algorithm>
#include <boost/describe/enum_to_string.hpp>
#include "base/register.h"
#include "engine/app/time.h"
#include "engine/motion/clip_player.h"
#include "engine/ui/image.h"
#include "engine/ui/layout.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text.h"
#include "match/gameplay_controller.h"
#include "profile/chests/chest_slots_system.h"
#include "screens/chests/timer_panel.h"
#include "ui/localization/gui_text.h"
#include "ui/localization/localization_service.h"

namespace {
using SlotState = ChestSlotViewModel::SlotState;

constexpr float sweepTime = 0.8f, sweepPause = 1.5f;  // seconds

// Runs from 0 to 1 with no slope at either end, so the glare starts and stops softly: 0.25 gives
// about 0.10, and 0.5 gives 0.5.
float SmootherStep(float t) { return t * t * t * (t * (6 * t - 15) + 10); }
}  // namespace

void UIChestSlotPanel::OnInit() { _timerPanel->Init(this); }

void UIChestSlotPanel::OnPrepare() {
    if (Slot()) Slot()->onChanged.Add(this, &UIChestSlotPanel::OnUpdateView);
}

void UIChestSlotPanel::OnDeInit() {
    if (Slot()) Slot()->onChanged.Remove(this, &UIChestSlotPanel::OnUpdateView);
    if (_timerPanel) _timerPanel->DeInit();
}

void UIChestSlotPanel::OnClick() {
    if (Slot()) Slot()->DefaultClick();
}

void UIChestSlotPanel::OnUpdateView() {
    ChestSlotViewModel* slot = Slot();
    SlotState state = slot ? slot->State() : SlotState::Empty;
    _emptyStateTransform->SetActive(state == SlotState::Empty);
    _chestStateTransform->SetActive(state != SlotState::Empty);
    // Comes before the early return, so that a slot which has just become empty has its glare
    // stopped too.
    StartMoving();
    // Past this line slot is not null, because a missing view model counts as Empty.
    if (state == SlotState::Empty) return;

    bool isReady = state == SlotState::ToOpen, isWaiting = state == SlotState::Waiting;
    _backgroundImage->SetColor(isReady ? _toOpenColor : _waitingColor);
    _chestIcon->sprite = slot->Icon();
    _arenaTierTMP->SetText(slot->ArenaTier());

    // The end of the wait is told by the slot, not by the timer.
    _timerPanel->object->SetActive(isWaiting);
    if (isWaiting) _timerPanel->CountDown(slot->TimeLeft(), slot->OpeningTime());

    _topTextTMP->object->SetActive(!isWaiting);
    _topTextTMP->SetText(GuiText(isReady ? "READY" : "LOCKED"));
    // The price of opening at once, which is the timer's, takes this label's place.
    _buttonTextTMP->object->SetActive(!isWaiting);
    if (!isWaiting) _buttonTextTMP->SetText(GuiText(isReady ? "OPEN" : "UNLOCK"));
    // Only the tutorial hides the whole button during the wait; otherwise its active state is left
    // alone.
    if (GameplayController::Tutorial()) _buttonObject->SetActive(!isWaiting);
}

void UIChestSlotPanel::StartMoving() {
    _glareAnimation.Stop();
    // An inactive panel starts nothing here, and OnEnable calls this again once it is shown.
    if (!Slot() || Slot()->State() == SlotState::Empty || !object->IsActive()) return;
    // The clip is looked up by the enumerator's own name, so renaming a state means renaming its
    // clip.
    _chestMotion->Play(boost::describe::enum_to_string(Slot()->State(), ""));
    _glareAnimation = StartRoutine(SweepGlare());
}

Routine UIChestSlotPanel::SweepGlare() {
    // The pause is the loop's step, so the first sweep starts at once and the later ones wait.
    for (;; co_await RealSeconds{sweepPause}) {
        float width = _glare->Size().x;
        // Begins and ends one glare width outside the timer panel's width: 40 on 200 goes from -40
        // to 240.
        float from = -width, to = _timerPanel->RTransform()->Size().x + width;
        _glare->object->SetActive(true);
        for (double start = Time::Now(); Time::Now() < start + sweepTime; co_await EndOfFrame{})
            _glare->SetAnchoredPosition(
                {std::lerp(from, to, SmootherStep(float(Time::Now() - start) / sweepTime)), 0});
        // The last frame of the loop falls short of the end, so the end is set by hand.
        _glare->SetAnchoredPosition({to, 0});
        _glare->object->SetActive(false);
    }
}

void UIChestSlotsPanel::OnInit() {
    // The copies outlive OnDeInit, so a later OnInit only initialises them again.
    if (_slots.empty()) {
        for (int i = 0; i < _chestSlotsSystem->SlotCount(); ++i)
            _slots.push_back(_slotTemplate->Copy(_slotsRoot)->Get<UIChestSlotPanel>());
        _slotTemplate->SetActive(false);
        _slotTemplate->SetParent(object);
        // Four fill the row, and a host may want more.
        const float wanted = _slotsRoot->Get<HorizontalLayout>()->PreferredSize().x;
        // Shrinks a row that is too wide but never enlarges one: 800 of room for 1000 wanted gives
        // 0.8.
        const float scale = std::min(1.0f, _slotsRoot->Rect()->Width() / wanted);
        _slotsRoot->SetLocalScale({scale, scale, 1});
    }
    for (UIChestSlotPanel* slot : _slots) slot->Init(this);
}

void UIChestSlotsPanel::OnPrepare() {
    const auto& viewModels = _chestSlotsSystem->ChestSlotViewModel();
    for (size_t i = 0; i < _slots.size(); ++i) {
        auto slot = std::make_shared<UIChestSlotPanelDM>();
        // A slot beyond the end of the view models keeps a null one and is drawn as empty.
        if (i < viewModels.size()) slot->ViewModel = viewModels[i].get();
        _slots[i]->Prepare(slot);
    }
}

void UIChestSlotsPanel::OnUpdateView() {
    for (UIChestSlotPanel* slot : _slots) slot->UpdateView();
}

void UIChestSlotsPanel::OnDeInit() {
    for (const Ref<UIChestSlotPanel>& slot : _slots)
        if (slot) slot->DeInit();
}

REGISTER(UIChestSlotPanelDM);
REGISTER(UIChestSlotPanel);
REGISTER(UIChestSlotsPanelDM);
REGISTER(UIChestSlotsPanel);
