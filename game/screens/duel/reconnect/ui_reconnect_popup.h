#pragma once
#include "ui/framework/ui_popup.h"

class Image;
class Text;

struct UIReconnectPopupDM : UIPopupDM {
    BOOST_DESCRIBE_CLASS(UIReconnectPopupDM, (UIPopupDM), (), (), ())
};
struct UIOpponentReconnectPopupDM : UIReconnectPopupDM {
    BOOST_DESCRIBE_CLASS(UIOpponentReconnectPopupDM, (UIReconnectPopupDM), (), (), ())
};

// Counts down while the player's own line is down.
class UIReconnectPopup : public ViewOf<UIReconnectPopupDM, UIPopup> {
public:
    void OnSurrenderButtonClick();

protected:
    virtual Event<float>& TimerEvent() const;

private:
    Ref<Text> _timerLabel;
    Ref<Image> _timerSlider;

    void OnInit() override { TimerEvent().Add(this, &UIReconnectPopup::OnTimer); }
    void OnPrepare() override;
    void OnUpdateView() override;
    void OnTimer(float seconds);

    BOOST_DESCRIBE_CLASS(UIReconnectPopup, (UIPopup), (OnSurrenderButtonClick), (),
                         (_timerLabel, _timerSlider))
};

// The same for his opponent's.
class UIOpponentReconnectPopup : public UIReconnectPopup {
public:
    const Type& DataModelType() const override { return TypeOf<UIOpponentReconnectPopupDM>(); }

private:
    Event<float>& TimerEvent() const override;

    BOOST_DESCRIBE_CLASS(UIOpponentReconnectPopup, (UIReconnectPopup), (), (), ())
};

// Opens and closes the two. They can't do that themselves: a popup hears nothing before it is first shown.
class ReconnectPopups : public Behaviour {
public:
    void Awake() override;

private:
    std::shared_ptr<UIPopupDM> _open;

    void Open(std::shared_ptr<UIPopupDM> popup);
    void SafeClose();

    BOOST_DESCRIBE_CLASS(ReconnectPopups, (Behaviour), (), (), ())
};
