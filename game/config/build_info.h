#pragma once
#include <optional>
#include <string>
#include <string_view>
#include "core/singleton.h"
#include "core/time/serializable_date_time.h"

enum class Stage { DEV, STABLE, PRODUCTION };
BOOST_DESCRIBE_ENUM(Stage, DEV, STABLE, PRODUCTION)

enum class ServerType { Dev, Beta, Production };
BOOST_DESCRIBE_ENUM(ServerType, Dev, Beta, Production)

// The shops and devices a build can be made for. The numbers are stored with builds.
enum class ReleasePlatform {
    Unknown,
    Phone,
    PhoneLite,
    PhoneTrial,
    Android,
    AndroidLite,
    AndroidTrial,
    AndroidTablet,
    AndroidTelevision,
    AndroidPreinstalled,
    AndroidCarrier,
    AndroidDirect,
    Windows,
    WindowsShop,
    WindowsTablet,
    WindowsPreinstalled,
    Mac,
    MacShop,
    Linux,
    LinuxShop,
    LinuxHandheld,
    Web,
    WebPortal,
    WebSocial,
    Television,
    Console,
    Kiosk
};
BOOST_DESCRIBE_ENUM(ReleasePlatform, Unknown, Phone, PhoneLite, PhoneTrial, Android, AndroidLite,
                    AndroidTrial, AndroidTablet, AndroidTelevision, AndroidPreinstalled, AndroidCarrier,
                    AndroidDirect, Windows, WindowsShop, WindowsTablet, WindowsPreinstalled, Mac, MacShop,
                    Linux, LinuxShop, LinuxHandheld, Web, WebPortal, WebSocial, Television, Console, Kiosk)

// What was built. Its values stand in the template "BuildInfo".
class BuildInfo : public Singleton<BuildInfo> {
public:
    enum class Builder { SERVER, LOCAL };
    BOOST_DESCRIBE_NESTED_ENUM(Builder, SERVER, LOCAL)

    Builder builder = Builder::LOCAL;
    std::string version;  // internal
    std::string branch;
    Stage stage = Stage::DEV;
    std::string initDataVersion_DEV;
    ::ServerType ServerType = ::ServerType::Dev;
    std::string ServerAPIVersion = "1.1.0";
    std::string ReleaseVersion;  // what players see: three numbers
    SerializableDateTime ReleaseDate;
    bool ReleaseProduction = false;
    ::ReleasePlatform preferredPlatform = ::ReleasePlatform::Unknown;

    std::string FullAnalyticsVersion() const { return ReleaseVersion + "|" + branch + "|" + version; }
    ::ReleasePlatform ReleasePlatform() const;  // Android when it is unknown
    // Spare from here on: no caller in the game yet.
    std::string FullRevision() const { return version + "@" + branch; }
    std::string FullVersion();  // as it was at the first call
    std::string FullBuilder() const;
    std::string ReleasePlatformString() const;
    void SetBuilder(std::string_view builderString);  // an unknown name changes nothing
    void SetPlatformData(std::string version, std::string branch, ::ReleasePlatform platform, bool production,
                         std::string initDataVersion);
    void SetDebug(bool) {}
    std::string GetReleaseInfoString() const;
    void LogReleaseInfo() const;
    static Stage StageFromShortString(std::string_view text);
    static std::string StageToShortString(Stage stage);
    static ::ReleasePlatform PlatformFromShortString(std::string_view text);

private:
    std::string _fullVersionCached;

    BOOST_DESCRIBE_CLASS(BuildInfo, (Singleton<BuildInfo>),
                         (builder, version, branch, stage, initDataVersion_DEV, ServerType, ServerAPIVersion,
                          ReleaseVersion, ReleaseDate, ReleaseProduction, preferredPlatform),
                         (), ())
};

// Sees to it that there is a BuildInfo, and compares versions.
class VersionManager : public Singleton<VersionManager> {
public:
    void Awake() override;

    static void LoadBuildInfo();
    // -1, 0 or 1, by the three numbers. Versions of another form count as equal. None when a part is no
    // number.
    static std::optional<int> CompareVersion(std::string_view version1, std::string_view version2);
    // Spare from here on: no caller in the game yet.
    const std::string& WorkingBranch() const { return _workingBranch; }
    const std::string& WorkingVersion() const { return _workingVersion; }
    Stage WorkingStage() const { return _workingStage; }

private:
    std::string _workingBranch;
    std::string _workingVersion;
    Stage _workingStage = Stage::DEV;

    BOOST_DESCRIBE_CLASS(VersionManager, (Singleton<VersionManager>), (), (), ())
};
