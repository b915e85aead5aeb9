/*
 * Draws the leaderboard window from its current tab. Binding updates of a visible tab and changes
 * of language only mark the view stale, and LateUpdate then redraws the head and the board once,
 * however many changes came in. A routine also refreshes the head every second for the countdown.
 * Changes of the menu page open or close the window. The list gets a gap row where places are
 * missing and is scrolled to the player.
 */
#include "screens/leaderboards/leaderboard_view.h"
#include "base/register.h"
#include "engine/ui/scroll_rect.h"
#include "engine/ui/text.h"
#include "screens/leaderboards/leaderboard_row.h"
#include "screens/leaderboards/leaderboards_menu.h"
#include "ui/elements/pro_button_group.h"
#include "ui/elements/row_list.h"
#include "ui/localization/gui_text.h"

namespace {
// A board with nobody else on it says how it gets filled.
const char* HintKeyOf(const UIWindowLeaderboardsTab& tab) {
    const auto& entries = tab.PlayerList();
    // More than one entry means there is somebody to compare with, and a failure has its own
    // display.
    if (tab.HasFailed() || entries.size() > 1) return nullptr;
    if (tab.LType() == LeaderboardReward::LType::Friends) return "Leaderboard.NoFriends";
    // A lone player who has won coins counts as a winner, so the global board needs no hint.
    if (!entries.empty() && entries[0]->Coins() > 0) return nullptr;
    return tab.ShowLastWeekResults() ? "Leaderboard.NoWinnersLastWeek" : "Leaderboard.NoWinners";
}
}  // namespace

void LeaderboardView::Start() {
    UITivaneMenuGroup::onMenuChanged.Add(this, &LeaderboardView::OnMenuChanged);
    LocalizationService::onLanguageChanged.Add(this, [this](LocalizationService*) { _isStale = true; });
    // A hidden tab may go on loading without causing a redraw. The |= keeps a mark that is already
    // set.
    for (UIWindowLeaderboardsTab* tab : {_global.Get(), _friends.Get()})
        tab->onBindingUpdate.Add(this,
                                 [this, tab](const ObservableMessage&) { _isStale |= tab->IsVisible(); });
    _tabs->Initialize();
    StartRoutine(CountDown());
}

void LeaderboardView::OnMenuChanged(const Type& page) {
    bool isCurrent = &page == &TypeOf<UILeaderboardsMenuDM>();
    // Does nothing if the window is already in the wanted state, so moving between other pages
    // does not close it again.
    if (isCurrent == _window->object->IsActive()) return;
    isCurrent ? _window->Open() : _window->CloseInstantly();
}

void LeaderboardView::LateUpdate() {
    // The mark is cleared before drawing, so a change that arrives while drawing is picked up in
    // the next frame.
    if (!std::exchange(_isStale, false)) return;
    _tabs->SelectButton(_window->CurrentTab() == _global.Get() ? 0 : 1);
    ShowHead();
    ShowBoard();
}

Routine LeaderboardView::CountDown() {
    while (true) {
        co_await RealSeconds{1};
        // Only the head is redrawn here. Redrawing the board would scroll the list back to the
        // player every second.
        if (_window->object->IsActive()) ShowHead();
    }
}

void LeaderboardView::ShowHead() {
    const UIWindowLeaderboardsTab& tab = *_window->CurrentTab();
    bool isLastWeek = tab.ShowLastWeekResults();
    _title->SetText(GuiText(isLastWeek ? "Leaderboard.LastWeeksWinnings" : "Leaderboard.Winnings"));
    // Three cases: last season has ended, this season counts down if its end is known, and
    // otherwise the text stays empty.
    _timeLeft->SetText(isLastWeek ? GuiText("Leaderboard.Ended") : tab.HasSeasonEnd() ? tab.TimeLeft() : "");
    _weekButton->SetActive(isLastWeek || tab.ShowLastWeekButton());
    _weekButton->FindInChildren<Text>(true)->SetText(
        GuiText(isLastWeek ? "Leaderboard.ThisWeek" : "Leaderboard.LastWeek"));
}

void LeaderboardView::ShowBoard() {
    const UIWindowLeaderboardsTab& tab = *_window->CurrentTab();
    // A closed window counts as waiting, which leaves its list without rows.
    bool isWaiting = tab.IsLoading() || !_window->object->IsActive();
    const char* hintKey = isWaiting ? nullptr : HintKeyOf(tab);
    _spinner->SetActive(isWaiting);
    _failure->SetActive(tab.HasFailed());
    // Switches the hint's parent, so whatever surrounds the text disappears with it.
    _hint->object->Parent()->SetActive(hintKey != nullptr);
    if (hintKey) _hint->SetText(GuiText(hintKey));
    ShowRows(isWaiting ? UIWindowLeaderboardsTab::Entries{} : tab.PlayerList());
}

// With the player's own row in the middle, as far as the list reaches.
void LeaderboardView::ShowRows(UIWindowLeaderboardsTab::Entries entries) {
    // Runs before the null goes in, because the comparison dereferences both entries. With places
    // 1 to 50 followed by 115, it stops at 50, since 115 is above 51.
    auto beforeGap = std::ranges::adjacent_find(entries, [](const auto& upper, const auto& lower) {
        return lower->Position() > upper->Position() + 1;
    });
    // The null makes LeaderboardRow show its gap. The list was passed by value, so the tab's own
    // list is unaffected.
    if (beforeGap != entries.end()) entries.insert(beforeGap + 1, nullptr);
    auto own =
        std::ranges::find_if(entries, [](const auto& entry) { return entry && entry->IsLocalPlayer(); });
    // The middle of the player's row as a share of the list: index 54 of 60 rows gives 54.5 / 60,
    // about 0.91. Without a row of his it is 0, the top. This takes all rows to be equally high.
    float ownShare = own == entries.end() ? 0 : (float(own - entries.begin()) + 0.5f) / float(entries.size());

    // The callback holds its own copy of the list, so the entries stay alive for as long as it
    // does.
    _rows->Show(int(entries.size()), [entries](ProListElement* row, int index) {
        static_cast<LeaderboardRow*>(row)->Show(entries[size_t(index)].get());
    });
    float height = _list->content->Height(), seen = _list->Viewport()->Height();
    // At share 0.5, a content height of 6000 and a viewport of 800 give 3000 - 400 = 2600. The
    // upper limit is 5200 here, and 0 for a list shorter than the viewport.
    float scrolled = std::clamp(ownShare * height - seen / 2, 0.f, std::max(0.f, height - seen));
    // Remaining momentum would carry the list away from the position set next.
    _list->StopMovement();
    _list->content->SetAnchoredPosition({0, scrolled});
}

REGISTER(LeaderboardView);
