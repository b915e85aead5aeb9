#pragma once
#include <cstddef>
#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>
#include "base/type.h"

class Referable;
class Routine;
class Value;
struct BehaviourClass;
struct Vector2;
struct Vector3;
struct Vector2d;
struct Color;
struct Rect;
namespace boost::json {
class value;
}

// What is known of a type at run time. Values are passed as untyped pointers together with their type.
struct Type {
    enum Kind : uint8_t {
        Bool,
        Integer,
        Float,
        Text,
        Enumeration,
        List,
        Map,        // text to value; in the order of the container
        Optional,   // also a shared pointer
        Reference,  // Ref to an object, a behaviour or an asset
        Named,      // a pointer to something that is found by name: a sprite, a material
        TextForm,   // a value with ToText and FromText of its own: a date
        Json,       // any JSON value, kept as it is
        Class,
    };
    using Getter = const Type& (*)();  // types may contain themselves, so they are looked up late

    Kind kind;
    bool isPlain = false;  // may be copied byte by byte
    uint32_t size = 0;
    std::string name;  // "int", "BallCounter", "Curve::Key"
    const std::type_info* id = nullptr;
    void* (*create)() = nullptr;  // none for abstract classes
    void (*destroy)(void*) = nullptr;
    void (*assign)(void* to, const void* from) = nullptr;

    Type(Kind kind) : kind(kind) {}
    Type(const Type&) = delete;
};

struct IntegerType : Type {
    bool isSigned;
    IntegerType(bool isSigned) : Type(Integer), isSigned(isSigned) {}
};

struct EnumerationType : Type {
    struct Value {
        std::string_view name;
        int64_t number;
    };
    std::vector<Value> values;
    bool isSigned = false;
    EnumerationType() : Type(Enumeration) {}
    int64_t Read(const void* value) const;
    void Write(void* value, int64_t number) const;
    const Value* Find(std::string_view name) const;
    const Value* Find(int64_t number) const;
};

// Containers hand out their elements, and take new ones, one after the other.
struct ListType : Type {
    using Fill = std::function<void(void* element, size_t index)>;
    using Visit = std::function<void(const void* element)>;
    Getter element;
    void (*fill)(void* list, size_t count, const Fill& fill);  // replaces what was in it
    void (*each)(const void* list, const Visit& visit);
    ListType() : Type(List) {}
};

struct MapType : Type {
    using Key = std::function<std::string_view(size_t index)>;
    using Fill = std::function<void(void* value, size_t index)>;
    using Visit = std::function<void(std::string_view key, const void* value)>;
    Getter element;
    void (*fill)(void* map, size_t count, const Key& key, const Fill& fill);
    void (*each)(const void* map, const Visit& visit);
    MapType() : Type(Map) {}
};

struct OptionalType : Type {
    Getter element;
    const void* (*get)(const void* optional);  // none when it is empty
    void* (*fill)(void* optional);             // with a fresh value, unless it has one
    void (*clear)(void* optional);
    Value (*read)(const void* optional);
    bool (*holds)(const Value& value);                  // whether the value is of the element's type
    bool (*write)(void* optional, const Value& value);  // false when it can't take the value
    OptionalType() : Type(Optional) {}
};

struct ReferenceType : Type {
    enum Target : uint8_t { ToObject, ToBehaviour, ToAsset, ToOther } target;
    const std::type_info* targetId;
    Referable* (*get)(const void* reference);
    bool (*set)(void* reference, Referable* target);     // false when the target is of another class
    void (*relink)(void* reference, Referable* target);  // for a target known to be of the right class
    ReferenceType() : Type(Reference) {}
};

struct NamedType : Type {
    const std::type_info* targetId;
    const void* (*find)(std::string_view name);
    const void* (*standIn)() = nullptr;  // shown in place of a missing one
    NamedType() : Type(Named) {}
};

struct TextFormType : Type {
    std::string (*toText)(const void* value);
    bool (*fromText)(std::string_view text, void* value);
    TextFormType() : Type(TextForm) {}
};

struct Member {
    std::string_view name;
    bool isPublic;
    ptrdiff_t offset;  // from the start of the object
    Type::Getter type;

    void* In(void* object) const { return static_cast<char*>(object) + offset; }
    const void* In(const void* object) const { return static_cast<const char*>(object) + offset; }
};

// A public method that a class lists. engine/objects/by_name.h calls it.
struct Method {
    std::string_view name;
    std::vector<Type::Getter> parameters;
    bool isGetter;                                           // only tells something
    Value (*call)(void* object, const Value* arguments);     // as many arguments as parameters
    Routine (*start)(void* object, const Value* arguments);  // instead of `call`: a method that is a routine
    ptrdiff_t offset = 0;                                    // as in Member
    size_t place = 0;                                        // how many members are declared before it

    void* In(const void* object) const {
        return const_cast<char*>(static_cast<const char*>(object)) + offset;
    }
};

struct ClassType : Type {
    struct Base {
        const std::type_info* id;  // of a base with a REGISTER line of its own
        Getter type;               // of any other
        ptrdiff_t offset;
        const ClassType* Find() const;
    };
    std::vector<Base> bases;
    std::vector<Member> ownMembers;
    std::vector<Method> ownMethods;
    // May be written as a list of its members: [x, y]. A class says so with `static constexpr bool isTuple`.
    bool isTuple = false;
    mutable const BehaviourClass* behaviour = nullptr;  // how objects add it
    Referable* (*toReferable)(void* object) = nullptr;  // for classes that a Ref can point to

    ClassType() : Type(Class) {}
    const std::vector<Member>& Members() const;  // inherited ones first, in declared order
    const Member* Find(std::string_view name) const;
    const std::vector<Method>& Methods() const;
    const Method* FindMethod(std::string_view name) const;   // the setter of a property is none
    const Method* FindSetter(std::string_view score) const;  // SetScore(value)
    void AddAlias(std::string_view alias, std::string_view name) const { _aliases[alias] = name; }
    bool Is(const Type& other) const;  // the same class, or derived from it

private:
    mutable std::vector<Member> _members;
    mutable std::vector<Method> _methods;
    mutable std::map<std::string_view, std::string_view> _aliases;
    mutable bool _isComplete = false;

    void Complete() const;
    std::string_view WithoutAlias(std::string_view name) const;
};

// Classes with a REGISTER line.
const ClassType* FindClass(std::string_view name);
const ClassType* FindClass(const std::type_info& id);
const ClassType* FindClass(const BehaviourClass& behaviour);

namespace reflect {
const Type* Finish(Type* type);
std::string NameOf(const std::type_info& id);
void Register(const Type& type, const BehaviourClass* behaviour);
}  // namespace reflect

// Simple values are described in base/reflect/values.cpp.
template <>
const Type& TypeOf<bool>();
template <>
const Type& TypeOf<char>();
template <>
const Type& TypeOf<signed char>();
template <>
const Type& TypeOf<unsigned char>();
template <>
const Type& TypeOf<short>();
template <>
const Type& TypeOf<unsigned short>();
template <>
const Type& TypeOf<int>();
template <>
const Type& TypeOf<unsigned>();
template <>
const Type& TypeOf<long>();
template <>
const Type& TypeOf<unsigned long>();
template <>
const Type& TypeOf<long long>();
template <>
const Type& TypeOf<unsigned long long>();
template <>
const Type& TypeOf<float>();
template <>
const Type& TypeOf<double>();
template <>
const Type& TypeOf<std::string>();
template <>
const Type& TypeOf<Vector2>();
template <>
const Type& TypeOf<Vector3>();
template <>
const Type& TypeOf<Vector2d>();
template <>
const Type& TypeOf<Color>();
template <>
const Type& TypeOf<Rect>();
template <>
const Type& TypeOf<boost::json::value>();
