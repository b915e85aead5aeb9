/*
 * Reaches members through the type description that a value carries.
 */
#include "spare/core/extensions/reflection_extensions.h"
#include "base/log.h"
#include "engine/objects/by_name.h"

// An unknown member is passed over in silence, unlike in GetPrivateFieldValue.
void ReflectionExtensions::SetMemberValue(std::string_view member, const Value& instance,
                                          const Value& value) {
    if (NamedMember found = NamedMember::Find(instance, member)) found.Command(value);
}

Value ReflectionExtensions::GetPrivateFieldValue(std::string_view fieldName, const Value& instance) {
    const Type* type = instance.GetType();
    if (type && type->kind == Type::Class) {
        const Member* field = static_cast<const ClassType*>(type)->Find(fieldName);
        // A public field counts as not found, and so does anything in a value without a class
        // type; both end at the error below.
        if (field && !field->isPublic) return Value(field->type(), field->In(instance.Data()));
    }
    LogError("Field not found! Name: ", fieldName, ", searched in class: ", type ? type->name : "none", ".");
    return {};
}
