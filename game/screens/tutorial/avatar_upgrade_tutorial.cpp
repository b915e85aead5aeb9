/*
 * Leads the player through upgrading an avatar and on to an arena. Run shows one hint after
 * another and waits for its step to be completed; the Complete...Step methods do that, called by
 * the game's events or by taps on the hints. A click step is completed at once, and the screen
 * step that follows it often after a delay, when the page has come. UIDummyElements passes taps on
 * the hints to the real buttons, so the game's own code does the work.
 */
#include "screens/tutorial/avatar_upgrade_tutorial.h"
#include <algorithm>
#include "base/register.h"
#include "engine/scenes/scene.h"
#include "engine/ui/scroll_rect.h"
#include "profile/items/base_item_set.h"
#include "profile/user_profile.h"
#include "profile/user_profile_inventory.h"
#include "screens/arena_select/arena_select_menu.h"
#include "screens/arena_select/ui_arena_panel.h"
#include "screens/inventory/avatar_info_popup.h"
#include "screens/inventory/avatars_tab.h"
#include "screens/menu/page_bar.h"

namespace {
using enum TutorialStep;
using Walk = AvatarUpgradeFTUETutorial;

// Seconds.
constexpr float screenTime = 0.25f;  // until a page or popup has come
constexpr float celebrationTime = 7;
constexpr float backToMenuTime = 0.4f;  // to the main page

// The entry in _highlightedObjectNames for a hint that lifts no object above the dimming.
constexpr const char* nothingToLift = "DummyWolvanePanel";

// Does nothing when the arena page or its strip isn't found.
void LetArenasMove(bool may) {
    auto* arenas = Scenes::FindFirst<UIArenaSelectMenu>();
    if (auto* strip = arenas ? arenas->FindInChildren<ScrollRect>() : nullptr) strip->horizontal = may;
}
}  // namespace

Walk* Walk::Running() {
    Walk* walk = Scenes::FindFirst<Walk>();
    return walk && walk->Ongoing() ? walk : nullptr;
}

void Walk::Awake() {
    UIAvatarsInventoryPanel::onTutorialAvatarClicked.Add(this, &Walk::CompleteAvatarPanelButtonStep);
    UIAvatarsInventoryPanel::onTutorialAvatarUpgraded.Add(this, &Walk::CompleteAvatarPopupStep);
    UIArenaSelectMenu::onPlayInTutorial.Add(this, &Walk::CompletePlayButtonStep);
}

bool Walk::Ready() const { return TutorialController::StepCompleted(chest_opening_screen); }

Routine Walk::Run() {
    _ongoing = true;
    for (TutorialStep step : _steps) TutorialController::UncompleteTutorialStep(step);
    // These too, or the steps that follow from them would never come.
    for (TutorialStep step : {inventory_click, avatar_click, multiplayer_click})
        TutorialController::UncompleteTutorialStep(step);
    TutorialController::CompleteTutorialStep(speech_avatar);
    for (Object* element : _tutorialElements)
        if (element) element->SetActive(false);

    // Without an affordable upgrade the walk could never get past that step, so all its steps are
    // marked as done and it ends at once.
    if (!HasUpgradeToMake()) {
        for (TutorialStep step : _steps) TutorialController::CompleteTutorialStep(step);
        co_return Complete();
    }
    // The three lists run in parallel: entry i of each belongs to the same hint. at() throws if
    // one of the others is shorter than _tutorialElements.
    for (size_t i = 0; i < _tutorialElements.size(); ++i) {
        Ref<Object> element = _tutorialElements[i];
        if (element) element->SetActive(true);
        DisableHighlights();
        if (_highlightedObjectNames.at(i) != nothingToLift)
            Highlight(_highlightedObjectNames[i], true, i == 0 ? BlendType::Bottom : BlendType::Middle);
        // Looks once a frame. An open popup ends the walk only before avatar_click; after that tap
        // the avatar's own popup is expected to be open.
        while (!TutorialController::StepCompleted(_steps.at(i))) {
            // A chest whose answer was slow would open under the dimming. On the main page he begins again.
            if (UIPopupGroup::IsPopupOpen() && !TutorialController::StepCompleted(avatar_click))
                co_return EndTutorial();
            co_await NextFrame{};
        }
        if (element) element->SetActive(false);
    }
    Complete();
}

// The avatar must still be at level 0, and an exact balance is enough: 100 coins pay for a cost of
// 100.
bool Walk::HasUpgradeToMake() const {
    return std::ranges::any_of(User->BaseItemSet->Avatars, [this](const AvatarItem* avatar) {
        return avatar->AvatarId() == avatarId && avatar->Level == 0 && avatar->IsUpgradeable() &&
               User->Inventory->SoftCurrency() >= avatar->UpgradeCost();
    });
}

// ---- Steps

bool Walk::CompleteOnce(TutorialStep step) {
    // False outside the walk and for a repeated tap, so that callers start what follows only once.
    // This is why Run has to uncomplete the click steps too: one left completed would block its
    // follow-up.
    if (!_ongoing || TutorialController::StepCompleted(step)) return false;
    TutorialController::CompleteTutorialStep(step);
    return true;
}

Routine Walk::CompleteAfter(float seconds, TutorialStep step) {
    co_await Seconds{seconds};
    TutorialController::CompleteTutorialStep(step);
}

void Walk::CompleteInventoryButtonStep() {
    if (CompleteOnce(inventory_click)) StartRoutine(CompleteAfter(screenTime, inventory_screen));
}

void Walk::CompleteAvatarPanelButtonStep() {
    if (CompleteOnce(avatar_click)) StartRoutine(CompleteAfter(screenTime, avatar_upgrade_screen));
}

void Walk::CompleteAvatarPopupStep() {
    if (CompleteOnce(avatar_upgrade_click)) StartRoutine(Celebrate());
}

// The inventory closes the celebration's popup at the same time.
Routine Walk::Celebrate() {
    // Clears the dimming for the celebration, while the invisible blend stays on until the wait is
    // over.
    _controller->HideBlends();
    _controller->SwitchInvisibleBlend(true);
    co_await Seconds{celebrationTime};
    _controller->ShowBlends();
    _controller->ResetBlends();
    _controller->SwitchInvisibleBlend(false);
    if (auto* bar = Scenes::FindFirst<UITivaneMenuControlPanel>()) bar->OnMainMenuButtonClick();
    // Waits for the main page before the step completes, or the next hint would appear during the
    // change of page.
    co_await CompleteAfter(backToMenuTime, main_menu_screen);
}

void Walk::CompleteMultiplayerButtonStep() {
    if (!CompleteOnce(multiplayer_click)) return;
    // Holds the strip of arenas still, so that the card stays beneath its hint;
    // CompletePlayButtonStep lets it move again.
    LetArenasMove(false);
    TutorialController::CompleteTutorialStep(multiplayer_screen);
}

void Walk::CompletePlayButtonStep() {
    if (!CompleteOnce(play_click)) return;
    LetArenasMove(true);
    TutorialController::CompleteTutorialStep(tutorial_end);
}

// ---- Taps on hints

void UIDummyElements::OnAvatarClick() {
    if (auto* bar = Scenes::FindFirst<UITivaneMenuControlPanel>()) bar->OnInventoryMenuButtonClick();
}

void UIDummyElements::OnAvatarPanelClick() {
    if (UIPopupGroup::IsPopupOpen()) return;  // the hint outlasts the first tap by a moment
    // Tiles without a data model have no avatar to compare, and are passed over.
    for (UIAvatarPanel* tile : Scenes::FindAll<UIAvatarPanel>())
        if (tile->DataModel() && tile->AvatarId() == Walk::avatarId) return tile->OnClick();
}

void UIDummyElements::OnUpgradeButtonClick() {
    if (auto* popup = Scenes::FindFirst<UIAvatarInfoPopup>()) popup->OnUpgradeClick();
}

void UIDummyElements::OnMultiplayerButtonClick() {
    if (auto* page = Scenes::FindFirst<UIMainMenu>()) page->OnMultiplayerButtonClick();
}

void UIDummyElements::OnPlayButtonClick() {
    // Finds the first arena's card by its object name, so the hint depends on how the cards are
    // named.
    if (Object* card = Scenes::FindObject("Arena Panel(Clone) (0)")) card->Get<UIArenaPanel>()->OnClick();
    // That may not let him in: the host has closed the arena, or raised its fee. From there he finds his way.
    if (Walk* walk = Walk::Running()) walk->CompletePlayButtonStep();
}

REGISTER(AvatarUpgradeFTUETutorial);
REGISTER(UIDummyElements);
