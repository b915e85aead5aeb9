/*
 * Gives the sample screens their few actions: buttons open a screen by handing its group a new
 * data model, or close it by the model's type. The popup logs when its animations end, and the
 * indicator plays through a wait of the loading throbber.
 */
#include "samples/examples.h"
#include "base/log.h"
#include "base/register.h"
#include "engine/motion/tween.h"
#include "engine/ui/image.h"
#include "ui/framework/loading_throbber.h"

namespace {
constexpr float testTime = 2.5f;  // seconds
}

template <int index>
void UITivaneMenu<index>::OnNotTivaneMenuButtonClick() {
    UIMenuGroup::Open(std::make_shared<UINotTivaneMenuDM>());
}

void ExamplePopup::OnShowAnimationComplete() { LogInfo("On Show Animation Complete"); }
void ExamplePopup::OnHideAnimationComplete() { LogInfo("On Hide Animation Complete"); }

void ExamplePopupGroup::OpenExample() { Open(std::make_shared<ExamplePopupDM>()); }
void ExamplePopupGroup::CloseExample() { Close(TypeOf<ExamplePopupDM>()); }

// From Met it only goes dark. Otherwise the throbber's condition stays false until the delayed
// call sets Met, 2.5 seconds later.
void LoadingThrobberConditionIndicator::Test() {
    if (_state == State::Met) return Show(State::Disabled);
    Show(State::NotMet);
    GlobalLoadingThrobber::Show(this, [this] { return _state == State::Met; });
    CallAfter(this, testTime, [this] { Show(State::Met); });
}

void LoadingThrobberConditionIndicator::Show(State state) {
    _state = state;
    // In the order of State, whose value is the index: NotMet is 1.
    const Color colors[] = {_disabledColor, _conditionNotMetColor, _conditionMetColor};
    Get<Image>()->SetColor(colors[int(state)]);
}

// Each index needs its own two lines, for model and view.
REGISTER(UITivaneMenuDM<0>);
REGISTER(UITivaneMenuDM<1>);
REGISTER(UITivaneMenuDM<2>);
REGISTER(UITivaneMenuDM<3>);
REGISTER(UITivaneMenuDM<4>);
REGISTER(UITivaneMenu<0>);
REGISTER(UITivaneMenu<1>);
REGISTER(UITivaneMenu<2>);
REGISTER(UITivaneMenu<3>);
REGISTER(UITivaneMenu<4>);
REGISTER(UINotTivaneMenuDM);
REGISTER(UINotTivaneMenu);
REGISTER(ExamplePopupDM);
REGISTER(ExamplePopup);
REGISTER(ExamplePopupGroup);
REGISTER(LoadingThrobberConditionIndicator);
