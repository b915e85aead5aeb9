/*
 * Puts the facts of a build into text, reads stages and platforms from short names, and compares
 * version numbers. VersionManager, on waking, sees to it that a BuildInfo exists and then takes
 * over its version, branch and stage. These are copies: a later change to the BuildInfo doesn't
 * reach them.
 */
#include "config/build_info.h"
#include <boost/algorithm/string.hpp>
#include <boost/describe/enum_from_string.hpp>
#include <boost/describe/enum_to_string.hpp>
#include <map>
#include "base/log.h"
#include "base/parse_number.h"
#include "base/register.h"
#include "base/string_extensions.h"
#include "engine/scenes/resources.h"

namespace {
// The keys must be in lower case, as the text is lowered before it is looked up. Several names may
// lead to one platform.
const std::map<std::string, ReleasePlatform, std::less<>> platformNames{
    {"phone", ReleasePlatform::Phone},
    {"android", ReleasePlatform::Android},
    {"droid", ReleasePlatform::Android},
    {"apk", ReleasePlatform::AndroidDirect},
    {"tablet", ReleasePlatform::AndroidTablet},
    {"windows", ReleasePlatform::Windows},
    {"win", ReleasePlatform::Windows},
    {"mac", ReleasePlatform::Mac},
    {"macos", ReleasePlatform::Mac},
    {"linux", ReleasePlatform::Linux},
    {"deb", ReleasePlatform::Linux},
    {"web", ReleasePlatform::Web},
    {"browser", ReleasePlatform::Web},
    {"tv", ReleasePlatform::Television},
    {"television", ReleasePlatform::Television},
};

// A value without a described name gives an empty text.
std::string Name(auto value) { return boost::describe::enum_to_string(value, ""); }
}  // namespace

ReleasePlatform BuildInfo::ReleasePlatform() const {
    return preferredPlatform == ::ReleasePlatform::Unknown ? ::ReleasePlatform::Android : preferredPlatform;
}

std::string BuildInfo::FullVersion() {
    // The text holds at least "@" and a space once it is made, so empty means not made yet.
    // Version "57" on branch "main" in stage DEV gives "57@main DEV", and later changes to these
    // fields don't show.
    if (_fullVersionCached.empty()) _fullVersionCached = FullRevision() + " " + Name(stage);
    return _fullVersionCached;
}

std::string BuildInfo::FullBuilder() const { return "Builder: " + Name(builder); }

std::string BuildInfo::ReleasePlatformString() const { return Name(ReleasePlatform()); }

void BuildInfo::SetBuilder(std::string_view builderString) {
    // The copy gives the text the closing zero that a string_view doesn't promise. The name must
    // match in case too: "LOCAL" is found, "Local" is not.
    if (!boost::describe::enum_from_string(std::string(builderString).c_str(), builder))
        LogError("There is no builder \"", builderString, "\"");
}

void BuildInfo::SetPlatformData(std::string version, std::string branch, ::ReleasePlatform platform,
                                bool production, std::string initDataVersion) {
    // Sets the version that players see; the internal one, which FullRevision uses, isn't touched.
    // The release date becomes the moment of this call.
    ReleaseVersion = std::move(version);
    ReleaseDate = DateTime::UtcNow();
    preferredPlatform = platform;
    this->branch = std::move(branch);
    ReleaseProduction = production;
    initDataVersion_DEV = std::move(initDataVersion);
}

std::string BuildInfo::GetReleaseInfoString() const {
    DateTime date = ReleaseDate;
    return Concat("Brickvolley ", date.Format("yyyy"),                        //
                  "\nPlatform: ", ReleasePlatformString(),                    //
                  "\nRelease Version: ", ReleaseVersion,                      //
                  ", Server: ", ServerAPIVersion,                             //
                  "\nRelease Date: ", date.Format("yyyy-MM-dd HH:mm:ss\\Z"),  //
                  "\nRelease Type: ", ReleaseProduction ? "Production" : "Development",
                  "\nRev: ", FullRevision());
}

void BuildInfo::LogReleaseInfo() const { LogInfo(GetReleaseInfoString()); }

Stage BuildInfo::StageFromShortString(std::string_view text) {
    // Case doesn't matter here. Whatever isn't recognised, an empty text included, counts as DEV.
    if (boost::iequals(text, "production") || boost::iequals(text, "prod")) return Stage::PRODUCTION;
    return boost::iequals(text, "stable") ? Stage::STABLE : Stage::DEV;
}

std::string BuildInfo::StageToShortString(Stage stage) {
    switch (stage) {
        case Stage::DEV: return "DEV";
        case Stage::STABLE: return "STAB";
        case Stage::PRODUCTION: return "PROD";
    }
    // Reached only by a number cast to Stage that is none of its values.
    throw std::invalid_argument("There is no such stage");
}

ReleasePlatform BuildInfo::PlatformFromShortString(std::string_view text) {
    auto at = platformNames.find(boost::to_lower_copy(std::string(text)));
    return at == platformNames.end() ? ReleasePlatform::Unknown : at->second;
}

void VersionManager::Awake() {
    Singleton::Awake();
    // Another instance already holds the place, so this one loads and copies nothing.
    if (Instance() != this) return;
    // Must come before the instance is asked for, since this may be what creates it.
    LoadBuildInfo();
    BuildInfo* info = BuildInfo::Instance();
    // Without the template the working values keep their defaults: empty texts and DEV.
    if (!info) return;
    _workingVersion = info->version;
    _workingBranch = info->branch;
    _workingStage = info->stage;
}

void VersionManager::LoadBuildInfo() {
    if (BuildInfo::Instance()) return;
    if (Object* buildInfo = Resources::Template("BuildInfo")) buildInfo->Copy();
}

std::optional<int> VersionManager::CompareVersion(std::string_view version1, std::string_view version2) {
    auto parts1 = SplitToList(version1, '.'), parts2 = SplitToList(version2, '.');
    // The count is checked before any part is read, so "1.2" against "1.2.3" is 0, and so is "x"
    // against "1.2.3".
    if (parts1.size() != 3 || parts2.size() != 3) return 0;
    for (int i = 0; i < 3; ++i) {
        // Parts are compared as numbers, not as text: "1.10.0" against "1.9.9" gives 1. The first
        // difference decides and later parts aren't read, so "1.2.x" against "1.3.0" is still -1.
        auto number1 = ParseNumber<int>(parts1[i]), number2 = ParseNumber<int>(parts2[i]);
        if (!number1 || !number2) return {};
        if (*number1 != *number2) return *number1 < *number2 ? -1 : 1;
    }
    return 0;
}

REGISTER(BuildInfo);
REGISTER(VersionManager);
