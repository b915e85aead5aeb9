/*
 * Reads and drives a described value by member name, either once through the static calls or
 * through a binder that keeps the instance. A binder around a model subscribes to its
 * announcements and passes them on until Dispose; after that, reads give an empty value and
 * commands do nothing.
 */
#include "ui/binding/model_binder.h"
#include "base/log.h"
#include "engine/objects/by_name.h"
#include "engine/objects/object.h"
#include "ui/binding/observable_handler.h"
#include "ui/binding/observable_object.h"

Value ModelBinder::Read(const Value& instance, std::string_view name, const Value& argument) {
    NamedMember member = NamedMember::Find(instance, name);
    return member ? member.Read(argument) : Value();
}

void ModelBinder::Execute(const Value& instance, std::string_view name, const Value& argument) {
    NamedMember member = NamedMember::Find(instance, name);
    if (!member) return;
    if (!member.IsRoutine()) return member.Command(argument);

    // A routine needs something to run on: a behaviour runs its own, an ObservableObject keeps the
    // handle to stop it with the model, and the rest go straight to the shared handler.
    if (auto* behaviour = dynamic_cast<Behaviour*>(instance.Target())) {
        if (!behaviour->object->IsActive())
            LogError("Behavior is inactive ! ", behaviour->object->name, " ", instance.ToText());
        behaviour->StartRoutine(member.MakeRoutine(argument));
    } else if (auto* model = dynamic_cast<ObservableObject*>(instance.Target())) {
        model->StartRoutine(member.MakeRoutine(argument));
    } else {
        ObservableHandler::Run(member.MakeRoutine(argument));
    }
}

ModelBinder::ModelBinder(const Value& instance) : _instance(instance) {
    if (auto* model = dynamic_cast<IObservableModel*>(instance.Target()))
        model->onBindingUpdate.Add(this, &ModelBinder::PassOn);
}

void ModelBinder::RaiseBindingUpdate(std::string_view member, const Value& value) {
    _message.sender = this;
    _message.name = member;
    _message.value = value;
    onBindingUpdate.RaiseThrough(_message);
}

Value ModelBinder::GetValue(std::string_view member, const Value& argument) {
    return _instance.IsNone() ? Value() : Read(_instance, member, argument);
}

void ModelBinder::Command(std::string_view member, const Value& argument) {
    if (!_instance.IsNone()) Execute(_instance, member, argument);
}

void ModelBinder::Dispose() {
    // Must come before _instance is emptied, since the target is found through it.
    if (auto* model = dynamic_cast<IObservableModel*>(_instance.Target()))
        model->onBindingUpdate.Remove(this, &ModelBinder::PassOn);
    _instance = {};
    _message = {};
}
