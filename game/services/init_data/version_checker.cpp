#include <boost/json/parse.hpp>
#include <boost/json/serialize.hpp>
#include <boost/json/value.hpp>
#include "backend/requests/startup_requests.h"
#include "base/parse_number.h"
#include "base/register.h"
#include "services/init_data/init_data_manager.h"

namespace json = boost::json;

namespace {
constexpr int tooOld = -1;  // the answer's status
constexpr auto groupKey = InitDataVersionCheckerManager::INIT_DATA_ABTESTVERSION_KEY;

// "welcomeMessage" and "PowerUpStats" come only when their versions change; "Promotions" comes every time.
const std::vector<std::string> everything = {
    "GameConfigs",        "LootboxConfigs",     "ArenaConfig",     "BallStats",      "AvatarStats",
    "LeaderboardRewards", "RarityUpgradeCosts", "Lootboxes",       "SkillsPVP",      "SkillsPVE",
    "Notifications",      "PVPFormations",      "PvEChestRewards", "OneTimeRewards", "MatchMaking"};

std::optional<json::object> ParseObject(const std::string& text) {
    boost::system::error_code error;
    json::value value = json::parse(text, error);
    return value.is_object() ? std::optional(std::move(value.get_object())) : std::nullopt;
}

std::optional<int> VersionOf(const json::value& value) {
    return ParseNumber<int>(value.is_string() ? std::string(value.get_string()) : json::serialize(value));
}

bool HasGroupChanged(const json::object& cached, const json::object& current) {
    if (!cached.contains(groupKey)) return true;
    if (current.contains(groupKey)) return cached.at(groupKey) != current.at(groupKey);
    LogError(
        "Problem with AbTestingName json comparision.\n Error message: the answer names no group.\n"
        " Problem with json: \n",
        json::serialize(cached));
    return false;
}

std::vector<std::string> ChangedSections(const json::object& cached, const json::object& current) {
    LogInfo(json::serialize(cached), " CACHED JSON OF CONFIGS");
    LogInfo(json::serialize(current), " RESPONSE JSON OF CONFIGS");
    if (HasGroupChanged(cached, current)) {
        LogInfo("REQUESTING ALL CONFIGS DUE TO ABTESTNAME CHANGE");
        return everything;
    }
    std::vector<std::string> changed;
    for (const auto& member : current) {
        std::string key(member.key());
        if (key == groupKey) continue;
        std::optional<int> version = VersionOf(member.value());
        if (!version) {
            LogError(
                "Problem with parsing json to some object or adding to list.\n"
                " Error message: its version is no integer.\n Problem with: ",
                key, "\n ");
        } else if (!cached.contains(key) || VersionOf(cached.at(key)) != version) {
            LogInfo(key, " CONFIG NEEDS TO BE UDPATED");
            changed.push_back(key);
        }
    }
    return changed;
}
}  // namespace

void InitDataVersionCheckerManager::Init() {
    listOfNotUpdatedConfigsKeys.clear();
    _cachedSections = InitDataCache::ReadSections().value_or(InitDataCache::Sections{});
    std::make_shared<PlayFabCheckForInitDataElementVersionsRequest>()->Call(
        this, [this](const auto& response) {
            if (!response) return LogError("The check of the configuration's versions got no answer");
            if (response->Status != tooOld) return Compare(response->JsonResponse);
            onGameOutdated();
            InitDataCache::ForgetVersions();
        });
}

void InitDataVersionCheckerManager::Compare(const std::string& versions) {
    std::optional<json::object> current = ParseObject(versions);
    if (!current) return LogError("The configuration's versions can't be read: ", versions);

    std::optional<json::object> cached = ParseObject(InitDataCache::ReadVersions());
    if (cached && !_cachedSections.empty()) {
        listOfNotUpdatedConfigsKeys = ChangedSections(*cached, *current);
    } else {
        LogInfo("REQUESTING ALL CONFIGS DUE TO EMPTY CACHE");
        listOfNotUpdatedConfigsKeys = everything;
    }
    _versionsToSave = listOfNotUpdatedConfigsKeys.empty() ? "" : versions;
    _isInit = true;
}

void InitDataVersionCheckerManager::Save(InitDataCache::Sections sections) {
    if (sections != _cachedSections) InitDataCache::WriteSections(sections);
    _cachedSections = std::move(sections);
    if (!_versionsToSave.empty()) InitDataCache::WriteVersions(std::exchange(_versionsToSave, ""));
}

REGISTER(InitDataVersionCheckerManager);
