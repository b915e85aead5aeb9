#include "services/init_data/init_data_cache.h"
#include "backend/backend_client.h"
#include "base/json.h"
#include "core/store/compression_helper.h"
#include "core/store/prefs_keys.h"
#include "core/store/tamso_prefs.h"
#include "services/init_data/init_data_manager.h"

namespace {
constexpr auto versionsKey = InitDataVersionCheckerManager::INIT_DATA_VERSION_STATUS_KEY;

std::string OfThisServer(std::string_view key) { return Concat(key, "_", BackendClient::ServerKey()); }

std::string Read(std::string_view key) {
    std::string packed = TamsoPrefs::GetString(OfThisServer(key));
    return packed.empty() ? "" : CompressionHelper::Decompress(packed);
}

void Write(std::string_view key, std::string_view text) {
    TamsoPrefs::SetString(OfThisServer(key), CompressionHelper::Compress(text),
                          TamsoPrefs::ContainerType::FileEncrypted);
    TamsoPrefs::Save();
}
}  // namespace

std::optional<InitDataCache::Sections> InitDataCache::ReadSections() {
    Sections sections;
    if (!FromJson(Read(PlayerPrefsKeys::INIT_DATA_CACHED), sections) || sections.empty()) return {};
    return sections;
}

void InitDataCache::WriteSections(const Sections& sections) {
    Write(PlayerPrefsKeys::INIT_DATA_CACHED, ToJson(sections));
}

std::string InitDataCache::ReadVersions() { return Read(versionsKey); }

// Unless the disk has refused the sections: they are then fetched again.
void InitDataCache::WriteVersions(const std::string& versions) {
    if (TamsoPrefs::Save()) Write(versionsKey, versions);
}

void InitDataCache::ForgetVersions() {
    TamsoPrefs::SetString(OfThisServer(versionsKey), "");
    TamsoPrefs::Save();
}
