#pragma once
#include "screens/menu/last_seen_data.h"
#include "ui/framework/ui_view.h"
#include "ui/widgets/ab_tests.h"

class InitData;
class UserProfile;

// A tab of the inventory. While it holds something new, the page bar says so too. It tells of a change
// through ScreenRequests::onRefreshPageBar.
class INewItemsMark {
public:
    virtual ~INewItemsMark() = default;
    virtual bool DisplayIndicator() const = 0;
};

// The bar below the pages: a button and a badge for each. It also answers the menu's back key.
class UITivaneMenuControlPanel : public ViewOf<UIPanelDM, UIPanel>, public IPageBar {
public:
    void OnShowMenuButtonClick(int index);  // one that is no page's opens the main page
    void OnLeaderboardsMenuButtonClick() { OnShowMenuButtonClick(0); }
    void OnCommunityMenuButtonClick() { OnShowMenuButtonClick(1); }
    void OnMainMenuButtonClick() { OnShowMenuButtonClick(2); }
    void OnShopMenuButtonClick() { OnShowMenuButtonClick(3); }
    void OnInventoryMenuButtonClick();
    void OnBackButton();

    std::vector<Ref<RectTransform>> Buttons() const override { return _buttons; }
    void SetButtons(std::vector<Ref<RectTransform>> buttons) override { _buttons = std::move(buttons); }

    void LateUpdate() override;
    // Spare from here on: no caller in the game yet.
    virtual void OnMenuOpened(int) {}

protected:
    void OnInit() override;
    void OnUpdateView() override;  // the inventory's badge; it forgets that the ids were new

private:
    std::vector<Ref<RectTransform>> _buttons;
    Ref<RectTransform> _highlight;
    Ref<Object> _leaderboardIndicator, _friendsIndicator, _mainMenuIndicator, _shopIndicator,
        _inventoryIndicator;
    Ref<UserProfile> _userProfile;
    Ref<InitData> _initData;

    LastSeenData::Changes ChangesSinceLastVisit(const LastSeenData& current) const;
    bool HasInventoryNews() const;
    std::shared_ptr<UIMenuDM> VisitPage(int index);
    void FollowPages();
    void FollowInvitations();

    BOOST_DESCRIBE_CLASS(UITivaneMenuControlPanel, (UIPanel),
                         (OnShowMenuButtonClick, OnLeaderboardsMenuButtonClick, OnCommunityMenuButtonClick,
                          OnMainMenuButtonClick, OnShopMenuButtonClick, OnInventoryMenuButtonClick),
                         (),
                         (_buttons, _highlight, _leaderboardIndicator, _friendsIndicator, _mainMenuIndicator,
                          _shopIndicator, _inventoryIndicator, _userProfile, _initData))
};
