/*
 * Turns bound values into looks: objects switched on or off, an image's colour or sprite, and a
 * scale that follows the pointer. The binders set their handlers in Init and compare what comes
 * with a configured text or number. The pointer part takes no binding: its events start a routine
 * that changes the scale over some frames, and each new one stops the last.
 */
#include "spare/ui/binding/state_binders.h"
#include <strings.h>
#include <algorithm>
#include "base/log.h"
#include "base/register.h"
#include "engine/app/time.h"
#include "engine/ui/selectable.h"

namespace {
bool IsState(const Value& value, const std::string& state) {
    // None matches no state, so it switches all targets off.
    return !value.IsNone() && strcasecmp(value.ToText().c_str(), state.c_str()) == 0;
}

// A flag is 0 or 1, an enumerator its number, and nothing is 0.
int ToInt(const Value& value) {
    const Type* type = value.GetType();
    if (type && type->kind == Type::Enumeration)
        return int(static_cast<const EnumerationType&>(*type).Read(value.Data()));
    return value.Is<bool>() ? value.As<bool>() : value.ConvertTo<int>();
}
}  // namespace

void VisualStateBinder::Init() {
    ValueBinding.Action = [this](const Value& value) {
        for (Object* target : Targets)
            if (target) target->SetActive(IsState(value, ValidState));
    };
}

void VisualStatesBinder::Init() {
    ValueBinding.Action = [this](const Value& value) {
        int number = IntConvert ? ToInt(value) : 0;
        // Targets may share a state; all that match are switched on together.
        for (const StateValue& state : Targets)
            if (state.Target)
                state.Target->SetActive(IntConvert ? number == ::Value(state.Value).ConvertTo<int>()
                                                   : IsState(value, state.Value));
    };
}

void VisualStatesBinder::CheckContent() {
    BindingBase::CheckContent();
    if (!IntConvert) return;
    // Tries beforehand the conversion that the handler makes. The try is the body of the loop, so
    // one bad text is logged and the rest are still checked.
    for (const StateValue& state : Targets) try {
            ::Value(state.Value).ConvertTo<int>();
        } catch (const WrongType& error) {
            LogError("VisualStatesBinder: ", error.what());
        }
}

void SelectByIntBinder::Init() {
    OnEqualBinding.Action = [this](const Value& look) { _onEqual = look; };
    OnNotEqualBinding.Action = [this](const Value& look) { _onNotEqual = look; };
    ValueBinding.Show<int>([this](int number) {
        auto* image = Get<Image>();
        // A number that comes before both looks is dropped, not stored.
        if (!image || _onEqual.IsNone() || _onNotEqual.IsNone()) return;
        const Value& look = number == objectIntValue ? _onEqual : _onNotEqual;
        if (updateMode == UpdateMode::ImageColor) image->SetColor(look.As<Color>());
        if (updateMode == UpdateMode::ImageSprite) image->sprite = look.As<const Sprite*>();
    });
}

void SelectedButtonStateBinder::Init() {
    // Kept before anything is shown, as the sprite to return to.
    if (auto* image = Get<Image>()) _normal = image->sprite;
    OnSelectedBinding.Action = [this](const Value& sprite) { _onSelected = sprite.As<const Sprite*>(); };
    IntValueBinding.Show<int>([this](int number) { Show(Source::Number, number == objectIntValue); });
    BoolValueBinding.Show<bool>([this](bool isSelected) { Show(Source::Flag, isSelected); });
}

void SelectedButtonStateBinder::Show(Source source, bool isSelected) {
    // The first source to report keeps the button for good: once a flag has come, numbers are
    // ignored.
    if (_source == Source::Unknown) _source = source;
    if (_source != source) return;
    if (auto* image = Get<Image>()) image->sprite = isSelected ? _onSelected : _normal;
}

// ---- Scaled by the pointer

bool PointerScaleTween::IsIgnored() const {
    auto* control = Get<Selectable>();
    // Without a Selectable, the object reacts to the pointer at all times.
    return control && !control->IsInteractable();
}

void PointerScaleTween::OnPointerEnter(PointerEventData*) {
    if (IsIgnored()) return;
    _isOver = true;
    Scale(NormalScale, HoverScale);
}
void PointerScaleTween::OnPointerExit(PointerEventData*) {
    if (IsIgnored()) return;
    _isOver = false;
    Scale(HoverScale, NormalScale);
}
void PointerScaleTween::OnPointerDown(PointerEventData*) {
    if (!IsIgnored()) Scale(HoverScale, DownScale);
}
void PointerScaleTween::OnPointerUp(PointerEventData*) {
    if (IsIgnored()) return;
    _running.Stop();
    if (_isOver) Scale(DownScale, HoverScale);
}

void PointerScaleTween::OnDisable() {
    _running.Stop();
    _isOver = false;
    // Set at once, since Scale starts no routine on an inactive object.
    object->SetLocalScale({NormalScale, NormalScale, NormalScale});
}

void PointerScaleTween::Scale(float from, float to) {
    // Two routines at a time would both write the scale.
    _running.Stop();
    if (object->IsActive()) _running = StartRoutine(Grow(from, to));
}

Routine PointerScaleTween::Grow(float from, float to) {
    for (float elapsed = 0; elapsed < TweenTime;) {
        co_await NextFrame{};
        elapsed += Time::Delta();
        // With TweenTime 0.1 and frames of 0.04 s, the share is 0.4, 0.8 and then 1 instead of
        // 1.2; from 1 to 1.1 that gives 1.04, 1.08, 1.1.
        float scale = Lerp(from, to, std::min(elapsed / TweenTime, 1.0f));
        object->SetLocalScale({scale, scale, scale});
    }
    co_await NextFrame{};
    // With a TweenTime of 0 the loop is skipped, and this line alone sets the scale.
    object->SetLocalScale({to, to, to});
}

REGISTER(VisualStateBinder);
REGISTER(VisualStatesBinder);
REGISTER(SelectByIntBinder);
REGISTER(SelectedButtonStateBinder);
REGISTER(PointerScaleTween);
