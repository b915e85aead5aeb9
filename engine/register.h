#pragma once
#include "engine/reflect/describe_type.h"  // IWYU pragma: export

// Makes a described class known by name. Once, at the end of its source file.
#define REGISTER(Class)                   \
    template const Type& TypeOf<Class>(); \
    [[maybe_unused]] static const bool registered##Class = (TypeOf<Class>(), true)
