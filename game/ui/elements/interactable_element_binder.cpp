/*
 * Sends the events of the InteractableElement beside it to commands of the model, and a flag of
 * the model back to the element. Init subscribes to all events; when one comes, the mask decides
 * whether CallBinder gathers its parameters and hands them to the bound command. Parameters are
 * kept by the binding's name, so the checks look for names that fit no event.
 */
#include "ui/elements/interactable_element_binder.h"
#include <boost/describe/enum_from_string.hpp>
#include "base/log.h"
#include "base/register.h"

BindingInfo& InteractableElementBinder::BindingOf(InputEvent event) {
    using Binder = InteractableElementBinder;
    // Indexed by the enum's number, so the order must be that of InputEvent.
    static constexpr BindingInfo Binder::*events[InteractableElement::inputEvents] = {
        &Binder::OnEnter,     &Binder::OnExit,      &Binder::OnDown,    &Binder::OnUp,
        &Binder::OnClick,     &Binder::OnHoldStart, &Binder::OnHolding, &Binder::OnHoldStop,
        &Binder::OnDragStart, &Binder::OnDragMove,  &Binder::OnDragStop};
    return this->*events[int(event)];
}

const std::vector<CommandParameter>* InteractableElementBinder::FindInputEventBindingCommandParametersList(
    InputEvent event) {
    auto found = parameters.find(BindingOf(event).BindingName);
    return found == parameters.end() ? nullptr : &found->second;
}

void InteractableElementBinder::Init() {
    auto* element = Get<InteractableElement>();
    if (!element) return LogError(PlaceInScene(*this), "There is no InteractableElement beside it");
    InteractableBinding.Show<bool>([element](bool interactable) { element->SetInteractable(interactable); });
    // All events are subscribed and the mask is asked at each one, so a later change of the mask
    // counts at once. The default is 1 << 4, or 16, which lets only OnClick through. As these are
    // the ordinary events, nothing is sent while the element isn't interactable.
    for (int i = 0; i < InteractableElement::inputEvents; ++i)
        element->On(InputEvent(i)).Add(this, [this, i](PointerEventData* eventData, bool) {
            if (IsInputEventInEventsMask(InputEvent(i))) CallBinder(InputEvent(i), eventData);
        });
}

void InteractableElementBinder::CheckContent() {
    BindingBase::CheckContent();
    for (int i = 0; i < InteractableElement::inputEvents; ++i)
        if (BindingOf(InputEvent(i)).IsBound() && !IsInputEventInEventsMask(InputEvent(i)))
            LogWarning(BindingOf(InputEvent(i)).BindingName, " is bound, but not in displayedEventsMask");
    InputEvent event;
    // A misspelt name would otherwise go unnoticed: the lookup by event never finds it, and the
    // command gets no parameters.
    for (const auto& [name, unused] : parameters)
        if (!boost::describe::enum_from_string(name.c_str(), event))
            LogError("InteractableElementBinder has parameters for ", name, ", which is no event");
}

void InteractableElementBinder::CheckMembers(const ClassType& type) {
    BindingBase::CheckMembers(type);
    // Each parameter's binding is checked, whatever its parameterType.
    for (auto& [event, list] : parameters)
        for (CommandParameter& parameter : list) CheckMember(parameter.parameterBinding, type);
}

void InteractableElementBinder::CallBinder(InputEvent event, PointerEventData* eventData) {
    const BindingInfo& binding = BindingOf(event);
    if (!binding.IsBound()) return;
    std::vector<Value> arguments;
    if (const auto* list = FindInputEventBindingCommandParametersList(event))
        for (const CommandParameter& parameter : *list)
            arguments.push_back(GetParameterValue(parameter, eventData));
    // The command gets an empty value for no parameters, the value itself for one, and a list from
    // two on. A single "2" arrives as "2", not as a list of one.
    if (arguments.size() > 1)
        SetValue(binding, Value(arguments));
    else
        SetValue(binding, arguments.empty() ? Value() : arguments[0]);
}

Value InteractableElementBinder::GetParameterValue(const CommandParameter& parameter,
                                                   PointerEventData* eventData) {
    switch (parameter.parameterType) {
        case ParameterTypeEnum::Static: return parameter.staticParameter;
        case ParameterTypeEnum::Binding: return GetValue(parameter.parameterBinding.MemberName);
        // Unlike GetDataInstanceFromContext, this neither asks BindingProxy nor logs when there is
        // no context.
        case ParameterTypeEnum::Context: return Context() ? Context()->DataInstance() : Value();
        case ParameterTypeEnum::EventData: return eventData;
    }
    return {};
}

Value InteractableElementBinder::GetDataInstanceFromContext() const {
    const BindingContext* context = Context();
    // The proxy is asked only when the binder has no context of its own. A proxy without a
    // BindingContext ends in the second message below.
    if (!context && BindingProxy) context = BindingProxy->Get<BindingContext>();
    if (!context && !BindingProxy) {
        LogError(PlaceInScene(*this), "binder.Context and binder.BindingProxy are null");
        return {};
    }
    if (context && !context->DataInstance().IsNone()) return context->DataInstance();
    LogError(PlaceInScene(*this), "context.DataInstance is null");
    return {};
}

BindingInfo* InteractableElementBinder::CreateInputEventBindingInfo(InputEvent event, std::string command) {
    BindingInfo& binding = BindingOf(event);
    // A command already there is kept. To replace it, call RemoveInputEventBindingInfo first.
    if (!binding.MemberName.empty()) return nullptr;
    binding.MemberName = std::move(command);
    binding.isMissing = false;
    return &binding;
}

std::vector<CommandParameter>* InteractableElementBinder::CreateInputEventBindingCommandParametersList(
    InputEvent event) {
    // try_emplace leaves an existing list as it is. The pointer stays good while other events are
    // added, since a map doesn't move its entries, but not after this one is erased.
    auto [list, isNew] = parameters.try_emplace(BindingOf(event).BindingName);
    return isNew ? &list->second : nullptr;
}

void InteractableElementBinder::RemoveInputEventBindingCommandParametersList(InputEvent event) {
    parameters.erase(BindingOf(event).BindingName);
}

REGISTER(InteractableElementBinder);
