#include "services/analytics/analytics_types.h"
#include <algorithm>
#include "base/date_conversions.h"
#include "base/json.h"
#include "base/text.h"
#include "config/time_manager.h"
#include "core/store/md5_encoder.h"
#include "profile/user_profile.h"
#include "services/analytics/analytics_names.h"
#include "services/login/device_id.h"

namespace {
constexpr size_t longestInstanceId = 64, longestDeviceId = 32;

std::string NewInstanceId(std::string_view key) {
    std::string player = UserProfile::Current() ? UserProfile::Current()->PlayFabId : DeviceId::Get();
    if (player.size() > longestDeviceId) player = MD5Encoder::Md5Sum(player);
    std::string id = Concat(key, "_", ToTimestamp(TimeManager::UtcNow()), "_", player);
    return id.substr(id.size() - std::min(id.size(), longestInstanceId));
}
}  // namespace

AnalyticsEventInstance::AnalyticsEventInstance(std::string_view key, std::string forceTarget,
                                               std::string forceAction, std::string forceInstanceId)
    : InstanceId(forceInstanceId.empty() ? NewInstanceId(key) : std::move(forceInstanceId)),
      Target(std::move(forceTarget)),
      Action(forceAction.empty() ? AnalyticsNames::OfAction(key) : std::move(forceAction)) {}

const AnalyticsValue* AnalyticsParams::Find(std::string_view key) const {
    auto entry = std::ranges::find(entries, key, &Entry::first);
    return entry == entries.end() ? nullptr : &entry->second;
}

void AnalyticsParams::Set(std::string_view key, AnalyticsValue value) {
    auto entry = std::ranges::find(entries, key, &Entry::first);
    if (entry == entries.end())
        entries.emplace_back(key, std::move(value));
    else
        entry->second = std::move(value);
}

void AnalyticsParams::Remove(std::string_view key) {
    std::erase_if(entries, [&](const Entry& entry) { return entry.first == key; });
}

std::string AnalyticsParams::ToJson() const {
    auto write = []<class T>(const T& value) -> std::string {
        if constexpr (std::is_same_v<T, std::monostate>)
            return "null";
        else
            return ::ToJson(value);
    };
    std::string members;
    for (const auto& [key, value] : entries)
        members += Concat(members.empty() ? "" : ",", ::ToJson(key), ":", std::visit(write, value));
    return "{" + members + "}";
}
