#pragma once
#include "ui/framework/ui_popup.h"

// The popups that say why the game can't go on. Each has one button, and none that only closes it.

struct UILostConnectionPopupDM : UIPopupDM {
    BOOST_DESCRIBE_CLASS(UILostConnectionPopupDM, (UIPopupDM), (), (), ())
};
class UILostConnectionPopup : public ViewOf<UILostConnectionPopupDM, UIPopup> {
public:
    static void Open();          // unless it is the current popup, or its scene is not there
    static bool AwaitsAnswer();  // also under another popup
    void OnReloadClick();

    BOOST_DESCRIBE_CLASS(UILostConnectionPopup, (UIPopup), (OnReloadClick), (), ())
};

struct UIForceGameUpdatePopupDM : UIPopupDM {
    BOOST_DESCRIBE_CLASS(UIForceGameUpdatePopupDM, (UIPopupDM), (), (), ())
};
class UIForceGameUpdatePopup : public ViewOf<UIForceGameUpdatePopupDM, UIPopup> {
public:
    void OnGoToStoreButtonClick();

    BOOST_DESCRIBE_CLASS(UIForceGameUpdatePopup, (UIPopup), (OnGoToStoreButtonClick), (), ())
};

// Opens them for those below the screens: the start's watchdog, the requests, the version check.
class NetworkListener : public Behaviour {
public:
    void Awake() override;

    BOOST_DESCRIBE_CLASS(NetworkListener, (Behaviour), (), (), ())
};
