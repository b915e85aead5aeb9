#pragma once
#include "base/math/vector.h"
#include "ui/framework/ui_popup.h"
#include "ui/framework/ui_tivane_menu.h"

// The smallest screens there can be, to begin new ones with: ./run --scene Examples

// Pages in a strip, each with a button for the menu that covers them.
template <int index>
struct UITivaneMenuDM : UITivanMenuDM {
    UITivaneMenuDM() { _menuIndex = index; }
    BOOST_DESCRIBE_CLASS(UITivaneMenuDM, (UITivanMenuDM), (), (), ())
};
template <int index>
class UITivaneMenu : public ViewOf<UITivaneMenuDM<index>, UITivanMenu> {
public:
    int MenuIndex() const override { return index; }
    void OnNotTivaneMenuButtonClick();
    BOOST_DESCRIBE_CLASS(UITivaneMenu, (UITivanMenu), (OnNotTivaneMenuButtonClick), (), ())
};

struct UINotTivaneMenuDM : UIMenuDM {
    BOOST_DESCRIBE_CLASS(UINotTivaneMenuDM, (UIMenuDM), (), (), ())
};
class UINotTivaneMenu : public ViewOf<UINotTivaneMenuDM, UIMenu> {
    BOOST_DESCRIBE_CLASS(UINotTivaneMenu, (UIMenu), (), (), ())
};

struct ExamplePopupDM : UIPopupDM {
    BOOST_DESCRIBE_CLASS(ExamplePopupDM, (UIPopupDM), (), (), ())
};
class ExamplePopup : public ViewOf<ExamplePopupDM, UIPopup> {
    void OnShowAnimationComplete() override;
    void OnHideAnimationComplete() override;
    BOOST_DESCRIBE_CLASS(ExamplePopup, (UIPopup), (), (), ())
};
class ExamplePopupGroup : public UIPopupGroup {
public:
    void OpenExample();
    void CloseExample();
    BOOST_DESCRIBE_CLASS(ExamplePopupGroup, (UIPopupGroup), (OpenExample, CloseExample), (), ())
};

// A light for the loading throbber's condition: off, not met, met.
class LoadingThrobberConditionIndicator : public Behaviour {
public:
    void Test();  // the throbber waits until it is met; the next time the light goes off

    void Start() override { Show(State::Disabled); }

private:
    enum class State { Disabled, NotMet, Met } _state = State::Disabled;
    Color _disabledColor, _conditionNotMetColor, _conditionMetColor;

    void Show(State state);
    BOOST_DESCRIBE_CLASS(LoadingThrobberConditionIndicator, (Behaviour), (Test), (),
                         (_disabledColor, _conditionNotMetColor, _conditionMetColor))
};
