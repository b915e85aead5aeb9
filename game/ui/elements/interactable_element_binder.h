#pragma once
#include <map>
#include <string>
#include <vector>
#include "ui/binding/binding_base.h"
#include "ui/elements/interactable_element.h"

// What goes along with a command.
struct CommandParameter {
    ParameterTypeEnum parameterType = ParameterTypeEnum::Static;
    std::string staticParameter;
    BindingInfo parameterBinding{"Parameter"};  // the member of the model to read

    // Spare from here on: no caller in the game yet.
    bool HasParamaterBinding() const { return parameterType == ParameterTypeEnum::Binding; }
    bool HasEventDataBinding() const { return parameterType == ParameterTypeEnum::EventData; }

    BOOST_DESCRIBE_CLASS(CommandParameter, (), (parameterType, staticParameter, parameterBinding), (), ())
};

// Ties the InteractableElement beside it to the model: its events call the model's members, and a flag of the
// model switches it on and off.
//
//     "InteractableElementBinder": {"OnClick": "Buy", "InteractableBinding": "CanBuy"}
//     "InteractableElementBinder": {"OnClick": "SelectTab", "parameters": {"OnClick": [{"staticParameter":
//     "2"}]}}
class InteractableElementBinder : public BindingBase {
public:
    using InputEvent = InteractableElement::InputEvent;

    BindingInfo InteractableBinding{"Interactable"};
    BindingInfo OnEnter = Command("OnEnter"), OnExit = Command("OnExit"), OnDown = Command("OnDown"),
                OnUp = Command("OnUp"), OnClick = Command("OnClick"), OnHoldStart = Command("OnHoldStart"),
                OnHolding = Command("OnHolding"), OnHoldStop = Command("OnHoldStop"),
                OnDragStart = Command("OnDragStart"), OnDragMove = Command("OnDragMove"),
                OnDragStop = Command("OnDragStop");
    // By the event's name. Several go to the command as a list.
    std::map<std::string, std::vector<CommandParameter>> parameters;
    int displayedEventsMask = 1 << int(InputEvent::OnClick);  // those that are sent: 1 << event

    BindingInfo& BindingOf(InputEvent event);
    const std::vector<CommandParameter>* FindInputEventBindingCommandParametersList(
        InputEvent event);  // or none
    bool IsInputEventInEventsMask(InputEvent event) const { return displayedEventsMask & 1 << int(event); }

    Value GetDataInstanceFromContext() const;  // what the element is bound to

    void Init() override;
    void CheckContent() override;
    // Spare from here on: no caller in the game yet.
    // For tools that edit a binder. None when the event has a command, or a list, already.
    BindingInfo* CreateInputEventBindingInfo(InputEvent event, std::string command);
    void RemoveInputEventBindingInfo(InputEvent event) { BindingOf(event).MemberName.clear(); }
    std::vector<CommandParameter>* CreateInputEventBindingCommandParametersList(InputEvent event);
    void RemoveInputEventBindingCommandParametersList(InputEvent event);

protected:
    void CheckMembers(const ClassType& type) override;

private:
    static BindingInfo Command(const char* event) { return BindingInfo(event, BindingFilter::Commands); }
    void CallBinder(InputEvent event, PointerEventData* eventData);
    Value GetParameterValue(const CommandParameter& parameter, PointerEventData* eventData);

    BOOST_DESCRIBE_CLASS(InteractableElementBinder, (BindingBase),
                         (InteractableBinding, OnEnter, OnExit, OnDown, OnUp, OnClick, OnHoldStart, OnHolding,
                          OnHoldStop, OnDragStart, OnDragMove, OnDragStop, parameters, displayedEventsMask),
                         (), ())
};
