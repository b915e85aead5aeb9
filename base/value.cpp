/*
 * Carries values between code that learns their types only at run time. A reference has _target
 * and no _type; a copy has _type and lies in _plain or, when larger or not plain, in _shared. Data
 * looks for a target first, as one handed over as a shared pointer fills _shared as well. Write
 * takes a copy only for its exact type, so a value of another type goes through ConvertTo first.
 */
#include "base/value.h"
#include "base/reflect/value_reader.h"
#include "base/text.h"

namespace {
// A variable of any type, for as long as it is needed.
std::shared_ptr<void> Make(const Type& type) { return {type.create(), type.destroy}; }
}  // namespace

Value::Value(const Type& type, const void* value) {
    if (type.kind == Type::Reference) {
        _target = static_cast<const ReferenceType&>(type).get(value);
    } else if (type.kind == Type::Class && static_cast<const ClassType&>(type).toReferable) {
        // An object that a Ref can point to isn't copied, so later changes to it show through the
        // value.
        _target = static_cast<const ClassType&>(type).toReferable(const_cast<void*>(value));
    } else if (type.kind == Type::Optional) {
        *this = static_cast<const OptionalType&>(type).read(value);
    } else if (&type == &TypeOf<Value>()) {
        *this = *static_cast<const Value*>(value);
    } else if (type.kind == Type::Named && !*static_cast<const void* const*>(value)) {
        // none
    } else {
        _type = &type;
        if (type.isPlain && type.size <= sizeof _plain) {
            std::memcpy(_plain, value, type.size);
        } else {
            std::shared_ptr<void> copy = Make(type);
            type.assign(copy.get(), value);
            _shared = copy;
        }
    }
}

void Value::Write(const Type& type, void* variable) const {
    if (type.kind == Type::Reference) {
        if (!static_cast<const ReferenceType&>(type).set(variable, _target)) ThrowWrongType(*type.id);
    } else if (type.kind == Type::Optional) {
        if (!static_cast<const OptionalType&>(type).write(variable, *this)) ThrowWrongType(*type.id);
    } else if (&type == &TypeOf<Value>()) {
        *static_cast<Value*>(variable) = *this;
    } else if (!type.assign) {
        ThrowWrongType(*type.id);
    } else if (!IsNone()) {
        if (_type != &type) ThrowWrongType(*type.id);
        type.assign(variable, Data());
    } else if (type.isPlain) {
        // The same zero bytes that As gives for none; a new object might start with other values.
        std::memset(variable, 0, type.size);
    } else {
        type.assign(variable, Make(type).get());
    }
}

Value Value::ConvertTo(const Type& type) const {
    if (IsNone() || _type == &type || &type == &TypeOf<Value>()) return *this;
    switch (type.kind) {
        case Type::Reference: {
            // Tries the target on a throwaway variable, since set tells whether its class fits.
            bool fits = static_cast<const ReferenceType&>(type).set(Make(type).get(), _target);
            return _target && fits ? *this : Value();
        }
        case Type::Optional: {
            const auto& optional = static_cast<const OptionalType&>(type);
            // No optional is made: for an optional integer the result is the integer itself, which
            // Write then hands to the optional.
            return optional.holds(*this) ? *this : ConvertTo(optional.element());
        }
        case Type::Text: return ToText();
        case Type::Enumeration:
        case Type::Bool:
        case Type::Integer:
        case Type::Float: {
            std::shared_ptr<void> parsed = Make(type);
            std::string text = ToText();
            // A text that doesn't fit throws, as for 12.5 taken as an integer, while a kind not
            // handled here gives none.
            if (!ParseText(text, type, parsed.get())) throw WrongType("\"" + text + "\" is no " + type.name);
            return Value(type, parsed.get());
        }
        default: return {};
    }
}

const Type* Value::GetType() const {
    const Referable* target = _target;
    return target ? FindClass(typeid(*target)) : _type;
}

const void* Value::Data() const {
    // The cast to void finds where the whole object begins, which can be before its Referable part
    // when it has several bases.
    if (const Referable* target = _target) return dynamic_cast<const void*>(target);
    if (_shared) return _shared.get();
    return _type ? _plain : nullptr;
}

std::string Value::ToText() const {
    if (_type) return TextOf(*_type, Data());
    const Referable* target = _target;
    return target ? reflect::NameOf(typeid(*target)) : "";
}

bool Value::operator==(const Value& other) const {
    if (_target || other._target) return _target.Get() == other._target.Get();
    if (_type != other._type) return false;
    // Both are none, or references whose targets are gone.
    if (!_type) return true;
    if (_type->kind == Type::Text)
        return *static_cast<const std::string*>(Data()) == *static_cast<const std::string*>(other.Data());
    // Equal pointers mean the same copy, so two records made apart differ even with equal
    // contents. Unused bytes of _plain stay zero and don't disturb the comparison.
    return _shared == other._shared && std::memcmp(_plain, other._plain, sizeof _plain) == 0;
}

void Value::ThrowWrongType(const std::type_info& wanted) const {
    const Referable* target = _target;
    throw WrongType(Concat("a value of type ",
                           target  ? reflect::NameOf(typeid(*target))
                           : _type ? _type->name
                                   : "none",
                           " was taken for ", reflect::NameOf(wanted)));
}
