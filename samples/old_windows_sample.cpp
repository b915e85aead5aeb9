#include "samples/old_windows_sample.h"
#include "base/register.h"
#include "devtools/old_windows/shop_window.h"
#include "devtools/old_windows/small_windows.h"
#include "devtools/old_windows/spare_views.h"

void OldWindowsSample::Start() {
    auto* bonus = FindAllInChildren<UIDailyBonusPanel>(true).front();
    bonus->Init(nullptr);
    bonus->SetTimerPanel(true);
}

void OldWindowsSample::Show(std::string window) {
    for (Object* place : _windows->Children()) {
        if (place->name != window) continue;
        if (auto* shop = place->Get<UIWindowShop>()) shop->Initialize(ItemClass::None);
        if (auto* gift = place->Get<UIWindowDailyGift>()) gift->Initialize(250);
        if (auto* connect = place->Get<UIWindowFacebookLogin>()) connect->Initialize(true, 25, {});
        if (auto* funds = place->Get<UIWindowNotEnoughFunds>())
            funds->Initialize(true, [this] { Show("Shop"); });
        place->Get<UIWindow>()->Open();
    }
}

void OldWindowsSample::Confirm() {
    auto question = std::make_shared<UIConfirmationPopupDM>();
    question->Title = "Confirmation";
    question->Text = "A title, a text and one button.";
    question->ButtonTypes = UIConfirmationPopupDM::Button::Ok;
    UIPopupGroup::Open(question);
}

REGISTER(OldWindowsSample);
