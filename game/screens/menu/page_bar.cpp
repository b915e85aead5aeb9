/*
 * Keeps the page bar in step with the pages and routes its buttons and the back key. The first
 * LateUpdate initialises it: it compares the game's content with the snapshot saved at the last
 * visit, lights the badges and saves a new snapshot. Every frame moves the highlight and follows
 * the invitations, while the inventory's badge is worked out again on refresh events. Button
 * clicks go through OnShowMenuButtonClick, which sees to the badge, closes the stacked menus and
 * opens the page.
 */
#include "screens/menu/page_bar.h"
#include <algorithm>
#include "base/json.h"
#include "base/log.h"
#include "base/register.h"
#include "config/init_data.h"
#include "core/game_state.h"
#include "core/store/prefs_keys.h"
#include "engine/app/prefs.h"
#include "engine/scenes/scene.h"
#include "engine/ui/rect_transform.h"
#include "profile/screen_requests.h"
#include "profile/user_profile.h"
#include "profile/user_profile_data.h"
#include "profile/user_profile_inventory.h"
#include "screens/arena_select/arena_select_menu.h"
#include "screens/common/start_popups.h"
#include "screens/community/community_menu.h"
#include "screens/inventory/inventory_menu.h"
#include "screens/leaderboards/leaderboards_menu.h"
#include "screens/main_page/main_menu.h"
#include "screens/menu/outgame_scene.h"
#include "screens/quit/ui_quit_game_popup.h"
#include "screens/shop/shop_menu.h"
#include "screens/tutorial/avatar_upgrade_tutorial.h"
#include "skills/missions/power_ups.h"
#include "ui/framework/ui_popup.h"

namespace {
// These are left by their own buttons.
bool IgnoresBackKey(const UIPopupDM& popup) {
    // Matched by type name as text, so a data model that is renamed must be renamed here too; the
    // compiler won't notice, and the back key would then close it.
    constexpr std::string_view kinds[] = {"UIChestInfoPopupDM",        "UIChestSlotInfoPopupDM",
                                          "UIChestShopInfoPopupDM",    "UIOpenChestPopupDM",
                                          "UIOpenChestSummaryPanelDM", "UIQuitGamePopupDM"};
    return std::ranges::count(kinds, NameOf(*TypeOfObject(popup)));
}
}  // namespace

// No view owns the bar. It starts after the pages, whose first updates would drop what is new in its badge.
void UITivaneMenuControlPanel::LateUpdate() {
    if (!IsInit()) Init(nullptr);
    FollowPages();
    FollowInvitations();
}

void UITivaneMenuControlPanel::OnInit() {
    GameState::OnBackButtonPressed.Add(this, &UITivaneMenuControlPanel::OnBackButton);
    ScreenRequests::onRefreshPageBar.Add(this, &UITivaneMenuControlPanel::UpdateView);
    ScreenRequests::onRefreshOwnedItems.Add(this, &UITivaneMenuControlPanel::UpdateView);
    SkillStepBack::Used = false;

    LastSeenData current = LastSeenData::FromInitData(*_initData);
    // Compared before the snapshot is overwritten, or the two would not differ. The save that
    // follows makes a change count as new only once.
    LastSeenData::Changes changes = ChangesSinceLastVisit(current);
    Prefs::SetString(PrefsKeys::LastSeenInitData, ToJson(current));
    Prefs::Save();

    _leaderboardIndicator->SetActive(false);
    _mainMenuIndicator->SetActive(changes.game);
    _shopIndicator->SetActive(changes.shop);
    _inventoryIndicator->SetActive(changes.inventory);
    // Dropped only after ChangesSinceLastVisit has read it through HasInventoryNews; cleared
    // earlier, newly unlocked items would light no badge here.
    LastSeenData::UnlockedNewInventoryContent = false;
}

LastSeenData::Changes UITivaneMenuControlPanel::ChangesSinceLastVisit(const LastSeenData& current) const {
    // Without a snapshot there is nothing to compare, so a first visit reports no changes instead
    // of marking everything. An unreadable one is treated alike, and OnInit then writes a fresh
    // one over it.
    if (!Prefs::Has(PrefsKeys::LastSeenInitData)) return {};
    LastSeenData stored;
    if (!FromJson(Prefs::GetString(PrefsKeys::LastSeenInitData), stored)) {
        LogError("Failed to deserialize last-seen init data");
        return {};
    }
    LastSeenData::Changes changes = LastSeenData::Compare(stored, current);
    changes.inventory |= HasInventoryNews();
    return changes;
}

bool UITivaneMenuControlPanel::HasInventoryNews() const {
    return LastSeenData::UnlockedNewInventoryContent ||
           (_userProfile->Inventory && _userProfile->Inventory->IsAnyAvatarUpgradeable());
}

void UITivaneMenuControlPanel::OnUpdateView() {
    auto* pages = UITivaneMenuGroup::Instance();
    bool hasMarkedTab = pages && std::ranges::any_of(pages->FindAllInChildren<INewItemsMark>(true),
                                                     &INewItemsMark::DisplayIndicator);
    _inventoryIndicator->SetActive(HasInventoryNews() || hasMarkedTab);
}

void UITivaneMenuControlPanel::FollowPages() {
    if (!_highlight || _buttons.empty()) return;
    // Slides between the first and the last button: with these at x -400 and 400, a position of
    // 0.25 gives -200. The buttons between must be evenly spaced for the highlight to stop on
    // them.
    float x = Lerp(_buttons.front()->AnchoredPosition().x, _buttons.back()->AnchoredPosition().x,
                   UITivaneMenuGroup::NormalizedPosition());
    Vector2 place = _highlight->AnchoredPosition();
    if (place.x != x) _highlight->SetAnchoredPosition({x, place.y});
}

// A look at the page is no answer: the invitation may stand below many friends.
void UITivaneMenuControlPanel::FollowInvitations() {
    const auto& data = _userProfile->Data;
    _friendsIndicator->SetActive(data && !data->FriendInvitesReceived.empty());
}

void UITivaneMenuControlPanel::OnShowMenuButtonClick(int index) {
    std::shared_ptr<UIMenuDM> page = VisitPage(index);
    // Stacked menus would cover the page, and the map that opens after a mission has hidden the
    // pages, so both are undone before the page is opened.
    if (auto* stackedMenus = Scenes::FindFirst<UIOutgameMenuGroup>()) stackedMenus->CloseAll();
    UITivaneMenuGroup::SetVisible(true);
    UITivaneMenuGroup::Open(page);
}

void UITivaneMenuControlPanel::OnInventoryMenuButtonClick() {
    OnShowMenuButtonClick(4);
    // While the pages still move, a tap leads nowhere.
    auto* walk = AvatarUpgradeFTUETutorial::Running();
    if (walk && UITivaneMenuGroup::Instance()->CurrentMenuType() == &TypeOf<UIInventoryMenuDM>())
        walk->CompleteInventoryButtonStep();
}

// Takes the page's badge away, and gives the data model that opens it.
std::shared_ptr<UIMenuDM> UITivaneMenuControlPanel::VisitPage(int index) {
    // The community page leaves its badge alone, as FollowInvitations sets it each frame. The
    // inventory's is worked out anew, since news may remain after a visit. Index 2 and unknown
    // ones fall to the main page.
    switch (index) {
        case 0: _leaderboardIndicator->SetActive(false); return std::make_shared<UILeaderboardsMenuDM>();
        case 1: return std::make_shared<UICommunityMenuDM>();
        case 3: _shopIndicator->SetActive(false); return std::make_shared<UIShopMenuDM>();
        case 4: UpdateView(); return std::make_shared<UIInventoryMenuDM>();
        default: _mainMenuIndicator->SetActive(false); return std::make_shared<UIMainMenuDM>();
    }
}

void UITivaneMenuControlPanel::OnBackButton() {
    // A call may have been booked without its answer: only the reload makes the balances true again.
    if (UILostConnectionPopup::AwaitsAnswer()) return;
    // An open popup uses up the key even if it ignores it, so the page beneath doesn't react.
    if (std::shared_ptr<UIPopupDM> popup = UIPopupGroup::CurrentPopupDM()) {
        if (!IgnoresBackKey(*popup)) UIPopupGroup::CloseAll();
        return;
    }
    if (auto* arenas = Scenes::FindFirst<UIArenaSelectMenu>(); arenas && arenas->LeaveChallenge()) return;
    auto* pages = UITivaneMenuGroup::Instance();
    // Quitting is offered only when the main page is current and IsTopMenuTivan holds; otherwise
    // the key leads to the main page first.
    if (pages && pages->CurrentMenuType() == &TypeOf<UIMainMenuDM>() && UIMenuGroup::IsTopMenuTivan())
        UIPopupGroup::Open(std::make_shared<UIQuitGamePopupDM>());
    else
        OnMainMenuButtonClick();
}

REGISTER(UITivaneMenuControlPanel);
