/*
 * Declares the audio tools' static helpers and defines the templates among them: shuffling,
 * picking objects by interface, and keeping values in the preferences. The public Shuffle
 * overloads differ just in their generator, the shared one or one made from a seed, and both end
 * in the private overload that does the swapping. Save and Load mirror each other's encoding
 * steps, so a change to one needs the same change in the other.
 */
#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>
#include "base/codec/base64.h"
#include "base/json.h"
#include "engine/objects/layers.h"
#include "engine/objects/object.h"
#include "engine/app/prefs.h"
#include "base/random.h"

namespace TamsoTools::Tools::Audio {

enum class Comparison { Exact, IgnoreCase };  // of the letters A to Z

class Utilities {
public:
    static float VolumeDecibelsToScalar(float decibels);
    static float VolumeScalarToDecibels(float scalar);
    static float PitchSemitonesToScalar(float semitones);
    static float PitchScalarToSemitones(float scalar);
    static float ColorRGBAToScalar(int value);
    static float ColorScalarToRGBA(float value);
    static bool AreFloatsEqual(float a, float b);

    // Another order at every call, or the one that belongs to the seed, on every machine the same.
    template <class T>
    static void Shuffle(std::vector<T>& list) {
        Shuffle(list, shared);
    }
    template <class T>
    static void Shuffle(std::vector<T>& list, int seed) {
        // A generator of its own, so a seeded shuffle neither depends on the shared one nor
        // advances it.
        Random random(seed);
        Shuffle(list, random);
    }
    template <class T>
    static void Swap(std::vector<T>& list, int a, int b) {
        // Neither index is checked, so both must lie within the list. Equal ones leave it as it
        // was.
        std::swap(list[a], list[b]);
    }

    template <class T>
    static T* GetComponentInParents(Object* object) {
        // The object is used unchecked, so it must not be null.
        return object->FindInParents<T>();
    }
    static void ParentSceneObject(Object* parent, Object* child);  // to its parent's very place
    static void Log(const Object* object, std::string_view text);
    static void LogError(const Object* object, std::string_view text);
    static void AssignHierarchyLayer(Object* root, int layer);
    static void AssignHierarchyLayer(Object* root, std::string_view layer);
    static bool IsSceneObjectInLayers(const Object* object, LayerMask layers);

    static int GetSeconds();  // since 2014 began
    static std::string ByteToString(std::string_view bytes);
    static std::string HMACMD5(std::string_view key, std::string_view message);
    // The parameter is already a copy, so returning it is enough.
    static Vector3 Clone(Vector3 vector) { return vector; }
    static bool Contains(std::string_view source, std::string_view part, Comparison comparison);
    // The text from the first place where the value stands, with it.
    static std::optional<std::string> TextFollowingWithSearched(std::string_view text,
                                                                std::string_view value);
    template <class Interface, class T>
    static std::vector<Interface*> GetInterfaces(const std::vector<T*>& objects) {
        static_assert(std::is_abstract_v<Interface>, "Specified type is not an interface!");
        std::vector<Interface*> found;
        // The cast gives null for an object without the interface and for a null entry, so both
        // are left out. The rest keep their order, and the result owns none of them.
        for (T* object : objects)
            if (auto* as = dynamic_cast<Interface*>(object)) found.push_back(as);
        return found;
    }

    // Files of the content get all their processing when the game is built.
    static void GetAtPathAndProccess(std::string_view /*path*/) {}
    // The process is accepted but not called.
    template <class Process>
    static void GetAtPathAndProccess(std::string_view /*path*/, Process) {}

    template <class T>
    static void Save(std::string_view key, const T& value) {
        // First JSON, then Base64, so what is stored is a single line of plain characters whatever
        // the value contains.
        Prefs::SetString(key, ToBase64(ToJson(value)));
    }
    template <class T>
    static std::optional<T> Load(std::string_view key) {
        auto text = FromBase64(Prefs::GetString(key));
        // T needs a default constructor, because the JSON is read into an existing value.
        T value{};
        // The order matters: the text may be read only once the decoding is known to have
        // succeeded. A failure in either step gives none, not a half-filled value.
        if (!text || !FromJson(*text, value)) return {};
        return value;
    }

private:
    // Lives as long as the program, and every unseeded shuffle moves it on.
    static Random shared;

    template <class T>
    static void Shuffle(std::vector<T>& list, Random& random) {
        // Settles the list from the back. With three items, one of places 0 to 2 goes to place 2,
        // then one of 0 and 1 goes to place 1, and the first is left over. An item may be swapped
        // with itself. Lists of none or one draw nothing. Changing the number or order of draws
        // changes the order that a seed stands for.
        for (int n = int(list.size()); n > 1; --n) Swap(list, random.Next(n), n - 1);
    }
};

}  // namespace TamsoTools::Tools::Audio
