#pragma once
#include "ui/binding/observable_behaviour.h"

// Fills the windows that the game never opens, and opens them by name: ./run --scene OldWindows
class OldWindowsSample : public ObservableBehaviour {
public:
    void Show(std::string window);
    void Confirm();
    void ConfirmPurchase();

    void Start() override;

private:
    Ref<Object> _windows;

    BOOST_DESCRIBE_CLASS(OldWindowsSample, (ObservableBehaviour), (Show, Confirm, ConfirmPurchase), (),
                         (_windows))
};
