/*
 * Runs the friends page: a press on a tab selects its button and shows one of the two lists in the
 * panel.
 */
#include "screens/community/community_menu.h"
#include "base/register.h"
#include "screens/community/friends_panel.h"
#include "social/friends_manager.h"
#include "ui/elements/pro_button_group.h"

void UICommunityMenu::OnInit() {
    _tabs->Initialize();
    _friendsPanel->Open();
    // Called by hand once, so that button and lists agree before the first press.
    OnCategoryButtonClick(0);
    // His friends may have new names, as the rankings show them.
    UITivaneMenuGroup::onMenuChanged.Add(this, [](const Type& page) {
        FriendsManager* friends = FriendsManager::Instance();
        // Changes to other pages arrive here too, and there may be no friends manager yet.
        if (friends && &page == &TypeOf<UICommunityMenuDM>()) friends->ReloadOtherFriends();
    });
}

void UICommunityMenu::OnCategoryButtonClick(int categoryIndex) {
    _tabs->SelectButton(categoryIndex);
    _friendsPanel->SetFacebookFriendsVisible(categoryIndex == 1);
    _friendsPanel->SetOtherFriendsVisible(categoryIndex == 0);
}

void UICommunityMenu::OnDeInit() {
    UITivaneMenuGroup::onMenuChanged.RemoveAll(this);
    if (_friendsPanel) _friendsPanel->DeInitialize();
}

REGISTER(UICommunityMenuDM);
REGISTER(UICommunityMenu);
