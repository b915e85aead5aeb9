#pragma once
#include "engine/app/per_run.h"
#include "ui/framework/ui_popup.h"

class InitData;
class Text;

struct UIFacebookLoginPopupDM : UIPopupDM {
    static inline PerRun<bool> LastMatchWasWon = false;  // of the last duel in this run

    bool CanShowPopup() const;
    void DelayTime();  // no prompt for the next two days

    BOOST_DESCRIBE_CLASS(UIFacebookLoginPopupDM, (UIPopupDM), (), (), ())
};

// After a won duel: offers a reward for connecting the account to the social network.
class UIFacebookLoginPopup : public ViewOf<UIFacebookLoginPopupDM, UIPopup> {
public:
    static void OpenIfDue();
    void OnConnectButtonClick();

private:
    Ref<InitData> _initData;
    Ref<Text> _reward;

    void OnInit() override;
    void OnSeen() override;
    void OnUpdateView() override;
    void OnCloseEnd() override;
    void CloseIfLinked();

    BOOST_DESCRIBE_CLASS(UIFacebookLoginPopup, (UIPopup), (OnConnectButtonClick), (), (_initData, _reward))
};
