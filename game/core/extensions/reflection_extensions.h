#pragma once
#include <string_view>
#include "base/value.h"

// Members by name, of everything with a described class.
namespace ReflectionExtensions {
// Sets a field or property, or calls a method, with the value when it takes one.
void SetMemberValue(std::string_view member, const Value& instance, const Value& value);
// Of a private field that scenes may set. None, and an error, when there is no such field.
Value GetPrivateFieldValue(std::string_view fieldName, const Value& instance);
}  // namespace ReflectionExtensions
