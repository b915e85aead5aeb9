#pragma once
#include <memory>
#include <string_view>
#include <vector>

class Referable;

// The run-time description of a type: its name, its members, and how to read, write and copy its values.
// base/reflect/type_info.h says what is in it. There is one of each, so types can be compared and be keys.
struct Type;

// Known for numbers, texts, enumerations, lists, and every described class (base/describe.h).
template <class T>
const Type& TypeOf();

// The rest works on classes with a REGISTER line. Namespaces may be left out of a name that is unique.
const Type* FindType(std::string_view name);
const Type* TypeOfObject(const Referable& object);     // its own class, not that of the pointer
bool DerivesFrom(const Type& type, const Type& base);  // or is the same class
std::string_view NameOf(const Type& type);
std::vector<const Type*> TypesDerivedFrom(const Type& base);  // without itself, in order of their names

// A new object of a class that is only known at run time: a skill, a data model. None when it is no T.
template <class T>
std::unique_ptr<T> CreateNew(const Type& type);

namespace type_detail {
std::unique_ptr<Referable> Create(const Type& type);
}

template <class T>
std::unique_ptr<T> CreateNew(const Type& type) {
    std::unique_ptr<Referable> object = type_detail::Create(type);
    T* fitting = dynamic_cast<T*>(object.get());
    if (fitting) object.release();
    return std::unique_ptr<T>(fitting);
}
