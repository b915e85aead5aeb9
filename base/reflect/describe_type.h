/*
 * Turns C++ types into descriptions that can be walked at run time. TypeOf picks a Maker by the
 * shape of T; the Maker allocates the fitting Type, fills it with facts and small functions, and
 * the result goes through Finish once. Those functions take void pointers and cast them back to
 * the type they were made for, so a description fits only objects of exactly that type. Types of
 * elements, members and parameters are kept as pointers to TypeOf, not as its results, so types
 * may refer to each other in circles.
 */
#pragma once
#include <bit>
#include <boost/describe/bases.hpp>
#include <boost/describe/enumerators.hpp>
#include <boost/describe/members.hpp>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <unordered_map>
#include "base/describe.h"
#include "base/ref.h"
#include "base/reflect/type_info.h"
#include "base/value.h"

// How the description of a type is made. Included where types are registered or go through JSON; everything
// that needs no template stands in type_info.cpp.

class Object;
class Behaviour;
class Asset;

namespace reflect {
template <class T>
struct Maker;  // one for each kind of type

// create and assign are set only for types that can be default constructed or copy assigned, so
// whoever uses a description must reckon with their absence.
template <class T>
void SetBasics(Type& type) {
    type.size = sizeof(T);
    type.id = &typeid(T);
    type.isPlain = std::is_trivially_copyable_v<T>;
    if constexpr (std::is_default_constructible_v<T>) type.create = []() -> void* { return new T(); };
    type.destroy = [](void* value) { delete static_cast<T*>(value); };
    if constexpr (std::is_copy_assignable_v<T>)
        type.assign = [](void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); };
}

template <class T>
concept HasTextForm = requires(T& value, const T& constant, std::string_view text) {
    { FromText(text, value) } -> std::same_as<bool>;
    { ToText(constant) } -> std::convertible_to<std::string>;
};

// ---- Enumerations

template <class... D>
void AddEnumerators(EnumerationType& type, boost::describe::detail::list<D...>) {
    type.values = {{D::name, int64_t(D::value)}...};
}

template <class T>
void AddEnumerators(EnumerationType& type, LongEnum<T> all) {
    std::string_view names = all.names;
    for (size_t i = 0; i < all.count; ++i) {
        // For the names "A, B, C" the first turn finds the comma at 1, keeps "A" and cuts 3
        // characters, up to "B". The last name has no comma and takes the rest, so nothing is cut
        // then. Names and values must agree in number and order.
        size_t end = names.find(',');
        type.values.push_back({names.substr(0, end), int64_t(all.values[i])});
        names.remove_prefix(i + 1 < all.count ? names.find_first_not_of(" ", end + 1) : 0);
    }
}

template <class T>
EnumerationType* MakeEnumeration() {
    auto* type = new EnumerationType;
    SetBasics<T>(*type);
    type->isSigned = std::is_signed_v<std::underlying_type_t<T>>;
    if constexpr (requires { DescribeLongEnum(T{}); })
        AddEnumerators(*type, DescribeLongEnum(T{}));
    else if constexpr (boost::describe::has_describe_enumerators<T>::value)
        AddEnumerators(*type, boost::describe::describe_enumerators<T>());
    return type;
}

// ---- Containers

template <class L>
ListType* MakeList() {
    using T = typename L::value_type;
    auto* type = new ListType;
    SetBasics<L>(*type);
    type->element = &TypeOf<T>;
    type->fill = [](void* list, size_t count, const ListType::Fill& fill) {
        L& all = *static_cast<L*>(list);
        all.clear();
        // A set has no resize, and a vector<bool> no elements with an address, so both take the
        // other branch.
        if constexpr (requires { all.resize(count); } && !std::is_same_v<T, bool>) {
            all.resize(count);
            size_t index = 0;
            for (T& element : all) fill(&element, index++);
        } else {
            for (size_t i = 0; i < count; ++i) {
                T element{};
                fill(&element, i);
                // Appends to a vector, but is only a hint for a set, which drops duplicates: 5, 5,
                // 7 leave two elements.
                all.insert(all.end(), std::move(element));
            }
        }
    };
    type->each = [](const void* list, const ListType::Visit& visit) {
        for (const T& element : *static_cast<const L*>(list)) visit(&element);
    };
    return type;
}

template <class M, class T>
MapType* MakeMap() {
    auto* type = new MapType;
    SetBasics<M>(*type);
    type->element = &TypeOf<T>;
    type->fill = [](void* map, size_t count, const MapType::Key& key, const MapType::Fill& fill) {
        M& all = *static_cast<M*>(map);
        all.clear();
        for (size_t i = 0; i < count; ++i) {
            T value{};
            fill(&value, i);
            // A vector of pairs keeps every entry in the order given; in a real map the last of
            // equal keys wins.
            if constexpr (requires { all.emplace_back(std::string(), std::move(value)); })
                all.emplace_back(key(i), std::move(value));
            else
                all.insert_or_assign(std::string(key(i)), std::move(value));
        }
    };
    type->each = [](const void* map, const MapType::Visit& visit) {
        for (const auto& [key, value] : *static_cast<const M*>(map)) visit(key, &value);
    };
    return type;
}

template <class O, class T>
OptionalType* MakeOptional() {
    auto* type = new OptionalType;
    SetBasics<O>(*type);
    type->element = &TypeOf<T>;
    type->get = [](const void* optional) -> const void* {
        const O& o = *static_cast<const O*>(optional);
        return o ? &*o : nullptr;
    };
    // Makes room to write into. A value already there is kept, or copied if shared, so parts that
    // the writer skips stay as they were.
    type->fill = [](void* optional) -> void* {
        O& o = *static_cast<O*>(optional);
        if constexpr (std::is_same_v<O, std::shared_ptr<T>>) {
            o = o ? std::make_shared<T>(*o) : std::make_shared<T>();  // others may hold the old one
        } else {
            if (!o) o.emplace();
        }
        return &*o;
    };
    type->clear = [](void* optional) { static_cast<O*>(optional)->reset(); };
    constexpr bool isShared = std::is_same_v<O, std::shared_ptr<T>>;
    type->read = [](const void* optional) -> Value {
        const O& o = *static_cast<const O*>(optional);
        if constexpr (isShared)
            return o;  // the same one, not a copy, and it stays alive
        else
            return o ? Value(TypeOf<T>(), &*o) : Value();
    };
    type->holds = [](const Value& value) {
        return value.Is<std::conditional_t<std::is_base_of_v<Referable, T>, T*, T>>();
    };
    type->write = [](void* optional, const Value& value) {
        O& o = *static_cast<O*>(optional);
        // A shared_ptr can hold an address and yet own nothing; it then tests as true, and only
        // use_count tells.
        o = value.As<O>();
        if constexpr (isShared)
            if (o.use_count() == 0) o.reset();  // a mere reference can't be shared
        // Empty counts as success only if none was asked for. The old content is gone even when
        // this returns false.
        return o || value.IsNone();
    };
    return type;
}

// ---- References

template <class T>
ReferenceType* MakeReference() {
    static_assert(sizeof(T) > 0, "include the header of the class that this Ref points to");
    auto* type = new ReferenceType;
    SetBasics<Ref<T>>(*type);
    type->target = std::is_same_v<Object, T>         ? ReferenceType::ToObject
                   : std::is_base_of_v<Behaviour, T> ? ReferenceType::ToBehaviour
                   : std::is_base_of_v<Asset, T>     ? ReferenceType::ToAsset
                                                     : ReferenceType::ToOther;
    type->targetId = &typeid(T);
    // Null once the target is gone. An interface that isn't a Referable itself is cast across at
    // run time, which needs a virtual function in T.
    type->get = [](const void* reference) -> Referable* {
        T* target = static_cast<const Ref<T>*>(reference)->Get();
        if constexpr (std::is_base_of_v<Referable, T>)
            return const_cast<std::remove_const_t<T>*>(target);
        else
            return dynamic_cast<Referable*>(target);
    };
    // A target of the wrong class empties the reference and returns false; setting null succeeds.
    type->set = [](void* reference, Referable* target) {
        T* fitting = dynamic_cast<T*>(target);
        *static_cast<Ref<T>*>(reference) = fitting;
        return fitting || !target;
    };
    // Unlike set, this doesn't check the class when T is a Referable: the target must be a T
    // already, or null.
    type->relink = [](void* reference, Referable* target) {
        if constexpr (std::is_base_of_v<Referable, T>)
            *static_cast<Ref<T>*>(reference) = static_cast<T*>(target);
        else
            *static_cast<Ref<T>*>(reference) = dynamic_cast<T*>(target);
    };
    return type;
}

// ---- Methods

// How an argument reaches a parameter.
template <class T>
struct Parameter {
    static constexpr Type::Getter type = &TypeOf<T>;
    static T From(const Value& argument) { return argument.As<T>(); }
};
template <class T>
struct Parameter<T*> {
    static constexpr Type::Getter type = &TypeOf<Ref<T>>;
    static T* From(const Value& argument) { return argument.As<T*>(); }
};
// More special than T*, so pointers to const come here; they stand for things found by name, and T
// needs the Find that Maker<const T*> asks for.
template <class T>
struct Parameter<const T*> {
    static constexpr Type::Getter type = &TypeOf<const T*>;
    static const T* From(const Value& argument) { return argument.As<const T*>(); }
};
template <class T>
struct Parameter<std::shared_ptr<T>> {
    static constexpr Type::Getter type = &TypeOf<Ref<T>>;
    static std::shared_ptr<T> From(const Value& argument) { return argument.As<std::shared_ptr<T>>(); }
};
template <class T>
struct Parameter<Ref<T>> : Parameter<T*> {};
// From returns a std::string that lives until the call ends; a method that keeps the view longer
// must copy the text.
template <>
struct Parameter<std::string_view> : Parameter<std::string> {};

// Spreads the array over the parameters, argument i going to parameter i, without checking how
// many there are. The conversions may run in any order. For a static function, object is ignored.
template <class C, auto pointer, class R, class... P, size_t... i>
R CallMethod(void* object, [[maybe_unused]] const Value* arguments, std::index_sequence<i...>) {
    if constexpr (std::is_member_function_pointer_v<decltype(pointer)>)
        return (static_cast<C*>(object)->*pointer)(Parameter<std::remove_cvref_t<P>>::From(arguments[i])...);
    else
        return pointer(Parameter<std::remove_cvref_t<P>>::From(arguments[i])...);
}

template <class C, auto pointer, bool isConst, class R, class... P>
Method MakeMethod(std::string_view name) {
    constexpr bool isRoutine = std::is_same_v<R, Routine>;
    Method method{name, {Parameter<std::remove_cvref_t<P>>::type...}, false, nullptr, nullptr};
    method.isGetter = isConst && sizeof...(P) == 0 && !std::is_void_v<R> && !isRoutine;
    // Exactly one of start and call is set: start for a Routine, call for the rest.
    if constexpr (isRoutine)
        method.start = [](void* object, const Value* arguments) -> R {
            return CallMethod<C, pointer, R, P...>(object, arguments, std::index_sequence_for<P...>());
        };
    else
        method.call = [](void* object, const Value* arguments) -> Value {
            if constexpr (std::is_void_v<R>) {
                CallMethod<C, pointer, R, P...>(object, arguments, std::index_sequence_for<P...>());
                return {};
            } else {
                return Value(
                    CallMethod<C, pointer, R, P...>(object, arguments, std::index_sequence_for<P...>()));
            }
        };
    return method;
}
template <class C, auto pointer, class Of, class R, class... P>
Method MakeMethod(std::string_view name, R (Of::*)(P...)) {
    return MakeMethod<C, pointer, false, R, P...>(name);
}
template <class C, auto pointer, class Of, class R, class... P>
Method MakeMethod(std::string_view name, R (Of::*)(P...) const) {
    return MakeMethod<C, pointer, true, R, P...>(name);
}
template <class C, auto pointer, class R, class... P>
Method MakeMethod(std::string_view name, R (*)(P...)) {
    return MakeMethod<C, pointer, true, R, P...>(name);
}

// ---- Classes

// A member `default_` is known as "default", which C++ keeps for itself.
constexpr std::string_view KnownName(std::string_view name) {
    return name.ends_with('_') ? name.substr(0, name.size() - 1) : name;
}

template <class C, class D>
void AddMember(ClassType& type) {
    constexpr auto pointer = D::pointer;
    // A static data member fits neither branch and is left out.
    if constexpr (std::is_member_object_pointer_v<decltype(D::pointer)>) {
        using T = std::remove_reference_t<decltype(std::declval<C&>().*pointer)>;
        static_assert(sizeof(pointer) == sizeof(ptrdiff_t));
        // In the Itanium C++ ABI a pointer to a data member is its byte offset, which is stored
        // here; the assert compares only the size. Fields that aren't public are kept too, with
        // the flag false.
        type.ownMembers.push_back({KnownName(D::name), (D::modifiers & boost::describe::mod_public) != 0,
                                   std::bit_cast<ptrdiff_t>(D::pointer), &TypeOf<std::remove_const_t<T>>});
    } else if constexpr (std::is_function_v<std::remove_pointer_t<decltype(D::pointer)>> ||
                         std::is_member_function_pointer_v<decltype(D::pointer)>) {
        // Methods that aren't public are left out. place counts the fields added before the
        // method, so one described after two fields gets 2 and can be merged back in order.
        if constexpr ((D::modifiers & boost::describe::mod_public) != 0)
            type.ownMethods.emplace_back(MakeMethod<C, D::pointer>(KnownName(D::name), D::pointer)).place =
                type.ownMembers.size();
    }
}

template <class C, class... D>
void AddMembers(ClassType& type, boost::describe::detail::list<D...>) {
    type.ownMembers.reserve(sizeof...(D));
    (AddMember<C, D>(type), ...);
}

template <class C, class B>
void AddBase(ClassType& type) {
    if constexpr (boost::describe::has_describe_members<B>::value) {
        constexpr uintptr_t anywhere = 1 << 16;
        // Finds the offset without an object: the address 65536 is taken for a C and cast to B; a
        // base 16 bytes in gives 65552 - 65536 = 16. Address 0 wouldn't do, since a null pointer
        // stays null in a cast. A virtual base can't be measured so, as its place is read from the
        // object.
        ptrdiff_t offset = ptrdiff_t(uintptr_t(static_cast<B*>(reinterpret_cast<C*>(anywhere))) - anywhere);
        if constexpr (std::is_base_of_v<Referable, B>)
            type.bases.push_back({&typeid(B), nullptr, offset});  // its members' types may be unknown here
        else
            type.bases.push_back({nullptr, &TypeOf<B>, offset});
    }
}

template <class C, class... D>
void AddBases(ClassType& type, boost::describe::detail::list<D...>) {
    (AddBase<C, typename D::type>(type), ...);
}

template <class C>
constexpr bool isDescribed = boost::describe::has_describe_members<C>::value;

template <class C>
ClassType* MakeClass() {
    auto* type = new ClassType;
    // Referables get no assign here and may lack a description; other classes must have one.
    if constexpr (std::is_base_of_v<Referable, C>) {
        type->id = &typeid(C);
        type->size = sizeof(C);
        type->toReferable = [](void* object) -> Referable* { return static_cast<C*>(object); };
        if constexpr (std::is_default_constructible_v<C>) type->create = []() -> void* { return new C; };
        // object is the address of the C, and its Referable part may lie elsewhere in it, so the
        // cast to C comes first. The virtual destructor then ends the whole object.
        type->destroy = [](void* object) { delete static_cast<Referable*>(static_cast<C*>(object)); };
    } else {
        SetBasics<C>(*type);
        static_assert(isDescribed<C>,
                      "this has no BOOST_DESCRIBE_CLASS or BOOST_DESCRIBE_STRUCT (base/describe.h)");
    }
    if constexpr (isDescribed<C>) {
        AddBases<C>(*type, boost::describe::describe_bases<C, boost::describe::mod_any_access>());
        AddMembers<C>(*type, boost::describe::detail::_describe_members<C>());
    }
    if constexpr (requires { C::isTuple; }) type->isTuple = C::isTuple;
    return type;
}

// ---- Which is which

template <class T>
struct Maker {
    static Type* Make() {
        // The order matters: an enumeration stays one even if it has a text form, and a class with
        // a text form is not taken apart into members.
        if constexpr (std::is_enum_v<T>) {
            return MakeEnumeration<T>();
        } else if constexpr (HasTextForm<T>) {
            auto* type = new TextFormType;
            SetBasics<T>(*type);
            type->toText = [](const void* v) { return std::string(ToText(*static_cast<const T*>(v))); };
            type->fromText = [](std::string_view text, void* v) {
                return FromText(text, *static_cast<T*>(v));
            };
            return type;
        } else {
            return MakeClass<T>();
        }
    }
};
template <class T>
struct Maker<std::vector<T>> {
    static Type* Make() { return MakeList<std::vector<T>>(); }
};
template <class T>
struct Maker<std::set<T>> {
    static Type* Make() { return MakeList<std::set<T>>(); }
};
// Only std::string keys are known; a map with other keys falls to the general Maker and, lacking a
// text form, fails its assert.
template <class T>
struct Maker<std::map<std::string, T>> {
    static Type* Make() { return MakeMap<std::map<std::string, T>, T>(); }
};
template <class T>
struct Maker<std::unordered_map<std::string, T>> {
    static Type* Make() { return MakeMap<std::unordered_map<std::string, T>, T>(); }
};
template <class T>  // a map that keeps its order
struct Maker<std::vector<std::pair<std::string, T>>> {
    static Type* Make() { return MakeMap<std::vector<std::pair<std::string, T>>, T>(); }
};
template <class T>
struct Maker<std::optional<T>> {
    static Type* Make() { return MakeOptional<std::optional<T>, T>(); }
};
template <class T>
struct Maker<std::shared_ptr<T>> {
    static Type* Make() { return MakeOptional<std::shared_ptr<T>, T>(); }
};
template <class T>
struct Maker<Ref<T>> {
    static Type* Make() { return MakeReference<T>(); }
};
template <class T>
struct Maker<const T*> {
    static Type* Make() {
        static_assert(
            requires(std::string_view name) { T::Find(name); },
            "scenes name what this points to: it needs `static const T* Find(std::string_view name)`, "
            "and its header included here");
        auto* type = new NamedType;
        SetBasics<const T*>(*type);
        type->targetId = &typeid(T);
        type->find = [](std::string_view name) -> const void* { return T::Find(name); };
        if constexpr (requires { T::StandIn(); })
            type->standIn = []() -> const void* { return T::StandIn(); };
        return type;
    }
};
}  // namespace reflect

template <class T>
const Type& TypeOf() {
    // Made on the first call, once even with several threads. Finish runs inside this
    // initialisation, so it must not ask for TypeOf of the same T, which would enter it again.
    static const Type* type = reflect::Finish(reflect::Maker<T>::Make());  // lives until the program ends
    return *type;
}
// Just declared, so that using Ref<Object> doesn't instantiate the general body, whose
// MakeReference needs the complete Object.
template <>
const Type& TypeOf<Ref<Object>>();
