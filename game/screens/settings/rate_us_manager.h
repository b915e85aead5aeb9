#pragma once
#include "core/singleton.h"

struct Type;

enum class RequestType { PVP, PVE, Auto };

// Chooses the moments at which the player is asked for a rating: in the menu after some wins, after a chest,
// after an upgrade. It goes by the device's clock.
class RateUsManager : public Singleton<RateUsManager> {
public:
    int PVPWinPointsToTrigger = 3, PVEPointsToTrigger = 5;  // wins of this run

    void Init();
    void DeInit();                          // it then hears of no more good moments
    void UpdateState(RequestType request);  // counts a win; Auto asks, when there were enough
    void OnPVPWon() { UpdateState(RequestType::PVP); }
    void OnPVEWon() { UpdateState(RequestType::PVE); }
    static void OpenStore();  // after this it never asks again
    static void PauseFor(double hours);

    bool CanShowPopup() const;
    void ShowPopupOnMenu();  // when there were enough wins
    void ShowPopup();

private:
    int cumulativePvpWinCount = 0, cumulativeMissionWinCount = 0;
    bool avatarEvolved = false;

    void OnPopupClosed(const Type& dataModelType);

    BOOST_DESCRIBE_CLASS(RateUsManager, (Singleton<RateUsManager>),
                         (PVPWinPointsToTrigger, PVEPointsToTrigger), (), ())
};
