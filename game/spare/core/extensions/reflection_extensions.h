#pragma once
#include <boost/describe/members.hpp>
#include <boost/mp11/algorithm.hpp>
#include <string_view>
#include "base/log.h"
#include "base/value.h"

// Members by name, of everything with a described class.
namespace ReflectionExtensions {
// Sets a field or property, or calls a method, with the value when it takes one.
void SetMemberValue(std::string_view member, const Value& instance, const Value& value);
// Of a private field that scenes may set. None, and an error, when there is no such field.
Value GetPrivateFieldValue(std::string_view fieldName, const Value& instance);
// What a method answers that isn't public, but described. None, and an error, when there is no such method.
template <class T, class C>
Value GetPrivatePropertyValue(std::string_view propertyName, const C& instance);
}  // namespace ReflectionExtensions

template <class T, class C>
Value ReflectionExtensions::GetPrivatePropertyValue(std::string_view propertyName, const C& instance) {
    using namespace boost::describe;
    using Methods = describe_members<C, mod_private | mod_protected | mod_function | mod_inherited>;
    Value found;
    boost::mp11::mp_for_each<Methods>([&](auto method) {
        if constexpr (requires { T((instance.*method.pointer)()); })
            if (propertyName == method.name) found = T((instance.*method.pointer)());
    });
    if (found.IsNone())
        LogError("Property not found! Name: ", propertyName, ", return value type: ", TypeOf<T>().name,
                 ", searched in class: ", TypeOf<C>().name, ".");
    return found;
}
