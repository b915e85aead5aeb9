/*
 * Thin inline wrappers give the audio code its own names for engine and core calls. Apart from the
 * layer change and the list swap, they alter nothing they are given; the two log functions put the
 * object's tag before the text.
 */
#pragma once
#include <cmath>
#include <limits>
#include "base/log.h"
#include "core/extensions/utils.h"
#include "spare/core/extensions/transform_extensions.h"

// The audio library's names for what the engine and the core offer.
namespace TamsoTools::Tools::Audio::Utilities {

inline bool AreFloatsEqual(float a, float b) {
    // The tolerance is the smallest positive float, so this is all but exact equality. NaN equals
    // nothing, and neither do two equal infinities, whose difference is NaN.
    return std::fabs(a - b) <= std::numeric_limits<float>::denorm_min();
}
template <class T>
void Swap(std::vector<T>& list, int a, int b) {
    // Both indices must lie within the list.
    std::swap(list[size_t(a)], list[size_t(b)]);
}
inline Vector3 Clone(Vector3 v) { return v; }
inline std::string ByteToString(std::string_view bytes) { return Utils::GetHashString(bytes); }

template <class T>
T* GetComponentInParents(const Object* object) {
    return object->FindInParents<T>();
}
inline void AssignHierarchyLayer(Object* root, int layer) { SetLayer(root, layer); }
inline void AssignHierarchyLayer(Object* root, std::string_view layerName) {
    // An empty name leaves the layers as they are.
    if (!layerName.empty()) SetLayer(root, LayerByName(layerName));
}

// An object's address tells it from others of its name.
inline std::string Tag(const Object* object) {
    return Concat(object->name, "(", reinterpret_cast<uintptr_t>(object), "): ");
}
inline void Log(const Object* object, std::string_view text) { LogInfo(Tag(object), text); }
inline void LogError(const Object* object, std::string_view text) { ::LogError(Tag(object), text); }

}  // namespace TamsoTools::Tools::Audio::Utilities
