#pragma once
#include "base/value.h"
#include "engine/objects/routine.h"

// What a name leads to in a described class. Listed methods come first, then properties, then public fields.
// - A pair of methods Score and SetScore is a property Score; so is a field with such a setter.
// - A const method without parameters that answers something is a property that can't be set.
// Wrong use (a text that is no number, a missing argument, nothing to set) throws WrongType.
class NamedMember {
public:
    // Logs an error when there is none.
    static NamedMember Find(const Value& instance, std::string_view name);
    explicit operator bool() const { return _method || _setter || _field; }

    // A method is called, with the argument unless that is none or the method takes none.
    Value Read(const Value& argument = {}) const;
    // Sets a property or field, or calls a method. A method of several parameters takes a list of Values.
    void Command(const Value& argument = {}) const;

    // A method that is a routine isn't run by Command: start what this gives.
    bool IsRoutine() const { return _method && _method->start; }
    Routine MakeRoutine(const Value& argument) const;

private:
    Value _instance;
    const Method* _method = nullptr;  // or the getter of a property
    const Method* _setter = nullptr;
    const Member* _field = nullptr;

    void* In(const Method& method) const;
    std::vector<Value> Convert(const Method& method, const Value& argument) const;
};
