/*
 * Steers the player through the first duel's chest: tap it in its slot, start its timer in the
 * popup, wait, and tap it again. The four tutorials share no variable of their own; the first
 * three read the chest's state from the first slot, and the last asks for a step that the two
 * before it complete. The view that gets the focus next tells a tutorial whether the awaited tap
 * was made.
 */
#include "screens/tutorial/chest_tutorials.h"
#include "base/register.h"
#include "profile/chests/chest_slots_system.h"

namespace {
using enum TutorialStep;
using SlotState = ChestSlotViewModel::SlotState;

constexpr const char* tutorialChest = "Chest_Tutorial";
constexpr const char* firstSlot = "Slot Chest Panel(Clone)";

// Empty unless the first slot holds the tutorial's chest.
SlotState StateOfChest(const TutorialController& controller) {
    // The test for an empty list must come first, since the rest reads slots[0]. No Ready() here
    // accepts Empty, so another chest in that slot starts nothing.
    const auto& slots = controller.ChestSlotsSystem()->ChestSlotViewModel();
    bool holdsIt = !slots.empty() && slots[0]->SlotId() == 0 && slots[0]->Name() == tutorialChest;
    return holdsIt ? slots[0]->State() : SlotState::Empty;
}
}  // namespace

// StartOpeningChestTutorial asks for the same state; their views keep them apart, the main menu
// here and the chest's popup there.
bool UnlockChestTutorial::Ready() const { return StateOfChest(*_controller) == SlotState::Locked; }

Routine UnlockChestTutorial::Run() {
    TutorialController::CompleteTutorialStep(unlock_chest_click);
    if (!Highlight(firstSlot, true, BlendType::Middle)) EndTutorial();
    co_return;
}

void UnlockChestTutorial::OnEnterView(const Type& type) {
    // Types are compared by address. Any other view just lets the controller end the tutorial.
    if (&type == &TypeOf<UIChestInfoPopupDM>()) Complete();
}

bool StartOpeningChestTutorial::Ready() const { return StateOfChest(*_controller) == SlotState::Locked; }

Routine StartOpeningChestTutorial::Run() {
    TutorialController::CompleteTutorialStep(start_chest_opening_click);
    // The two panels are lifted to be seen, and their absence is tolerated. Only the button is
    // opened to taps, and without it the tutorial ends.
    Highlight("Chest Panel/Timer Panel", false, BlendType::Middle);
    Highlight("Chest Info Popup/Root/Contents Panel", false, BlendType::Middle);
    if (!Highlight("Start Opening Button", true, BlendType::Middle)) EndTutorial();
    co_return;
}

void StartOpeningChestTutorial::OnEnterView(const Type& type) {
    if (&type == &TypeOf<UIMainMenuDM>()) Complete();
}

bool OpenChestTutorial::Ready() const {
    SlotState state = StateOfChest(*_controller);
    return state == SlotState::Waiting || state == SlotState::ToOpen;
}

// The chest takes 5 s. The hint goes by the chest, which may be ready at once after a restart.
Routine OpenChestTutorial::Run() {
    // ChestOpeningScreenTutorial is ready only after this step, so it is completed here too, for a
    // chest whose timer is already running.
    TutorialController::CompleteTutorialStep(start_chest_opening_click);
    if (!Highlight(firstSlot, false, BlendType::Middle)) co_return EndTutorial();
    _tapOnChest->SetActive(false);
    _whileWaiting->SetActive(true);
    while (StateOfChest(*_controller) == SlotState::Waiting) co_await NextFrame{};
    _whileWaiting->SetActive(false);
    _tapOnChest->SetActive(true);
    // The second lift finds the canvas of the first and only adds taps to it. Until then a canvas
    // added by the first takes none.
    Highlight(firstSlot, true, BlendType::Middle);
}

void OpenChestTutorial::OnEnterView(const Type& type) {
    if (&type == &TypeOf<UIOpenChestPopupDM>()) Complete();
}

bool ChestOpeningScreenTutorial::Ready() const {
    return TutorialController::StepCompleted(start_chest_opening_click);
}

Routine ChestOpeningScreenTutorial::Run() { co_return Complete(); }

REGISTER(UnlockChestTutorial);
REGISTER(StartOpeningChestTutorial);
REGISTER(OpenChestTutorial);
REGISTER(ChestOpeningScreenTutorial);
