/*
 * Answers reads and commands through ModelBinder's static access to Self(), and announces changes
 * through one reused message. After Dispose, reads give an empty value.
 */
#include "ui/binding/observable_model.h"
#include "ui/binding/model_binder.h"

void ObservableModel::RaiseBindingUpdate(std::string_view member, const Value& value) {
    if (!_isDisposed) Announce(member, value);
}

void ObservableModel::Announce(std::string_view member, const Value& value) {
    // All three fields are filled before the raise, as handlers get this very message by
    // reference.
    _message.sender = Self();
    _message.name = member;
    _message.value = value;
    onBindingUpdate.RaiseThrough(_message);
}

Value ObservableModel::GetValue(std::string_view member, const Value& argument) {
    return _isDisposed ? Value() : ModelBinder::Read(Self(), member, argument);
}

void ObservableModel::Command(std::string_view member, const Value& argument) {
    if (!_isDisposed) ModelBinder::Execute(Self(), member, argument);
}

void ObservableModel::Dispose() {
    _isDisposed = true;
    _message = {};
}
