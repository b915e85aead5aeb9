#pragma once
#include "screens/leaderboards/leaderboard_tabs.h"
#include "ui/windows/ui_window.h"

// Which board is shown. All that it has shown load anew after it was closed.
class UIWindowLeaderboards : public UIWindow {
public:
    void Open() override;
    void CloseInstantly() override;
    void Initialize();  // shows the last tab, or at first the default one
    void Show(UIWindowLeaderboardsTab* tab);
    void OnCategoryButtonClick(UIWindowLeaderboardsTab* tab);
    void OnBackButtonClick() { Close(); }

    UIWindowLeaderboardsTab* CurrentTab() const {
        return _currentTab ? _currentTab.Get() : _defaultTab.Get();
    }
    bool IsInitialized() const { return _isInitialized; }

private:
    Ref<UIWindowLeaderboardsTab> _defaultTab, _currentTab;
    std::vector<Ref<UIWindowLeaderboardsTab>> _shownTabs;
    bool _isInitialized = false;

    BOOST_DESCRIBE_CLASS(UIWindowLeaderboards, (UIWindow), (CurrentTab, IsInitialized, OnBackButtonClick), (),
                         (_defaultTab))
};
