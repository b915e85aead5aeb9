#pragma once
#include <string>
#include <string_view>
#include "base/event.h"
#include "base/value.h"

// Tells that a member of a model has a new value.
struct ObservableMessage {
    Ref<Referable> sender;  // the model
    std::string name;
    Value value;

    std::string ToText() const { return "BindingMessage " + name + " " + value.ToText(); }
    // Spare from here on: no caller in the game yet.
    template <class T>
    T CastValue() const {
        return value.As<T>();
    }
};

// What interface parts show and drive: it announces its changes, and its members are read, assigned and
// called by name.
class IObservableModel {
public:
    // The message is the model's only one, and its next raise overwrites it: copy what you keep. An error in
    // a handler ends the raise and reaches the code that raised.
    Event<const ObservableMessage&> onBindingUpdate;

    virtual void RaiseBindingUpdate(std::string_view member, const Value& value) = 0;
    // A method is called, with the argument if it takes one.
    virtual Value GetValue(std::string_view member, const Value& argument = {}) = 0;
    // Assigns a property or a field, calls a method, starts a routine.
    virtual void Command(std::string_view member, const Value& argument = {}) = 0;

protected:
    ~IObservableModel() = default;
};

// What the three kinds of models share: see observable_object.h, observable_behaviour.h, observable_asset.h.
// The members that scenes bind stand in the class's description, and the class has a REGISTER line.
class ObservableModel : public IObservableModel {
public:
    void RaiseBindingUpdate(std::string_view member, const Value& value) override;
    Value GetValue(std::string_view member, const Value& argument = {}) override;
    void Command(std::string_view member, const Value& argument = {}) override;

    // Setters call this with the public name of their property. It costs next to nothing while nobody
    // listens.
    template <class T>
    void NotifyProperty(std::string_view member, const T& value) {
        if (onBindingUpdate.HasHandlers()) RaiseBindingUpdate(member, value);
    }

    // From now on it answers no reads and no commands.
    void Dispose();

protected:
    // Stores and announces a value; false when the field had it already.
    template <class T>
    bool Set(T& field, const std::type_identity_t<T>& value, std::string_view member) {
        if (field == value) return false;
        field = value;
        NotifyProperty(member, field);
        return true;
    }

    void Announce(std::string_view member, const Value& value);

private:
    ObservableMessage _message;  // reused, so that raising allocates nothing
    bool _isDisposed = false;

    virtual Referable* Self() = 0;
};
