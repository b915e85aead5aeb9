#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>
#include "ui/framework/ui_data_model.h"

// What the HUD tells the lives bar and the popup that sells lives. It makes them anew at every change, also
// from within their own callbacks: copy one before calling it.

struct UILifeBarPanelDM : UIPanelDM {
    int CurrentLives = 0, MaxLives = 0;
    int64_t LastTimeUsed = 0;  // Unix milliseconds; the next life is counted from there
    int LifeCurrencyRefillSeconds = 0;
    std::function<void()> OnNewLife;           // the countdown has ended
    std::function<void(int)> OnEmulatedLives;  // so many came while nobody watched
    std::function<void()> OnPanelClick;

    BOOST_DESCRIBE_CLASS(UILifeBarPanelDM, (UIPanelDM), (), (), ())
};

struct ExtraLifeOptionPanelDM : UIPanelDM {
    int AmountOfLife = 0, Price = 0;
    std::string Currency;
    std::function<void(int)> OnBuyButtonClick;  // with the amount

    BOOST_DESCRIBE_CLASS(ExtraLifeOptionPanelDM, (UIPanelDM), (), (), ())
};

struct UIBuyLifePopupDM : UIPopupDM {
    int AmountOfBuyOptions = 0;
    std::vector<std::shared_ptr<ExtraLifeOptionPanelDM>> LifePanelData;  // one may be none

    BOOST_DESCRIBE_CLASS(UIBuyLifePopupDM, (UIPopupDM), (), (), ())
};
