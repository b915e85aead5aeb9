/*
 * Connects the leaderboard window with its buttons, texts and list. The button handlers only pass
 * the request to the window or its current tab; the display follows later, when the resulting
 * change marks the view stale and LateUpdate redraws it.
 */
#pragma once
#include "screens/leaderboards/leaderboards_window.h"

class ProButtonGroup;
class RowList;
class ScrollRect;
class Text;

// Shows the window's current board, and keeps the window open for as long as its page is the current one.
class LeaderboardView : public ObservableBehaviour {
public:
    void ShowGlobal() { _window->OnCategoryButtonClick(_global); }
    void ShowFriends() { _window->OnCategoryButtonClick(_friends); }
    void SwitchWeek() { _window->CurrentTab()->ShowLastWeekResult(); }
    void TryAgain() { _window->CurrentTab()->TryAgain(); }

    void Start() override;
    void LateUpdate() override;

private:
    Ref<UIWindowLeaderboards> _window;
    Ref<UIWindowLeaderboardsTab> _global, _friends;
    Ref<ProButtonGroup> _tabs;
    Ref<Text> _title, _timeLeft, _hint;
    Ref<Object> _weekButton, _spinner, _failure;
    Ref<ScrollRect> _list;
    Ref<RowList> _rows;
    // Starts as true, so the first LateUpdate draws without waiting for a change.
    bool _isStale = true;

    void OnMenuChanged(const Type& page);
    Routine CountDown();
    void ShowHead();
    void ShowBoard();
    // Takes a copy, because a gap marker is inserted before the rows are shown.
    void ShowRows(UIWindowLeaderboardsTab::Entries entries);

    BOOST_DESCRIBE_CLASS(LeaderboardView, (ObservableBehaviour),
                         (ShowGlobal, ShowFriends, SwitchWeek, TryAgain), (),
                         (_window, _global, _friends, _tabs, _title, _timeLeft, _hint, _weekButton, _spinner,
                          _failure, _list, _rows))
};
