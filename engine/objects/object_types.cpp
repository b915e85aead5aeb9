#include "base/register.h"
#include "engine/objects/object.h"
#include "engine/scenes/asset.h"

// What class descriptions know of objects.

template <>
const Type& TypeOf<Ref<Object>>() {
    static const Type* type = reflect::MakeReference<Object>();
    return *type;
}

REGISTER(Behaviour);
REGISTER(Asset);
