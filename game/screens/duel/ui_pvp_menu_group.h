#pragma once
#include "ui/framework/ui_menu.h"

class ClashOfTrans;
class GameplayController;
class Image;

// Leads from the search through the duel to its results, and back to the next duel. Each change happens
// behind two walls that close and open again.
class UIPVPMenuGroup : public UIMenuGroup {
public:
    static inline Event<> OnUIPlayerPVPPanelOpen, OnOpenResultMenu;

private:
    Ref<Image> _fade;
    Ref<ClashOfTrans> _clashOfWalls;
    RoutineHandle _nextChange;  // one that still waits; a later one takes its place
    bool _areWallsMoving = false;
    bool _isBooking = false;  // the duel has ended, and the server has not answered

    void OnInit() override;
    void OnDeInit() override;
    void OnGameStarted(GameplayController* controller);
    Routine CoverWhileBooking();
    void OnGameEnded(GameplayController* controller);
    void ChangeTo(std::shared_ptr<UIMenuDM> menu, Event<>& onOpened, bool waitsForBubbles);
    Routine ChangeWhenFree(std::shared_ptr<UIMenuDM> menu, Event<>* onOpened, bool waitsForBubbles);

    BOOST_DESCRIBE_CLASS(UIPVPMenuGroup, (UIMenuGroup), (), (), (_fade, _clashOfWalls))
};
