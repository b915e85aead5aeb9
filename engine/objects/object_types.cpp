#include "base/register.h"
#include "engine/objects/object.h"
#include "engine/scenes/asset.h"

// What class descriptions know of objects.

Behaviour* AddBehaviour(Object& object, const Type& type) {
    if (type.kind != Type::Class || !type.create) return nullptr;
    auto* behaviour = static_cast<const ClassType&>(type).behaviour;
    return behaviour ? object.Add(*behaviour) : nullptr;
}

template <>
const Type& TypeOf<Ref<Object>>() {
    static const Type* type = reflect::MakeReference<Object>();
    return *type;
}

REGISTER(Behaviour);
REGISTER(Asset);
