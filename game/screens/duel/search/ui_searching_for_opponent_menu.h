#pragma once
#include "screens/duel/versus/ui_pvp_menu.h"

class LocalizedText;
struct PVPGameInfo;

struct UISearchingForOpponentMenuDM : UIMenuDM {
    BOOST_DESCRIBE_CLASS(UISearchingForOpponentMenuDM, (UIMenuDM), (), (), ())
};

// Shows the arena and the player while an opponent is looked for, and then who has been found.
class UISearchingForOpponentMenu : public ViewOf<UISearchingForOpponentMenuDM, UIPVPMenu> {
public:
    void OnQuitButtonClick();

private:
    Ref<LocalizedText> _arenaLabel;
    Ref<Object> _ribbons;  // a child for each arena, named by its id
    Ref<Object> _localAvatarStartPosition, _remoteAvatarStartPosition;
    Ref<Object> _searchSign;

    void OnInit() override;
    void OnPrepare() override;
    void OnUpdateView() override;
    void OnDeInit() override;
    void OnSearchStarted(std::shared_ptr<PVPGameInfo> duel);
    void OnSearchCompleted(std::shared_ptr<PVPGameInfo> duel);
    Routine StartRoulette();

    RoutineHandle _rouletteStart;

    BOOST_DESCRIBE_CLASS(UISearchingForOpponentMenu, (UIPVPMenu), (OnQuitButtonClick), (),
                         (_arenaLabel, _ribbons, _localAvatarStartPosition, _remoteAvatarStartPosition,
                          _searchSign))
};
