#pragma once
#include <functional>
#include "ui/framework/ui_popup.h"

class InputField;

struct UIChangeNamePopupDM : UIPopupDM {
    std::function<void()> OnChangeButtonClick;  // a second after a name was sent, whatever the answer

    BOOST_DESCRIBE_CLASS(UIChangeNamePopupDM, (UIPopupDM), (), (), ())
};

// Lets the player choose the name that others see.
class UIChangeNamePopup : public ViewOf<UIChangeNamePopupDM, UIPopup> {
public:
    void OnInputFieldClick();
    void UpdateChangeButton();
    void OnChangeButtonClick();
    void OnCancelButtonClick() { Close(); }
    void waitForUpdate(std::shared_ptr<UIChangeNamePopupDM> opening);

private:
    Ref<InputField> _inputField;
    Ref<Object> _changeButtonMask;  // greys the button, and lets taps through
    bool nameAvailable = false;

    void OnInit() override;
    void OnPrepare() override;

    BOOST_DESCRIBE_CLASS(UIChangeNamePopup, (UIPopup),
                         (OnInputFieldClick, OnChangeButtonClick, OnCancelButtonClick), (),
                         (_inputField, _changeButtonMask))
};
