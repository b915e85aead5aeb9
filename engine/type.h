#pragma once
#include <string_view>

// The run-time description of a type: its name, its members, and how to read, write and copy its values.
// engine/reflect/type_info.h says what is in it.
struct Type;

// Known for numbers, texts, enumerations, lists, and every class with a REGISTER line.
template <class T>
const Type& TypeOf();

const Type* FindType(std::string_view name);  // none when no class of this name is registered
