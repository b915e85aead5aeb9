/*
 * Builds the inventory's avatar sections by tier and handles what is done with an avatar. A tap on
 * a tile goes to the tab, which either shows a notice or opens the info popup with callbacks
 * leading back to the tab. An upgrade is checked locally, sent through the profile's inventory and
 * awaited under a loading throbber; then the tab is redrawn and a success is celebrated. Tiles,
 * popups and requests share the same avatar items, so views must be updated after an item changes.
 */
#include "screens/inventory/avatars_tab.h"
#include <algorithm>
#include "base/log.h"
#include "base/register.h"
#include "config/colors.h"
#include "config/init_data.h"
#include "core/time/delayed_job.h"
#include "match/gameplay_controller.h"
#include "profile/items/base_item_set.h"
#include "profile/items/item_name.h"
#include "profile/screen_requests.h"
#include "profile/user_profile.h"
#include "profile/user_profile_data.h"
#include "profile/user_profile_inventory.h"
#include "screens/inventory/avatar_info_popup.h"
#include "screens/inventory/avatar_parts.h"
#include "screens/inventory/upgrade_avatar_popup.h"
#include "screens/shop/shop_texts.h"
#include "ui/framework/loading_throbber.h"
#include "ui/kit/goods.h"

namespace {
// Counted from the opening of the celebration, and used only while the tutorial runs.
constexpr float tutorialCelebrationTime = 7;  // seconds

// Opens the popup for an upgrade that has succeeded. During the tutorial it also schedules its
// closing and then tells the tutorial's listeners, in that order, so the popup is already open
// when they are called.
void Celebrate(AvatarItem& avatar, const SkillDataPVP& skill) {
    auto celebration = std::make_shared<UIUpgradeAvatarPopupDM>(avatar, skill);
    UIPopupGroup::Open(celebration);
    if (!GameplayController::Tutorial()) return;
    // Closing it alone would bring back the avatar's popup.
    DelayedJob::AddJob(tutorialCelebrationTime, [celebration] {
        // The job keeps the model alive and compares it by identity, so if the player has moved on
        // to another popup within those seconds, nothing is closed.
        if (UIPopupGroup::CurrentPopupDM() == celebration) UIPopupGroup::CloseAll();
    });
    UIAvatarsInventoryPanel::onTutorialAvatarUpgraded();
}
}  // namespace

// ---- Tab

void UIAvatarsInventoryPanel::AddSections() {
    // An ordered map, so the sections come out by rising tier whatever the catalogue's order;
    // within a tier the catalogue's order stays. A tier with no enabled avatar gets no entry and
    // therefore no section.
    std::map<int, std::vector<std::shared_ptr<UIAvatarPanelDM>>> tiers;
    for (AvatarItem* avatar : _baseItemSet->Avatars) {
        if (!avatar->IsEnabled()) continue;
        tiers[avatar->Tier()].push_back(std::make_shared<UIAvatarPanelDM>(*avatar));
    }
    for (const auto& [tier, tiles] : tiers)
        AddSection(std::make_shared<UIAvatarsTierDM>(tier, ArenaTitleKey(tier), tiles));
}

// The checks run from the most general to the most specific, and the first match wins: an avatar
// that can't drop gets its notice even if its arena is open. Only an unlocked avatar opens the
// popup; a locked one gets a different notice depending on whether its arena has been reached.
void UIAvatarsInventoryPanel::OnAvatarPanelClick(const UIAvatarPanelDM& dataModel) {
    AvatarItem& avatar = *dataModel.Avatar;
    if (!avatar.Droppable())
        ShowNotice("FT_AVATAR_NOT_DROPABLE");
    else if (avatar.Unlocked())
        OpenInfo(avatar);
    else if (IsArenaUnlocked(avatar.Tier()))
        ShowNotice("FT_INVENTORY_AVATAR_LOCKED");
    else
        ShowNotice("FT_INVENTORY_AVATAR_FROM_HIGHER_ARENA_LOCKED", avatar.Tier());
}

// Tiers count from 1 and the list from 0, so tier 3 reads entry 2. A tier below 1, or beyond the
// arenas in the profile, counts as locked rather than being read out of range.
bool UIAvatarsInventoryPanel::IsArenaUnlocked(int tier) const {
    const std::vector<ArenaProgress>& arenas = _userProfile->Data->ArenasProgress;
    return tier >= 1 && tier <= int(arenas.size()) && arenas[size_t(tier - 1)].Unlocked;
}

void UIAvatarsInventoryPanel::OpenInfo(AvatarItem& avatar) {
    const std::vector<SkillDataPVP>& skills = _initData->SkillsPVP.SkillsPVP;
    auto skill = std::ranges::find(skills, avatar.SkillId(), &SkillDataPVP::Id);
    // The popup's model needs a skill, so an avatar whose skill id is not in the configuration
    // logs an error and opens nothing.
    if (skill == skills.end()) return LogError("Avatar ", avatar.ItemId(), " has no skill to show.");

    auto info = std::make_shared<UIAvatarInfoPopupDM>(avatar, *skill);
    // The popup may outlive a plain pointer's validity, hence the callbacks hold the tab through a
    // Ref.
    info->OnUpgradeClick = [tab = Ref(this)](auto& dataModel) { tab->OnUpgradeAvatarClick(dataModel); };
    info->OnSelectClick = [tab = Ref(this)](auto& dataModel) { tab->OnSelectAvatarClick(dataModel); };
    UIPopupGroup::Open(info);
}

void UIAvatarsInventoryPanel::OnUpgradeAvatarClick(const UIAvatarInfoPopupDM& dataModel) {
    std::shared_ptr<AvatarItem> avatar = dataModel.Avatar;
    if (avatar->IsMaxed()) return;
    // Money is checked before IsUpgradeable so that a player short of currency is told why; the
    // check after it ends without a notice.
    if (_userProfile->Inventory->SoftCurrency() < avatar->UpgradeCost()) {
        LogInfo("Player does not have enough soft currency to upgrade avatar");
        return ShowNotice("FT_AVATAR_UPGRADE_WITHOUT_MONEY");
    }
    if (!avatar->IsUpgradeable()) return;

    // Three states shared by the request and the throbber: empty while waiting, then true or
    // false. A plain bool could not tell a refusal from an answer still to come.
    auto isUpgraded = std::make_shared<std::optional<bool>>();
    // Reads the result without checking that it is there, so it may run only once the throbber's
    // condition holds. The avatar and skill are captured by value because the popup's model may be
    // gone by then.
    auto onAnswered = [this, isUpgraded, avatar, skill = dataModel.Skill] {
        UpdateView();
        if (**isUpgraded) Celebrate(*avatar, skill);
    };
    GlobalLoadingThrobber::Show(
        this, [isUpgraded] { return isUpgraded->has_value(); }, onAnswered);
    _userProfile->Inventory->UpgradeAvatar(*avatar, [isUpgraded](bool success) {
        *isUpgraded = success;
        if (!success) ShowNotice("FT_SOMETHINGWENTWRONG");
        ScreenRequests::onRefreshPageBar();
    });
}

void UIAvatarsInventoryPanel::OnSelectAvatarClick(const UIAvatarInfoPopupDM& dataModel) {
    dataModel.Avatar->Select();
    UpdateView();
}

RarityUpgradeCost UIAvatarsInventoryPanel::FindRarityUpgradeCost(int tier) {
    return BaseItem::Factory::FindRarityUpgradeCost(tier);
}

// ---- Section

void UIAvatarsDefaultPanel::OnPrepare() {
    // The header takes a number from 0, while tiers start at 1: tier 1 passes 0.
    ShowHeader(DataModel()->LocalizationKey, DataModel()->Tier - 1);
    for (const auto& tile : DataModel()->Avatars)
        AddElement(tile)->object->name += " (" + tile->Avatar->ItemId() + ")";
}

// ---- Tile

UIAvatarPanelDM::UIAvatarPanelDM(AvatarItem& avatar) : UIInventoryTileDM(avatar), Avatar(Shared(&avatar)) {}
bool UIAvatarPanelDM::IsUnlocked() const { return Avatar->Unlocked(); }
const RarityUpgradeCost& UIAvatarPanelDM::RarityUpgradeCost() const { return Avatar->UpgradeTable(); }

const std::string& UIAvatarPanel::AvatarId() const { return Avatar().ItemId(); }
bool UIAvatarPanel::DisplayIndicator() const { return Avatar().DisplayIndicator(); }

void UIAvatarPanel::OnUpdateView() {
    const AvatarItem& avatar = Avatar();
    // Level is stored from 0 and shown from 1, so a stored 4 reads as 5 on the card.
    _card->Show({.picture = avatar.Icon(),
                 .name = ItemName(avatar),
                 .color = RarityColors::Avatar,
                 .level = avatar.Level + 1,
                 .isLocked = !IsUnlocked(),
                 .isSelected = DataModel()->IsSelected(),
                 .isNew = avatar.DisplayIndicator()});
    // Cards are counted towards a level only for an avatar the player already has; the bar of a
    // locked one is hidden, though still filled in.
    _progressBar->object->SetActive(IsUnlocked());
    _progressBar->Show(avatar);
    DataModel()->IsDirty = false;
}

void UIAvatarPanel::OnClick() {
    auto* tab = dynamic_cast<UIAvatarsInventoryPanel*>(Parent());
    if (!tab) return;
    // Cleared before the tab is updated, so that the tile is redrawn without its new mark. This
    // happens for locked avatars too, since looking at one is enough.
    Avatar().SetDisplayIndicator(false);
    tab->OnAvatarPanelClick(*DataModel());
    tab->UpdateView();
    if (GameplayController::Tutorial()) UIAvatarsInventoryPanel::onTutorialAvatarClicked();
}

REGISTER(UIAvatarPanelDM);
REGISTER(UIAvatarsTierDM);
REGISTER(UIAvatarsInventoryPanel);
REGISTER(UIAvatarsDefaultPanel);
REGISTER(UIAvatarPanel);
