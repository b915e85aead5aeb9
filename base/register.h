#pragma once
#include "base/reflect/describe_type.h"  // IWYU pragma: export

struct BehaviourClass;
template <class T>
const BehaviourClass& BehaviourClassOf();

namespace reflect {
template <class T>
bool Register() {
    static_assert(isDescribed<T>, "this class has no BOOST_DESCRIBE_CLASS (base/describe.h)");
    if constexpr (std::is_base_of_v<Behaviour, T> && !std::is_same_v<Behaviour, T>)
        Register(TypeOf<T>(), &BehaviourClassOf<T>());
    else
        Register(TypeOf<T>(), nullptr);
    return true;
}
}  // namespace reflect

// Makes a described class known by name. Once, at the end of its source file, outside all namespaces.
#define REGISTER(...)                                                           \
    template const Type& TypeOf<__VA_ARGS__>();                                 \
    [[maybe_unused]] static const bool REGISTER_NAME(registered, __COUNTER__) = \
        reflect::Register<__VA_ARGS__>()

// Another name for a member, where scenes use one: REGISTER_ALIAS(Profile, SC, SoftCurrency).
#define REGISTER_ALIAS(Class, alias, name)                                      \
    [[maybe_unused]] static const bool REGISTER_NAME(registered, __COUNTER__) = \
        (static_cast<const ClassType&>(TypeOf<Class>()).AddAlias(#alias, #name), true)
#define REGISTER_NAME(a, b) REGISTER_JOIN(a, b)
#define REGISTER_JOIN(a, b) a##b
