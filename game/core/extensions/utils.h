#pragma once
#include <cmath>
#include <cstdint>
#include <functional>
#include <limits>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>
#include "base/math/vector.h"
#include "base/random.h"
#include "base/type.h"
#include "engine/objects/routine.h"

namespace Utils {

std::vector<float> SerializeVector3(Vector3 v);
Vector3 DeSerializeVector3(const std::vector<float>& a);

// Two devices that know the same text get the same seed from it.
std::string ComputeHash(std::string_view input);  // the 32 bytes of SHA-256
int32_t GetHashInt(std::string_view bytes);
std::string GetHashString(std::string_view bytes);  // capital hexadecimal digits

std::string GetFirstWord(std::string_view text);
std::string Bold(std::string_view text);
enum class Comparison { Exact, IgnoreCase };  // of the letters A to Z
bool Contains(std::string_view source, std::string_view part, Comparison comparison);

// The same order on every device whose generator stands at the same place.
template <class T>
void Shuffle(Random& rng, std::vector<T>& list) {
    for (int n = int(list.size()); n > 1; --n) std::swap(list[size_t(n - 1)], list[size_t(rng.Next(n))]);
}
// The order that belongs to the seed, which may be 0. For one that nothing depends on: Randomize.
template <class T>
void Shuffle(std::vector<T>& list, int seed) {
    Random random(seed);
    Shuffle(random, list);
}

// The element whose value is nearest to the target; none in an empty list. Distances count by their whole
// part once an element is taken, so within 1 the first one stays.
template <class T, class Selector>
const T* ClosestTo(const std::vector<T>& list, Selector selector, float target) {
    const T* closest = nullptr;
    float best = std::numeric_limits<float>::max();
    for (const T& element : list) {
        float distance = std::fabs(selector(element) - target);
        if (best <= distance) continue;
        closest = &element;
        best = std::trunc(distance);
    }
    return closest;
}
// Spare from here on: no caller in the game yet.
std::string HMACMD5(std::string_view key, std::string_view message);  // in such digits
int GetSeconds();                                                     // since 2014 began
// The text from the first place where the value stands, with it.
std::optional<std::string> TextFollowingWithSearched(std::string_view text, std::string_view value);
template <class Interface, class T>
std::vector<Interface*> GetInterfaces(const std::vector<T*>& objects) {
    static_assert(std::is_abstract_v<Interface>, "Specified type is not an interface!");
    std::vector<Interface*> found;
    for (T* object : objects)
        if (auto* as = dynamic_cast<Interface*>(object)) found.push_back(as);
    return found;
}
// Every registered class that derives from T, but not T itself.
template <class T>
std::vector<const Type*> FindAllDerivedTypes() {
    return TypesDerivedFrom(TypeOf<T>());
}
Routine CallAfter(std::function<void()> method, float time);  // seconds of game time
}  // namespace Utils
