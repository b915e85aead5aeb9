/*
 * Switches between the tabs of the inventory page and keeps track of the one selected. OnInit
 * prepares the tabs and deselects them; OnPrepare then selects the first, or keeps the current
 * one.
 */
#include "screens/inventory/inventory_menu.h"
#include "base/register.h"
#include "screens/inventory/inventory_panel.h"
#include "ui/elements/pro_button_group.h"

void UIInventoryMenu::OnInit() {
    _buttonsGroup->Initialize();
    DeselectAll();
}

// After DeselectAll the index is -1, which becomes 0 here. Any other index equals the current one,
// so the click returns at once and the tab stays.
void UIInventoryMenu::OnPrepare() { OnCategoryButtonClick(std::max(_currentSelected, 0)); }

void UIInventoryMenu::OnUpdateView() {
    if (UIInventoryPanel* tab = GetPanelWithIndex(_currentSelected)) tab->UpdateView();
}

// The page is seen while it slides away, and again under a finger before it is prepared: it never stands
// empty.
void UIInventoryMenu::OnFlushView() { OnCategoryButtonClick(0); }

void UIInventoryMenu::OnCategoryButtonClick(int categoryIndex) {
    // Tapping the open tab does nothing, so it is neither reselected nor redrawn.
    if (categoryIndex == _currentSelected) return;
    if (UIInventoryPanel* tab = GetPanelWithIndex(_currentSelected)) tab->Deselect();
    _buttonsGroup->SelectButton(categoryIndex);
    SelectPanel(categoryIndex);
}

void UIInventoryMenu::SelectPanel(int index) {
    UIInventoryPanel* tab = GetPanelWithIndex(index);
    if (!tab) return;
    _currentSelected = index;
    tab->Select();
    tab->UpdateView();
}

UIInventoryPanel* UIInventoryMenu::GetPanelWithIndex(int index) const {
    // Tabs are found by their own panelIndex, not by their place in the list.
    for (UIInventoryPanel* tab : _panelsIn)
        if (tab->panelIndex == index) return tab;
    return nullptr;
}

void UIInventoryMenu::DeselectAll() {
    // Makes the next click on any category count as a change, even on the one last shown.
    _currentSelected = -1;
    for (UIInventoryPanel* tab : _panelsIn) {
        tab->Init(this);
        tab->Prepare(std::make_shared<UIInventoryPanelDM>());
        tab->Deselect();
    }
}

REGISTER(UIInventoryMenuDM);
REGISTER(UIInventoryMenu);
