#include "ui/binding/model_binder.h"
#include "engine/log.h"

namespace {
const Member* FindMember(const Value& instance, std::string_view name) {
    const Type* type = instance.GetType();
    const Member* member =
        type && type->kind == Type::Class ? static_cast<const ClassType*>(type)->Find(name) : nullptr;
    if (!member) LogError("Member not found ! ", name, " ", type ? type->name : "");
    return member;
}
}  // namespace

Value ModelBinder::Read(const Value& instance, std::string_view name, const Value&) {
    const Member* member = FindMember(instance, name);
    return member ? Value(member->type(), member->In(instance.Data())) : Value();
}

void ModelBinder::Execute(const Value&, std::string_view name, const Value&) {
    LogError("Commands by name are still to come: ", name);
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
    if (auto* model = dynamic_cast<IObservableModel*>(_instance.Target()))
        model->onBindingUpdate.Remove(this, &ModelBinder::PassOn);
    _instance = {};
    _message = {};
}
