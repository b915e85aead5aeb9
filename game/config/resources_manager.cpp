/*
 * Makes up names for bots: mostly "Guest_" with six random characters, otherwise a first name from
 * one of two text resources with a name on each line.
 */
#include "config/resources_manager.h"
#include "base/random.h"
#include "base/string_extensions.h"
#include "core/collections/weight_randomizer.h"
#include "engine/scenes/resources.h"

namespace {
constexpr std::string_view letters = "ABCDEF123456789";
constexpr int letterCount = 6;

std::vector<std::string> LoadNames(const char* resource) {
    std::string text;
    return Resources::ReadText(resource, text) ? SplitToList(text, '\n') : std::vector<std::string>();
}

std::string GuestName() {
    std::string name = "Guest_";
    for (int i = 0; i < letterCount; ++i)
        name += letters[size_t(SharedRandom::Range(0, int(letters.size())))];
    return name;
}

std::string FirstName() {
    // Both lists are read at the first call and then kept. A resource that can't be read gives an
    // empty list, and a guest name takes its place.
    static const std::vector<std::string> femaleNames = LoadNames("FemaleNames");
    static const std::vector<std::string> maleNames = LoadNames("MaleNames");
    // The upper bound is excluded, so this draws 0 or 1.
    const auto& names = SharedRandom::Range(0, 2) ? femaleNames : maleNames;
    return names.empty() ? GuestName() : names[size_t(SharedRandom::Range(0, int(names.size())))];
}
}  // namespace

std::string ResourcesManager::LoadBotName() {
    // Weights of 15 and 5 make three names in four guest names.
    WeightRandomizer<std::string (*)()> avatarRandomizer({{GuestName, 15}, {FirstName, 5}});
    return avatarRandomizer.Next()();
}
