#pragma once
#include "ui/framework/ui_menu.h"

class Image;
class PVEData;
class Text;
class UserProfile;

struct UIBattleSelectMenuDM : UIMenuDM {
    BOOST_DESCRIBE_CLASS(UIBattleSelectMenuDM, (UIMenuDM), (), (), ())
};

// A duel, a mission or the tutorial? No screen leads here: the main page has buttons of its own.
class UIBattleSelectMenu : public ViewOf<UIBattleSelectMenuDM, UIMenu> {
public:
    void OnPvPButtonClick();
    void OnMissionButtonClick();
    void OnTutorialButtonClick();

private:
    Ref<UserProfile> _userProfile;
    Ref<PVEData> _pveData;
    Ref<Image> _playerAvatarImage;
    Ref<Text> _trophiesTMP, _totalStarsTMP;

    void OnUpdateView() override;

    BOOST_DESCRIBE_CLASS(UIBattleSelectMenu, (UIMenu),
                         (OnPvPButtonClick, OnMissionButtonClick, OnTutorialButtonClick), (),
                         (_userProfile, _pveData, _playerAvatarImage, _trophiesTMP, _totalStarsTMP))
};
