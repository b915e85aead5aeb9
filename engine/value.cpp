/*
 * Keeps a value of a described type in one of three ways: as a reference to an object, as bytes in
 * _plain, or as a shared copy on the heap. The constructor chooses, and the other methods ask for
 * the object first, because _type is not set for one.
 */
#include "engine/value.h"
#include "engine/reflect/value_reader.h"
#include "engine/text.h"

Value::Value(const Type& type, const void* value) {
    if (type.kind == Type::Reference) {
        _target = static_cast<const ReferenceType&>(type).get(value);
    } else if (type.kind == Type::Class && static_cast<const ClassType&>(type).toReferable) {
        _target = static_cast<const ClassType&>(type).toReferable(const_cast<void*>(value));
    } else if (type.kind == Type::Named && !*static_cast<const void* const*>(value)) {
        // none
    } else {
        _type = &type;
        if (type.isPlain && type.size <= sizeof _plain) {
            std::memcpy(_plain, value, type.size);
        } else {
            void* copy = type.create();
            // Owned before it is filled, so that the copy is destroyed even if the assignment
            // throws.
            _shared = std::shared_ptr<const void>(copy, type.destroy);
            type.assign(copy, value);
        }
    }
}

const Type* Value::GetType() const {
    const Referable* target = _target;
    // An object is asked for its actual class, which may be derived from the declared one.
    return target ? FindClass(typeid(*target)) : _type;
}

const void* Value::Data() const {
    // The cast to void gives the start of the whole object, which can differ from the address of
    // its Referable part.
    if (const Referable* target = _target) return dynamic_cast<const void*>(target);
    if (_shared) return _shared.get();
    return _type ? _plain : nullptr;
}

std::string Value::ToText() const {
    if (_type) return TextOf(*_type, Data());
    const Type* type = GetType();
    return type ? type->name : "";
}

bool Value::operator==(const Value& other) const {
    if (_target || other._target) return _target.Get() == other._target.Get();
    if (_type != other._type) return false;
    if (!_type) return true;
    if (_type->kind == Type::Text)
        return *static_cast<const std::string*>(Data()) == *static_cast<const std::string*>(other.Data());
    // Texts were compared by content above; other values on the heap are equal only if they share
    // one copy.
    return _shared == other._shared && std::memcmp(_plain, other._plain, sizeof _plain) == 0;
}

void Value::ThrowWrongType(std::string_view wanted) const {
    const Type* type = GetType();
    throw WrongType(Concat("a value of type ", type ? type->name : "unknown", " was taken for ", wanted));
}
