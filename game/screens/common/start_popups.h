#pragma once
#include <set>
#include "ui/framework/ui_popup.h"
#include "ui/localization/localized_text.h"

// The popups that say why the game can't go on. Each has one button, and none that only closes it.

struct UILostConnectionPopupDM : UIPopupDM {
    std::string reason = "LOSTCONNECTION";  // in the names of its texts, POPUP_..._TITLE and _TEXT
    std::string lookHere;  // when this machine can't save: its own server's log, or the player's data folder
    // The messages that were given up, or an empty id. Some are sent again, and once all are answered it
    // goes.
    std::set<std::string> unanswered;

    BOOST_DESCRIBE_CLASS(UILostConnectionPopupDM, (UIPopupDM), (), (), ())
};
class UILostConnectionPopup : public ViewOf<UILostConnectionPopupDM, UIPopup> {
public:
    // Unless its scene is not there. If it is the current popup, that one waits for this message, too.
    static void Open(const std::string& messageId = "", const std::string& reason = "LOSTCONNECTION");
    static bool AwaitsAnswer();  // also under another popup
    void OnReloadClick();

private:
    Ref<LocalizedText> _title;
    Ref<LocalizedTextMeshProUI> _text;

    void OnUpdateView() override;

    BOOST_DESCRIBE_CLASS(UILostConnectionPopup, (UIPopup), (OnReloadClick), (), (_title, _text))
};

struct UIForceGameUpdatePopupDM : UIPopupDM {
    BOOST_DESCRIBE_CLASS(UIForceGameUpdatePopupDM, (UIPopupDM), (), (), ())
};
class UIForceGameUpdatePopup : public ViewOf<UIForceGameUpdatePopupDM, UIPopup> {
public:
    void OnGoToStoreButtonClick();

    BOOST_DESCRIBE_CLASS(UIForceGameUpdatePopup, (UIPopup), (OnGoToStoreButtonClick), (), ())
};

// Opens them for those below the screens: the start's watchdog, the requests, the version check. And it tries
// again for a player who is away.
class NetworkListener : public Behaviour {
public:
    void Awake() override;

private:
    Routine ReopenInMenu(std::shared_ptr<UILostConnectionPopupDM> popup);
    Routine TryAgainWhileAway();

    BOOST_DESCRIBE_CLASS(NetworkListener, (Behaviour), (), (), ())
};
