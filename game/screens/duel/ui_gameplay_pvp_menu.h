#pragma once
#include "ui/framework/ui_menu.h"

class GameplayController;

struct UIGameplayPVPMenuDM : UIMenuDM {
    BOOST_DESCRIBE_CLASS(UIGameplayPVPMenuDM, (UIMenuDM), (), (), ())
};

// All that stands around the board during a duel. It is switched on in its scene, so that its parts wake and
// hear of the duel's start before it is opened.
class UIGameplayPVPMenu : public ViewOf<UIGameplayPVPMenuDM, UIMenu> {
public:
    void Awake() override;
    void Start() override;
    void OnSettingsButton();  // also the back key

private:
    Ref<Object> _treesContainer, _settingsButton;
    Ref<GameplayController> _duel;  // once it has begun

    void OnUpdateView() override;

    BOOST_DESCRIBE_CLASS(UIGameplayPVPMenu, (UIMenu), (OnSettingsButton), (),
                         (_treesContainer, _settingsButton))
};
