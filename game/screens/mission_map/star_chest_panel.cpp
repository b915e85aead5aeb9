/*
 * Draws the progress towards the next star chest and passes a tap on to the callback in the data
 * model. An empty lootBoxId selects the view for "all claimed"; otherwise the stars are compared
 * with the current chest's goal to choose between a green bar that counts down and a yellow one
 * that invites a claim. Both views end in ShowBar.
 */
#include "screens/mission_map/star_chest_panel.h"
#include <algorithm>
#include "base/format.h"
#include "base/register.h"
#include "config/sprites_manager.h"
#include "engine/motion/animator.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "ui/localization/gui_text.h"
#include "ui/localization/sprite_strings.h"

bool UIPVEChestPanel::IsFull() const {
    const UIPVEChestPanelDM& chest = *DataModel();
    // The id must be tested too: without a chest, 0 stars against a goal of 0 would count as full.
    return !chest.lootBoxId.empty() && chest.TotalStarsAmount >= chest.MinimumStarsAmountCurrentChest;
}

bool UIPVEChestPanel::IsFilledBy(int stars) const {
    // With 12 stars and a goal of 10, the last 3 filled it (9 is below 10), but the last 2 did not
    // (10 was enough already).
    return IsFull() && DataModel()->TotalStarsAmount - stars < DataModel()->MinimumStarsAmountCurrentChest;
}

void UIPVEChestPanel::OnUpdateView() {
    const UIPVEChestPanelDM& chest = *DataModel();
    if (chest.lootBoxId.empty()) return ShowAllClaimed();
    const int stars = chest.TotalStarsAmount, goal = chest.MinimumStarsAmountCurrentChest,
              previousGoal = chest.MinimumStarsAmountPreviousChest;
    // The bar covers only the stretch between two chests: 14 stars between goals of 10 and 20 give
    // 0.4. Equal goals would divide by zero, so they count as a full bar.
    const float share = goal == previousGoal ? 1 : float(stars - previousGoal) / float(goal - previousGoal);

    _chestImage->sprite = SpritesManager::GetSprite(chest.lootBoxId);
    // Undoes the half transparency that ShowAllClaimed sets.
    _chestImage->SetAlpha(1);
    _amountText->SetText(Format("{0}{1}/{2}", TMPSpriteStrings::Star, stars, goal == 0 ? stars : goal));
    if (!IsFull()) {
        ShowBar(share, _greenProgressBar,
                Concat(TMPSpriteStrings::Star, GuiText(_StarsLeftToRewardKey, goal - stars)));
        _descriptionText->SetText(GuiText(_RewardsNeedMoreStarsKey));
    } else {
        ShowBar(share, _yellowProgressBar, GuiText(_claimTextKey));
        _descriptionText->SetText(GuiText(_RewardsToClaimNowKey));
    }
    if (goal < stars) _chestAnimator->SetFlag("Full", true);
}

void UIPVEChestPanel::ShowAllClaimed() {
    _chestImage->sprite = SpritesManager::GetSprite("Chest_Gold");
    _chestImage->SetAlpha(0.5f);
    _amountText->SetText(Concat(TMPSpriteStrings::Star, DataModel()->TotalStarsAmount));
    _descriptionText->SetText(GuiText(_RewardsComingSoonKey));
    ShowBar(1, _grayProgressBar, GuiText(_claimedTextKey));
}

void UIPVEChestPanel::ShowBar(float share, Color color, const std::string& text) {
    // The share leaves the range when stars lie outside the stretch: 25 stars between 10 and 20
    // give 1.5, shown as 1.
    _fillBarImage->fillAmount = std::clamp(share, 0.0f, 1.0f);
    _fillBarImage->SetColor(color);
    _fillBarText->SetText(text);
}

void UIPVEChestPanel::OnPanelClick() {
    auto claim = DataModel()->OnPanelClick;  // a copy: the answer brings a new data model
    if (!claim || _blockClick) return;
    _chestAnimator->SetFlag("Full", false);
    claim();
}

REGISTER(UIPVEChestPanelDM);
REGISTER(UIPVEChestPanel);
