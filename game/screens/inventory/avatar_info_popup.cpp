/*
 * Shows one avatar with its stats, skill and buttons, and redraws when it changes. The data model
 * passes the avatar's change on as its own event, and the view listens to that from the end of the
 * opening animation. Clicks go to the model's handlers, after which the view redraws itself.
 */
#include "screens/inventory/avatar_info_popup.h"
#include "base/register.h"
#include "config/sprites_manager.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "match/gameplay_controller.h"
#include "profile/items/item_kinds.h"
#include "profile/items/item_name.h"
#include "screens/inventory/avatar_parts.h"
#include "screens/main_page/speech_bubble.h"
#include "screens/shop/shop_texts.h"
#include "ui/elements/pro_button.h"
#include "ui/kit/goods.h"
#include "ui/localization/sprite_strings.h"

namespace {
constexpr float speechTime = 3;  // seconds

// The gain is hidden unless the next value is higher: 100 with 120 to come shows +20, and equal
// values show none.
void ShowStat(Text* valueText, Text* gainText, int value, int nextValue) {
    valueText->SetText(std::to_string(value));
    gainText->object->SetActive(nextValue > value);
    gainText->SetText(Format("+{0}", nextValue - value));
}
}  // namespace

UIAvatarInfoPopupDM::UIAvatarInfoPopupDM(AvatarItem& avatar, SkillDataPVP skill)
    : Avatar(Shared(&avatar)), Skill(std::move(skill)) {
    avatar.onItemChanged.Add(this, [this](BaseItem*) { OnAvatarChanged(); });
}

void UIAvatarInfoPopup::OnUpdateView() {
    const AvatarItem& avatar = *DataModel()->Avatar;
    const SkillDataPVP& skill = DataModel()->Skill;
    int level = avatar.Level;
    // With next equal to level both gains are 0, and ShowStat hides them.
    int next = avatar.IsUpgradeable() ? level + 1 : level;  // gains are shown once they can be had

    _avatarNameTMP->SetText(ItemName(avatar));
    _avatarFrame->Show(avatar.Icon(), level + 1);
    _upgradeProgress->Show(avatar);
    ShowStat(_hpTMP, _hpUpgradeTMP, avatar.HealthAt(level), avatar.HealthAt(next));
    ShowStat(_bonusBallsTMP, _bonusBallsUpgradeTMP, avatar.BonusBallsAt(level), avatar.BonusBallsAt(next));
    _skillImage->sprite = SpritesManager::GetSprite(SpriteType::SkillIcon, avatar.SkillId());
    _skillNameTMP->SetText(GuiText(skill.DisplayName));
    _skillDescriptionTMP->SetText(SkillText(skill.Description, skill, level, next));
    ShowButtons(avatar);
    _speechBubbleRoot->SetAlpha(0);
}

void UIAvatarInfoPopup::ShowButtons(const AvatarItem& avatar) {
    // The picture alone tells whether an upgrade can be had; the button is not disabled here, and
    // OnUpgradeClick sorts out the taps.
    _upgradeButton->Get<Image>()->sprite =
        Sprite::Find(avatar.IsUpgradeable() ? "kit/button_gold" : "kit/button_navy");
    _upgradeCostTMP->SetText(
        avatar.IsMaxed() ? GuiText("MAX")
                         : Format("{0}\n {1:n0}{2}", GuiText("INVENTORY_AVATARS_POPUP_BUTTON_UPGRADE"),
                                  avatar.UpgradeCost(), std::string(TMPSpriteStrings::SoftCurrency)));

    _selectButton->object->SetActive(avatar.Owned());
    // A selected avatar keeps the text but loses the button's picture and its taps.
    _selectButton->SetInteractable(!avatar.Selected());
    _selectButton->Get<Image>()->SetEnabled(!avatar.Selected());
    _selectedTMP->SetText(GuiText(avatar.Selected() ? "INVENTORY_AVATARS_POPUP_BUTTON_SELECTED"
                                                    : "INVENTORY_AVATARS_POPUP_BUTTON_SELECT"));
}

void UIAvatarInfoPopup::OnShowAnimationComplete() {
    // Drops the earlier subscription first, or a popup shown twice could redraw twice or follow an
    // old avatar.
    StopFollowing();
    _followed = DataModel();
    if (_followed) _followed->OnAvatarChanged.Add(this, &UIAvatarInfoPopup::UpdateView);
}

void UIAvatarInfoPopup::StopFollowing() {
    // The kept model is used, since DataModel may return another one by now.
    if (_followed) _followed->OnAvatarChanged.RemoveAll(this);
    _followed = nullptr;
}

void UIAvatarInfoPopup::OnUpgradeClick() {
    if (!UIPopupGroup::IsPopupOpen(DataModelType())) return;  // it is on its way out
    const AvatarItem& avatar = *DataModel()->Avatar;
    if (!avatar.IsUpgradeable()) {
        // Only the tutorial goes on from here: it closes the popup and still passes the click to
        // the model.
        if (!GameplayController::Tutorial())
            return ShowNotice(avatar.IsMaxed() ? "FT_MAX_LEVEL_AVATAR_UPGRADE"
                                               : "FT_AVATAR_UPGRADE_WITHOUT_CARDS");
        Close();
    }
    DataModel()->OnUpgradeClick(*DataModel());
    UpdateView();
}

void UIAvatarInfoPopup::OnSelectClick() {
    DataModel()->OnSelectClick(*DataModel());
    // UpdateView sets the bubble's root to alpha 0, so the speech has to start after it.
    UpdateView();
    _speechBubble->Show(DataModel()->Avatar->AvatarId(), "AVATAR_CHOOSE", speechTime);
}

REGISTER(UIAvatarInfoPopupDM);
REGISTER(UIAvatarInfoPopup);
