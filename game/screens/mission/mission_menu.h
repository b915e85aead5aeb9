#pragma once
#include "engine/motion/curve.h"
#include "engine/motion/tween.h"
#include "ui/framework/ui_menu.h"

class GameplayController;
class Image;
class InteractableElement;

class UIPVEMenuGroup : public UIMenuGroup {
    BOOST_DESCRIBE_CLASS(UIPVEMenuGroup, (UIMenuGroup), (), (), ())
};

// What stands around a mission's board; nothing opens it. It warns of a brick that will reach the player with
// its next step.
class UIGameplayPVEMenu : public ViewOf<UIMenuDM, UIMenu> {
public:
    void Awake() override;
    void OnBackButtonPressed();  // and the pause button

private:
    Ref<InteractableElement> _pauseButton;
    Ref<Object> _losingWarning;
    Ref<Image> _losingWarningIMG;
    Curve _losingWarningAnimationCurve;
    Tween _losingWarningAnimation;
    Ref<GameplayController> _gameplayController;

    void OnGameStarted(GameplayController* controller);
    void RefreshLosingWarning();
    void ShowWarning(bool isShown);

    BOOST_DESCRIBE_CLASS(UIGameplayPVEMenu, (UIMenu), (), (),
                         (_pauseButton, _losingWarning, _losingWarningIMG, _losingWarningAnimationCurve))
};
