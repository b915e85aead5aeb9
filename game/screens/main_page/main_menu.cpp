/*
 * Fills the main page with the avatar, his level, the trophies and the chest panels, and leads on
 * to the arenas, the missions and the inventory. OnInit prepares the chest panels, subscribes to
 * changes of avatar and statistics, then draws once and lets the avatar greet. Later events redraw
 * just the part they concern. What needs the inventory or the statistics is skipped while the
 * profile has none.
 */
#include "screens/main_page/main_menu.h"
#include "base/format.h"
#include "base/register.h"
#include "engine/scenes/scene.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "profile/items/base_item_set.h"
#include "profile/user_profile.h"
#include "profile/user_profile_inventory.h"
#include "profile/user_profile_statistics.h"
#include "screens/arena_select/arena_select_menu.h"
#include "screens/inventory/inventory_menu.h"
#include "screens/main_page/speech_bubble.h"
#include "screens/menu/outgame_scene.h"
#include "screens/mission_map/mission_select_menu.h"
#include "screens/tutorial/avatar_upgrade_tutorial.h"
#include "services/analytics/analytics_manager.h"
#include "ui/localization/sprite_strings.h"

namespace {
constexpr float greetingTime = 3;  // seconds

// False when the menu's scene doesn't hold it: the pages then stay.
bool OpenOverPages(const std::shared_ptr<UIMenuDM>& menu) {
    auto* menus = Scenes::FindFirst<UIOutgameMenuGroup>();
    // Checked before the pages are hidden; otherwise a menu that can't be opened here would leave
    // the screen without them.
    if (!menus || !menus->IsDataModelAvailable(*TypeOfObject(*menu))) return false;
    UITivaneMenuGroup::SetVisible(false);
    return UIMenuGroup::Open(menu);
}
}  // namespace

std::vector<UIPanel*> UIMainMenu::ChestPanels() const {
    std::vector<UIPanel*> panels;
    // A place that is unset or carries no panel is left out, so callers can use each pointer
    // without a test.
    for (const Ref<Object>& place : {_chestSlotsPanel, _brickChestPanel, _freeChestPanel})
        if (auto* panel = place ? place->Get<UIPanel>() : nullptr) panels.push_back(panel);
    return panels;
}

void UIMainMenu::OnInit() {
    for (UIPanel* panel : ChestPanels()) {
        panel->Init(this);
        // The page knows the chests only as UIPanel, so each gets a fresh model of the type it
        // names itself.
        panel->Prepare(CreateNew<UIDataModel>(panel->DataModelType()));
    }
    // A finger pulls the page into sight before it is updated.
    UserProfileInventory::onAvatarSelected.Add(this, [this](const std::string&) { ShowAvatar(); });
    // All avatars are listened to, because the selection may move later. Whether the changed one
    // is on show is asked when the event arrives, not here.
    for (AvatarItem* avatar : _userProfile->BaseItemSet->Avatars)
        avatar->onItemChanged.Add(this, [this, avatar](BaseItem*) {
            if (avatar->Selected()) ShowAvatar();
        });
    // A duel that was left may be decided only now.
    UserProfileStatistics::OnStatisticChanged.Add(this, [this](Statistic*) { ShowTrophies(); });
    UpdateView();
    ShowSpeechBubble();
}

void UIMainMenu::OnUpdateView() {
    if (!_userProfile->Inventory) return;
    for (UIPanel* panel : ChestPanels()) panel->UpdateView();

    ShowAvatar();
    ShowTrophies();
    for (Image* ball : _volley) ball->sprite = _userProfile->Inventory->GetCurrentlySelectedBall()->Icon();
}

void UIMainMenu::ShowTrophies() {
    if (!_userProfile->Statistics) return;
    _trophiesTMP->SetText(
        Format("{0} {1:n0}", TMPSpriteStrings::Trophy, _userProfile->Statistics->Trophies()));
}

void UIMainMenu::ShowAvatar() {
    if (!_userProfile->Inventory) return;
    std::shared_ptr<AvatarItem> avatar = _userProfile->Inventory->GetCurrentlySelectedAvatar();
    _avatarImage->sprite = avatar->Icon();
    // Level counts from 0 but is shown from 1: a Level of 4 reads as 5.
    _avatarLevel->SetText(std::to_string(avatar->Level + 1));
}

void UIMainMenu::OnDeInit() {
    for (UIPanel* panel : ChestPanels()) panel->DeInit();
}

void UIMainMenu::ShowSpeechBubble() {
    // The order of the tests matters. Without an inventory the exchange isn't reached, so the
    // greeting isn't used up and a later call can still give it.
    if (!_userProfile->Inventory || std::exchange(_speechBubbleShown, true)) return;
    _speechBubble->Show(_userProfile->Inventory->GetCurrentlySelectedAvatar()->AvatarId(), "GREETING",
                        greetingTime);
}

void UIMainMenu::OnMultiplayerButtonClick() {
    OpenOverPages(std::make_shared<UIArenaSelectMenuDM>());
    if (auto* walk = AvatarUpgradeFTUETutorial::Running()) walk->CompleteMultiplayerButtonStep();
    AnalyticsManager::LogMultiplayerClick();
}

void UIMainMenu::OnSinglePlayerButtonClick() {
    OpenOverPages(std::make_shared<UIMissionSelectMenuDM>());
    AnalyticsManager::LogSingleplayerClick();
}

void UIMainMenu::OnAvatarPanelButtonClick() {
    // Opened in the pages' own group, so the pages aren't hidden as they are for the two menus
    // above.
    UITivaneMenuGroup::Open(std::make_shared<UIInventoryMenuDM>());
}

REGISTER(UIMainMenuDM);
REGISTER(UIMainMenu);
