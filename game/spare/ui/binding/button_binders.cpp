/*
 * Carries clicks, presses and key releases to the model. A click and a ButtonKey both end in
 * ButtonBinder::Call, which takes the command's argument from a ButtonParamater on the same
 * object, if there is one. KeyBinder sends its command without a button. Both key classes leave
 * the timing of double hits to WasHit.
 */
#include "spare/ui/binding/button_binders.h"
#include "base/register.h"
#include "engine/app/input.h"
#include "engine/app/time.h"
#include "ui/binding/focus.h"

namespace {
constexpr float doubleHitTime = 0.2f;  // seconds between two releases that count as one pair
}

Value ButtonParamater::GetValue() {
    switch (ParameterType) {
        case ParameterTypeEnum::Static: return StaticParamater;
        case ParameterTypeEnum::Binding: return BindingBase::GetValue(ParameterBinding.MemberName);
        case ParameterTypeEnum::Context: return Context() ? Context()->DataInstance() : Value();
        case ParameterTypeEnum::EventData: break;
    }
    // EventData ends here, with an empty Value.
    return {};
}

void ButtonBinder::Init() {
    auto* button = Get<Button>();
    if (!button) return;
    button->onClick.Add(this, &ButtonBinder::Call);
    EnabledBinding.Show<bool>([button](bool enabled) { button->SetInteractable(enabled); });
}

void ButtonBinder::Call() {
    auto* button = Get<Button>();
    if (!button || !button->IsInteractable()) return;
    auto* parameter = Get<ButtonParamater>();
    SetValue(OnClickBinding, parameter ? parameter->GetValue() : Value());
}

void ButtonValueBinder::Init() {
    EnabledBinding.Show<bool>([this](bool enabled) {
        if (auto* button = Get<Button>()) button->SetInteractable(enabled);
    });
}

void ButtonValueBinder::Send(bool isPressed) {
    if (auto* button = Get<Button>(); button && button->Interactable()) SetValue(IsPressedBinding, isPressed);
}

bool WasHit(std::string_view key, bool isDouble, double& lastHit) {
    if (!Input::IsKeyUp(key)) return false;
    if (!isDouble) return true;
    bool isSecond = lastHit >= 0 && Time::Now() < lastHit + doubleHitTime;
    // -1 means that no first release is waiting. With releases at 1.0, 1.15 and 1.3 seconds, the
    // second completes a pair and resets the time, so the third begins a new pair. A release that
    // comes too late for a pair becomes the first of the next.
    lastHit = isSecond ? -1 : Time::Now();
    return isSecond;
}

void ButtonKey::Update() {
    auto* button = Get<Button>();
    auto* binder = Get<ButtonBinder>();
    if (!button || !binder || !button->IsEnabled() || !binder->IsEnabled() || !button->IsInteractable())
        return;
    if (WasHit(Key, RequireDouble, _lastHit)) binder->Call();
}

void KeyBinder::Init() {
    if (IsEnabled() && !ValidPlatform()) SetEnabled(false);
}

bool KeyBinder::ValidPlatform() const {
    // For a platform other than All, both sides must agree: Desktop gives false on the left, so it
    // fits where isMobilePlatform is false.
    return Platform == PlatformEnum::All || (Platform == PlatformEnum::Mobile) == isMobilePlatform;
}

void KeyBinder::Update() {
    if (WasHit(Key, RequireDouble, _lastHit)) Call();
}

REGISTER(ButtonParamater);
REGISTER(ButtonBinder);
REGISTER(ButtonValueBinder);
REGISTER(ButtonKey);
REGISTER(KeyBinder);
