#pragma once
#include "ui/framework/ui_menu.h"

class Image;
class InteractableElement;
class Text;
struct PVPGameInfo;

struct UIGameResultsMenuDM : UIMenuDM {
    std::shared_ptr<PVPGameInfo> GameInfo;

    BOOST_DESCRIBE_CLASS(UIGameResultsMenuDM, (UIMenuDM), (), (), ())
};

// Tells who has won, and offers another duel.
class UIGameResultsMenu : public ViewOf<UIGameResultsMenuDM, UIMenu> {
public:
    void PlayAgain();

private:
    Ref<Image> _emblem, _localAvatar, _remoteAvatar;
    Ref<Text> _title;
    Ref<InteractableElement> _againButton;

    void OnUpdateView() override;

    BOOST_DESCRIBE_CLASS(UIGameResultsMenu, (UIMenu), (PlayAgain), (),
                         (_emblem, _localAvatar, _remoteAvatar, _title, _againButton))
};
