/*
 * Shows one tab at a time and remembers each tab once it has been shown, so that closing can clear
 * them all.
 */
#include "screens/leaderboards/leaderboards_window.h"
#include <algorithm>
#include "base/register.h"

void UIWindowLeaderboards::Open() {
    UIWindow::Open();
    Initialize();
}

void UIWindowLeaderboards::CloseInstantly() {
    UIWindow::CloseInstantly();
    for (const auto& tab : _shownTabs) tab->Clear();
}

void UIWindowLeaderboards::Initialize() {
    Show(CurrentTab());
    Set(_isInitialized, true, "IsInitialized");
}

void UIWindowLeaderboards::Show(UIWindowLeaderboardsTab* tab) {
    // The old tab is hidden before _currentTab is overwritten; afterwards this window would no
    // longer know which one to hide.
    if (_currentTab) _currentTab->SetIsVisible(false);
    _currentTab = tab;
    NotifyProperty("CurrentTab", tab);
    tab->Init();
    tab->SetIsVisible(true);
    if (std::find(_shownTabs.begin(), _shownTabs.end(), tab) == _shownTabs.end()) _shownTabs.push_back(tab);
}

void UIWindowLeaderboards::OnCategoryButtonClick(UIWindowLeaderboardsTab* tab) {
    if (tab != _currentTab.Get()) Show(tab);
}

REGISTER(UIWindowLeaderboards);
