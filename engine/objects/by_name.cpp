/*
 * Looks up a member of a described class by name at run time, then reads, sets or calls it. Find
 * settles once which method, setter or field the name leads to; Read, Command and MakeRoutine
 * choose among these and pass the argument through Convert. Test the result of Find first, because
 * Read and Command rely on one of the three being there.
 */
#include "engine/objects/by_name.h"
#include "base/log.h"

namespace {
std::string ClassName(const Value& instance) {
    if (const Referable* target = instance.Target()) return reflect::NameOf(typeid(*target));
    return instance.GetType() ? instance.GetType()->name : "none";
}
}  // namespace

NamedMember NamedMember::Find(const Value& instance, std::string_view name) {
    NamedMember found;
    found._instance = instance;
    if (const Type* type = instance.GetType(); type && type->kind == Type::Class) {
        const auto& described = static_cast<const ClassType&>(*type);
        found._method = described.FindMethod(name);
        // A getter still needs its setter looked up; any other method ends the search, so Command
        // calls it and sets nothing.
        if (!found._method || found._method->isGetter) found._setter = described.FindSetter(name);
        if (!found._method) found._field = described.Find(name);
        // A private field is dropped, but a setter found above stays: such a member can be set and
        // not read.
        if (found._field && !found._field->isPublic) found._field = nullptr;
    }
    if (!found)
        LogError("Member not found ! ", name, " ", ClassName(instance),
                 instance.GetType() ? "" : ", which has no REGISTER line");
    return found;
}

Value NamedMember::Read(const Value& argument) const {
    if (_field) return Value(_field->type(), _field->In(_instance.Data()));
    if (!_method) throw WrongType(Concat("only ", _setter->name, " is there, which tells nothing"));
    if (_method->start) {
        (void)MakeRoutine(argument);  // reading starts nothing
        return {};
    }
    if (argument.IsNone() && !_method->parameters.empty())
        throw WrongType(Concat(_method->name, " needs an argument"));
    return _method->call(In(*_method), Convert(*_method, argument).data());
}

void NamedMember::Command(const Value& argument) const {
    // The setter comes before the field, so a field that has one isn't written past it.
    if (_setter) {
        _setter->call(In(*_setter), Convert(*_setter, argument).data());
    } else if (_method) {
        if (_method->isGetter) throw WrongType(Concat(_method->name, " can't be set"));
        _method->call(In(*_method), Convert(*_method, argument).data());
    } else {
        const Type& type = _field->type();
        argument.ConvertTo(type).Write(type, _field->In(const_cast<void*>(_instance.Data())));
    }
}

Routine NamedMember::MakeRoutine(const Value& argument) const {
    if (argument.IsNone() && !_method->parameters.empty())
        throw WrongType(Concat(_method->name, " needs an argument"));
    return _method->start(In(*_method), Convert(*_method, argument).data());
}

void* NamedMember::In(const Method& method) const { return method.In(_instance.Data()); }

// A method without parameters drops the argument. A list has to match in length: 2 values for 3
// parameters throw "takes 3 arguments, not 2".
std::vector<Value> NamedMember::Convert(const Method& method, const Value& argument) const {
    size_t count = method.parameters.size();
    std::vector<Value> arguments;
    if (count == 1) arguments = {argument};
    if (count > 1) arguments = argument.As<std::vector<Value>>();
    if (arguments.size() != count)
        throw WrongType(Concat(method.name, " takes ", count, " arguments, not ", arguments.size()));
    for (size_t i = 0; i < count; ++i) arguments[i] = arguments[i].ConvertTo(method.parameters[i]());
    return arguments;
}
