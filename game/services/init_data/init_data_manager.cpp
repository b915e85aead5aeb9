#include "services/init_data/init_data_manager.h"
#include "backend/requests/startup_requests.h"
#include "base/json.h"
#include "base/register.h"
#include "config/arena_set.h"
#include "config/init_data.h"
#include "core/global_manager.h"

namespace {
InitDataVersionCheckerManager& Checker() { return *Ref(GlobalManager::InitDataVersionCheckerManager()); }
}  // namespace

void InitDataManager::Init() {
    std::vector<std::string>& keys = Checker().listOfNotUpdatedConfigsKeys;
    keys.insert(keys.end(), {"Promotions", "MatchMaking"});  // fresh at every start
    Fetch();
}

void InitDataManager::Fetch() {
    auto request = std::make_shared<PlayFabGetInitDataRequest>();
    request->KeysToRequest = Checker().listOfNotUpdatedConfigsKeys;
    request->Call(this, [this](const auto& response) {
        if (response && response->Status == 0) Merge(response->Result);
    });
}

void InitDataManager::Merge(const InitDataCache::Sections& fetched) {
    if (fetched.empty()) LogInfo("No configs has arrived from playFab");
    InitDataCache::Sections sections = Checker().CachedSections();
    for (const auto& [key, text] : fetched) {
        LogInfo("Applying new config from playFab NAME: ", key);
        sections[key] = text;
    }
    Checker().Save(sections);
    Fill(sections);
}

void InitDataManager::Fill(const InitDataCache::Sections& sections) {
    for (const auto& [key, text] : sections)
        if (std::string error; !_initData->ReadSection(key, text, error))
            LogError("[InitDataManager] [OnGetTitleData] ERROR when deserializing ", key, " ", error);
    _arenaSet->Fill(_initData->ArenaConfig);
    _isInit = true;
    LogInfo("[InitDataManager] Initialization SUCCESS");
}

void InitDataManager::TestInititaion() {
    if (Checker().listOfNotUpdatedConfigsKeys.empty())
        Fill(Checker().CachedSections());
    else
        Fetch();
}

void InitDataManager::SetFieldValue(const Value& target, std::string_view field, std::string_view text) {
    const Member* member = static_cast<const ClassType&>(*target.GetType()).Find(field);
    if (!member || !member->isPublic) return LogError("[InitDataManager] There is no field ", field);
    const Type& type = member->type();
    void* into = member->In(const_cast<void*>(target.Data()));
    const bool isNumber = type.kind == Type::Integer || type.kind == Type::Float;
    if (type.kind != Type::Bool && type.kind != Type::Text && !isNumber) {
        if (std::string error; !json_detail::Read(text, type, into, &error))
            LogError("[InitDataManager] The field ", field, " can't be read: ", error);
        return;
    }
    try {
        Value(text).ConvertTo(type).Write(type, into);
    } catch (const std::exception&) {
        (isNumber ? Value(0) : Value(false)).ConvertTo(type).Write(type, into);
    }
}

REGISTER(InitDataManager);
