/*
 * Runs the profile popup: a header with the player's totals, and tabs of which one is visible at a
 * time. OnInit prepares the tabs and hides them; OnPrepare refreshes the header and brings back
 * the last tab or the default one. A category button leads through OnCategoryButtonClick to
 * SelectPanel, which swaps the tabs and updates the new one. _currentSelected ties these steps
 * together.
 */
#include "screens/player_stats/statistics_popup.h"
#include "base/format.h"
#include "base/register.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/scroll_rect.h"
#include "engine/ui/text.h"
#include "profile/items/item_kinds.h"
#include "profile/user_profile.h"
#include "profile/user_profile_inventory.h"
#include "profile/user_profile_manager.h"
#include "profile/user_profile_statistics.h"
#include "screens/settings/change_name_popup.h"
#include "ui/elements/pro_button_group.h"
#include "ui/localization/sprite_strings.h"

void UICharacterStatisticsPanel::Select() {
    // Tabs are hidden by transparency and stay in place, so pointers must be blocked and released
    // along with it.
    canvasGroup->SetAlpha(1);
    canvasGroup->blocksPointers = true;
    scroll->content = scrollContent;
}

void UICharacterStatisticsPanel::Deselect() {
    canvasGroup->SetAlpha(0);
    canvasGroup->blocksPointers = false;
    scroll->content = nullptr;
    // Ends a scroll still in motion, which would otherwise run on after the tab is hidden.
    scroll->StopMovement();
}

void UIStatisticsCharacterHeader::UpdatePanel() {
    UserProfileStatistics& statistics = *_userProfile->Statistics;
    _avatarImage->sprite = _userProfile->Inventory->GetCurrentlySelectedAvatar()->Icon();
    _trophiesTMP->SetText(Format("{0}{1:n0}", TMPSpriteStrings::Trophy, statistics.Trophies()));
    _nameTMP->SetText(Text::Escape(_userProfile->DisplayName()));
    _goldTotalTMP->SetText(Format("{0}{1:n0}", TMPSpriteStrings::SoftCurrency, statistics.TotalCoinsWon()));
}

// The panels make their rows now, once.
void UICharacterStatisticsPopup::OnInit() {
    // The answer may come after the name's popup has closed.
    UserProfileManager::onRenamed.Add(header.Get(), &UIStatisticsCharacterHeader::UpdatePanel);
    buttonsGroup->Initialize();
    for (UICharacterStatisticsPanel* panel : panelsIn) {
        panel->Init(this);
        panel->Prepare(std::make_shared<UICharacterStatisticPanelDM>());
        // Leaves each tab hidden, so that SelectPanel has just one to show.
        panel->Deselect();
    }
}

void UICharacterStatisticsPopup::OnPrepare() {
    header->UpdatePanel();
    // Goes straight to SelectPanel, because OnCategoryButtonClick ignores the tab that is already
    // selected.
    if (_currentSelected)
        SelectPanel(_currentSelected);
    else
        OnCategoryButtonClick(defaultPanel);
}

void UICharacterStatisticsPopup::OnUpdateView() {
    // Hidden tabs are not updated; they catch up when SelectPanel shows them.
    if (_currentSelected) _currentSelected->UpdateView();
}

UICharacterStatisticsPanel* UICharacterStatisticsPopup::GetPanelWithIndex(int index) const {
    for (UICharacterStatisticsPanel* panel : panelsIn)
        if (panel->panelIndex == index) return panel;
    return nullptr;
}

void UICharacterStatisticsPopup::OnCategoryButtonClick(int categoryIndex) {
    UICharacterStatisticsPanel* panel = GetPanelWithIndex(categoryIndex);
    if (!panel || panel == _currentSelected) return;
    buttonsGroup->SelectButton(categoryIndex);
    SelectPanel(panel);
}

void UICharacterStatisticsPopup::SelectPanel(UICharacterStatisticsPanel* panel) {
    // Must come before Select. When the same tab is selected again, the reverse order would leave
    // it invisible and its scroll without content.
    if (_currentSelected) _currentSelected->Deselect();
    _currentSelected = panel;
    panel->Select();
    panel->UpdateView();
}

void UICharacterStatisticsPopup::OnChangeNameClick() {
    auto renaming = std::make_shared<UIChangeNamePopupDM>();
    // Holds its own reference to the header, so the callback doesn't reach through this popup.
    renaming->OnChangeButtonClick = [shown = header] { shown->UpdatePanel(); };
    UIPopupGroup::Open(renaming);
}

REGISTER(UICharacterStatsPopupDM);
REGISTER(UICharacterStatisticPanelDM);
REGISTER(UICharacterStatisticsPanel);
REGISTER(UIStatisticsCharacterHeader);
REGISTER(UICharacterStatisticsPopup);
