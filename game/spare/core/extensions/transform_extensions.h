#pragma once
#include <string>
#include <utility>
#include <vector>
#include "engine/objects/layers.h"
#include "engine/objects/object.h"

// The layers that objects had before they were moved to another one.
using OldLayers = std::vector<std::pair<Ref<Object>, int>>;

void ResetLocals(Object* object);
void ParentSceneObject(Object* parent, Object* child);                 // to its parent's very place
void SetNewLayer(Object* object, int newLayer, OldLayers& oldLayers);  // with all below it
void SetLayer(Object* object, const OldLayers& layers);  // all below it get the object's own old layer
void SetLayer(Object* object, int layer);
bool IsSceneObjectInLayers(const Object* object, LayerMask layers);

template <class T>
T* GetOrAddComponent(Object* object) {
    return object->GetOrAdd<T>();
}
inline void StopRoutineAndClear(Behaviour*, RoutineHandle& routine) {
    routine.Stop();
    routine = {};
}
inline bool GetActive(const Object* object) { return object->IsActive(); }
inline std::string GetStringPath(const Object* object) { return object->Path(); }
inline std::string FullHierachyName(const Object* object) { return object->Path(); }

// The object that stands for a value of an enumeration.
template <class Enumeration>
requires std::is_enum_v<Enumeration> Object* At(const std::vector<Ref<Object>>& objects, Enumeration value) {
    return objects.at(size_t(value));
}
