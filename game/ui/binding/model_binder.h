#pragma once
#include "ui/binding/observable_model.h"

// Lets anything described serve as a model: its members are read, assigned and called by name. What is a
// model itself has its announcements passed on; anything else announces nothing.
class ModelBinder : public Referable, public IObservableModel {
public:
    explicit ModelBinder(const Value& instance);

    void RaiseBindingUpdate(std::string_view member, const Value& value) override;
    virtual void NotifyProperty(std::string_view member, const Value& value) {
        RaiseBindingUpdate(member, value);
    }
    Value GetValue(std::string_view member, const Value& argument = {}) override;
    void Command(std::string_view member, const Value& argument = {}) override;

    // Cuts it off from what it wraps.
    void Dispose();

    // The same for a single access.
    static Value Read(const Value& instance, std::string_view member, const Value& argument = {});
    static void Execute(const Value& instance, std::string_view member, const Value& argument = {});

private:
    Value _instance;
    ObservableMessage _message;

    void PassOn(const ObservableMessage& message) { onBindingUpdate.RaiseThrough(message); }
};
