/*
 * Passes flags of the model on to objects' visibility and to canvas group settings. Init only
 * installs the bindings' actions; the work is done when a value comes. Both group binders end in
 * UpdateState, the one with two flags after joining them into one.
 */
#include "ui/binding/visibility_binder.h"
#include <algorithm>
#include "base/register.h"

// ---- Objects

void VisibilityBinder::Init() {
    ValueBinding.Action = [this](const Value& value) {
        // The bool is read now, so the next frame applies this value.
        if (WaitFrame)
            StartRoutine(ApplyLater(value.As<bool>()));
        else
            Apply(value.As<bool>());
    };
}

Routine VisibilityBinder::ApplyLater(bool visible) {
    co_await NextFrame{};
    Apply(visible);
}

void VisibilityBinder::Apply(bool visible) {
    auto show = [](Object* target, bool on) {
        if (!target) return;
        // SetActive is only for targets without an IVisible.
        if (auto* own = target->Get<IVisible>())
            on ? own->Show() : own->Hide();
        else
            target->SetActive(on);
    };
    for (const Ref<Object>& target : Targets) show(target, visible);
    for (const Ref<Object>& target : InverseTargets) show(target, !visible);
}

// ---- Groups

void CanvasGroupBinder::Init() {
    ValueBinding.Action = [this](const Value& value) { UpdateState(value.As<bool>()); };
}

void CanvasGroupBinder::UpdateState(bool value) {
    auto* group = Get<CanvasGroup>();
    if (!group) return;
    group->SetAlpha(std::clamp(value ? alpha : inverseAlpha, 0.0f, 1.0f));
    group->SetInteractable(value ? interactable : inverseInteractable);
    group->blocksPointers = value ? blocksRaycasts : inverseBlocksRaycasts;
    group->ignoreParentGroups = value ? ignoreParentGroups : inverseIgnoreParentGroups;
}

void CanvasGroupBinderDoubleProperty::Init() {
    ValueBinding.Action = [this](const Value& value) {
        _value1 = value.As<bool>();
        Apply();
    };
    Value2Binding.Action = [this](const Value& value) {
        _value2 = value.As<bool>();
        Apply();
    };
}

void CanvasGroupBinderDoubleProperty::Apply() {
    // Nothing is applied until both values have come. The != inverts: with values true and false
    // and only invertValue set, both sides are false and the inverse set is used.
    if (_value1 && _value2) UpdateState(*_value1 != invertValue || *_value2 != invertValue2);
}

REGISTER(VisibilityBinder);
REGISTER(CanvasGroupBinder);
REGISTER(CanvasGroupBinderDoubleProperty);
