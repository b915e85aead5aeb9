/*
 * Declares the inventory page, which owns a group of category buttons and the tabs they switch
 * between. A button's click passes a category index, and the tab with that panelIndex becomes the
 * selected one.
 */
#pragma once
#include "ui/framework/ui_tivane_menu.h"

class ProButtonGroup;
class UIInventoryPanel;

struct UIInventoryMenuDM : UITivanMenuDM {
    int MenuIndex() const override { return 4; }

    BOOST_DESCRIBE_CLASS(UIInventoryMenuDM, (UITivanMenuDM), (), (), ())
};

// The page of the player's avatars and balls: a tab for each.
class UIInventoryMenu : public ViewOf<UIInventoryMenuDM, UITivanMenu> {
public:
    int MenuIndex() const override { return 4; }

    void OnCategoryButtonClick(int categoryIndex);
    // Does not deselect the previous tab or move the buttons; OnCategoryButtonClick does both
    // before calling it.
    void SelectPanel(int index);
    UIInventoryPanel* GetPanelWithIndex(int index) const;  // may be none
    void DeselectAll();

private:
    Ref<ProButtonGroup> _buttonsGroup;
    std::vector<Ref<UIInventoryPanel>> _panelsIn;
    // The panelIndex of the open tab, or -1 while none is selected.
    int _currentSelected = -1;

    void OnInit() override;
    void OnPrepare() override;
    void OnUpdateView() override;
    void OnFlushView() override;

    BOOST_DESCRIBE_CLASS(UIInventoryMenu, (UITivanMenu), (OnCategoryButtonClick), (),
                         (_buttonsGroup, _panelsIn))
};
