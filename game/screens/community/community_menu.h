#pragma once
#include "ui/framework/ui_tivane_menu.h"

class FriendsPanel;
class ProButtonGroup;

struct UICommunityMenuDM : UITivanMenuDM {
    int MenuIndex() const override { return 1; }

    BOOST_DESCRIBE_CLASS(UICommunityMenuDM, (UITivanMenuDM), (), (), ())
};

// The page of the player's friends: tab 0 has those made in the game, tab 1 those of the social network.
class UICommunityMenu : public ViewOf<UICommunityMenuDM, UITivanMenu> {
public:
    int MenuIndex() const override { return 1; }
    void OnCategoryButtonClick(int categoryIndex);

private:
    Ref<FriendsPanel> _friendsPanel;
    Ref<ProButtonGroup> _tabs;

    void OnInit() override;
    void OnDeInit() override;

    BOOST_DESCRIBE_CLASS(UICommunityMenu, (UITivanMenu), (OnCategoryButtonClick), (), (_friendsPanel, _tabs))
};
