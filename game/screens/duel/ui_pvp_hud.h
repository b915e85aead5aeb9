/*
 * Declares the bar with the balances and the quit buttons for the duel's scene, and the scene's
 * controller, which adds nothing to its base.
 */
#pragma once
#include "ui/framework/ui_scene_controller.h"

class CurrencyPill;
class UIGameResultsMenu;
class UISearchingForOpponentMenu;

class UIPVPSceneController : public UISceneController {
    BOOST_DESCRIBE_CLASS(UIPVPSceneController, (UISceneController), (), (), ())
};

// The balances and the way home, before a duel and after it.
class UIPVPHUD : public ViewOf<UIHUDDM, UIHUD> {
public:
    void QuitSearch();
    void QuitResults();

private:
    // One quit button for each of the two menus below; OnMenuChanged shows the one that fits the
    // open menu.
    Ref<Object> _topPanel, _quitSearchingForOpponentButton, _quitGameResultButton;
    Ref<CurrencyPill> _scValueTMP, _hcValueTMP;
    // Held directly, because QuitSearch and QuitResults hand the click over to them.
    Ref<UISearchingForOpponentMenu> _searchMenu;
    Ref<UIGameResultsMenu> _resultsMenu;

    void OnInit() override;
    void OnUpdateView() override;
    void OnDeInit() override;
    // Goes by the menu's type alone; the index is not used.
    void OnMenuChanged(UIMenuDM* menu, int historyIndex);

    BOOST_DESCRIBE_CLASS(UIPVPHUD, (UIHUD), (QuitSearch, QuitResults), (),
                         (_topPanel, _quitSearchingForOpponentButton, _quitGameResultButton, _scValueTMP,
                          _hcValueTMP, _searchMenu, _resultsMenu))
};
