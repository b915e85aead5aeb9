/*
 * Converts volume, pitch and colour values between scales, and helps with scene objects, layers,
 * logging, digests and text search. The conversions clamp before they calculate, so input beyond a
 * limit gives the same result as the limit itself. The state that outlives a call is the shared
 * random generator, which the header's unseeded Shuffle advances, and the fixed start date in
 * GetSeconds.
 */
#include "core/audio/utilities.h"
#include <algorithm>
#include <cmath>
#include <limits>
#include "core/audio/audio_constants.h"
#include "base/codec/digest.h"
#include "base/date_time.h"
#include "base/log.h"

namespace TamsoTools::Tools::Audio {

using Limits = AudioConstants;

Random Utilities::shared{int(DateTime::UtcNow().Ticks())};

// Twenty decibels are a factor of ten in amplitude: -20 gives 0.1 and 0 gives 1, as far as the
// limits admit them.
float Utilities::VolumeDecibelsToScalar(float decibels) {
    return std::pow(10.0f, std::clamp(decibels, Limits::minVolumeDB, Limits::maxVolumeDB) / 20);
}
float Utilities::VolumeScalarToDecibels(float scalar) {
    // The clamp must come before the logarithm, which is minus infinity at 0; so the lower limit
    // has to stay above 0.
    return 20 * std::log10(std::clamp(scalar, Limits::minVolumeScalar, Limits::maxVolumeScalar));
}
float Utilities::PitchSemitonesToScalar(float semitones) {
    // Twelve semitones double the frequency: 12 gives 2 and -12 gives 0.5, within the limits.
    return std::pow(2.0f, std::clamp(semitones, Limits::minPitchST, Limits::maxPitchST) / 12);
}
float Utilities::PitchScalarToSemitones(float scalar) {
    return 12 * std::log2(std::clamp(scalar, Limits::minPitchScalar, Limits::maxPitchScalar));
}
float Utilities::ColorRGBAToScalar(int value) { return float(std::clamp(value, 0, 255)) / 255; }
// The result keeps its fraction: 0.5 gives 127.5.
float Utilities::ColorScalarToRGBA(float value) { return std::clamp(value, 0.0f, 1.0f) * 255; }
bool Utilities::AreFloatsEqual(float a, float b) {
    // The tolerance is the smallest positive float, so 1 and the next float above it already count
    // as different. NaN equals nothing.
    return std::abs(a - b) <= std::numeric_limits<float>::denorm_min();
}

void Utilities::ParentSceneObject(Object* parent, Object* child) {
    if (!parent || !child) return;
    child->SetParent(parent);
    // Position and angles are relative to the parent, so they are cleared after it is set.
    child->SetLocalPosition({});
    child->SetLocalAngles({});
}

void Utilities::Log(const Object* object, std::string_view text) {
    LogInfo(object->name, "(", uintptr_t(object), "): ", text);
}
void Utilities::LogError(const Object* object, std::string_view text) {
    ::LogError(object->name, "(", uintptr_t(object), "): ", text);
}

void Utilities::AssignHierarchyLayer(Object* root, int layer) {
    root->layer = layer;
    // Depth first, through the whole tree below the root, which must not be null.
    for (Object* child : root->Children()) AssignHierarchyLayer(child, layer);
}
void Utilities::AssignHierarchyLayer(Object* root, std::string_view layer) {
    if (!layer.empty()) AssignHierarchyLayer(root, LayerByName(layer));
}
bool Utilities::IsSceneObjectInLayers(const Object* object, LayerMask layers) {
    // Bit n of the mask stands for layer n: a mask of 8 holds layer 3 alone. Null is in no layer.
    return object && (layers >> object->layer & 1);
}

int Utilities::GetSeconds() {
    static const DateTime begin(2014, 1, 1, 0, 0, 0, DateKind::Utc);
    return int(std::nearbyint((DateTime::UtcNow() - begin).TotalSeconds()));
}

std::string Utilities::ByteToString(std::string_view bytes) {
    std::string text = ToHex(bytes);
    for (char& digit : text) digit = char(std::toupper(digit));
    return text;
}
std::string Utilities::HMACMD5(std::string_view key, std::string_view message) {
    return ByteToString(HmacMd5(key, message));
}

bool Utilities::Contains(std::string_view source, std::string_view part, Comparison comparison) {
    auto same = [&](char a, char b) {
        return comparison == Comparison::Exact ? a == b : std::tolower(a) == std::tolower(b);
    };
    // An empty part is found even in an empty source, where the search alone would return begin,
    // which equals end, and so report nothing.
    return part.empty() ||
           std::search(source.begin(), source.end(), part.begin(), part.end(), same) != source.end();
}
std::optional<std::string> Utilities::TextFollowingWithSearched(std::string_view text,
                                                                std::string_view value) {
    size_t at = text.find(value);
    // An empty value would be found at 0 and give back the whole text, so it is refused.
    if (text.empty() || value.empty() || at == text.npos) return {};
    return std::string(text.substr(at));
}

}  // namespace TamsoTools::Tools::Audio
