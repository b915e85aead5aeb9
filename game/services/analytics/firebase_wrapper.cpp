#include "services/analytics/firebase_wrapper.h"
#include "backend/backend_client.h"
#include "base/parse_number.h"
#include "base/register.h"
#include "base/string_extensions.h"
#include "platform/analytics_service.h"
#include "profile/user_profile.h"
#include "profile/user_profile_data.h"
#include "profile/user_profile_inventory.h"
#include "profile/user_profile_statistics.h"
#include "protocol/functions/title.h"
#include "services/analytics/analytics_manager.h"

namespace {
constexpr int longestText = 100;  // characters of a parameter
}

void FirebaseWrapper::Start() {
    Init();
    _analytics = std::make_unique<FirebaseAnalyticsWrapper>(this);
    _analytics->Init();
    _remoteConfig = std::make_unique<FirebaseRemoteConfigWrapper>(this);
    _remoteConfig->Init();
}

void FirebaseWrapper::Init() {
    LogInfo("[FirebaseWrapper] Initializing...");
    _isInitializing = true;
    AnalyticsService::Instance().CheckDependencies([self = Ref(this)](std::string status) {
        if (self) self->OnDependenciesChecked(status);
    });
}

void FirebaseWrapper::OnDependenciesChecked(const std::string& status) {
    _isInitializing = false;
    _isAvailable = status == AnalyticsService::available;
    if (_isAvailable)
        AnalyticsService::Instance().onDynamicLinkReceived.Add(this, &FirebaseWrapper::OnDynamicLinkReceived);
    else
        LogError("[FirebaseWrapper] Initialization failed. Could not resolve all Firebase dependencies: ",
                 status);
    _isInit = true;
}

void FirebaseWrapper::OnDynamicLinkReceived(const std::string& link) {
    if (!link.empty()) LogInfo("[FirebaseWrapper] Received dynamic link: ", link);
}

void FirebaseAnalyticsWrapper::Init() { _owner->StartRoutine(StartUp()); }

Routine FirebaseAnalyticsWrapper::StartUp() {
    co_await Until{[this] { return _owner->IsInit(); }};
    LogInfo("[FirebaseAnalyticsWrapper] Initializing Analytics...");
    if (_owner->IsAvailable())
        AnalyticsService::Instance().EnableCollection();
    else
        LogError("[FirebaseAnalyticsWrapper] Initialization failed. Firebase is not available!");
    _isInit = true;

    co_await Until{[] { return UserProfile::Current(); }};
    LogLogin();
}

void FirebaseAnalyticsWrapper::SendEvent(const std::string& eventName, const AnalyticsParams& fields) {
    if (!_owner->IsAvailable()) return;
    AnalyticsService::Parameters parameters;
    for (const auto& [key, field] : fields.entries) {
        auto add = [&]<class T>(const T& value) {
            if constexpr (std::is_floating_point_v<T>)
                parameters.emplace_back(key, double(value));
            else if constexpr (std::is_integral_v<T>)
                parameters.emplace_back(key, int64_t(value));
            else if constexpr (std::is_same_v<T, std::string>)
                parameters.emplace_back(key, Truncate(value, longestText));
        };
        std::visit(add, field);
    }
    AnalyticsService::Instance().LogEvent(eventName, parameters);
}

void FirebaseAnalyticsWrapper::SendScreen(const std::string& screenName) {
    if (_owner->IsAvailable()) AnalyticsService::Instance().SetCurrentScreen(screenName, "Screen");
}

void FirebaseAnalyticsWrapper::SendUserProperty(const std::string& propertyName, const std::string& value) {
    if (_owner->IsAvailable()) AnalyticsService::Instance().SetUserProperty(propertyName, value);
}

void FirebaseAnalyticsWrapper::LogLogin() {
    UserProfile* player = UserProfile::Current();
    if (!_owner->IsAvailable() || !player) return;
    AnalyticsService::Instance().SetUserId(player->PlayFabId);
    auto set = [](AnalyticsUserProperty property, const auto& value) {
        AnalyticsManager::LogUserProperty(property, Concat(value));
    };
    using enum AnalyticsUserProperty;
    UserProfileStatistics& statistics = *player->Statistics;
    set(PlayfabId, player->PlayFabId);
    set(UserName, player->DisplayName());
    set(IsTester, UserProfile::IsTester);
    set(ABTestGroupName, player->Data->ABTestGroupName);
    set(SoftCurrency, player->Inventory->SoftCurrency());
    set(HardCurrency, player->Inventory->HardCurrency());
    set(LifeCurrency, player->Inventory->LifeCurrency());
    set(TotalGames, statistics.TotalGames());
    set(Wins, statistics.TotalWins());
    set(Losses, statistics.TotalGames() - statistics.TotalWins());
    set(Trophies, statistics.Trophies());
    AnalyticsService::Instance().LogEvent("login", {});
}

void FirebaseRemoteConfigWrapper::Init() {
    instance = this;
    if (!IsInit()) _owner->StartRoutine(StartUp());
}

Routine FirebaseRemoteConfigWrapper::StartUp() {
    co_await Until{[this] { return _owner->IsInit(); }};
    LogInfo("[FirebaseRemoteConfigWrapper] Initializing Remote Config...");
    if (!_owner->IsAvailable()) {
        LogError("[FirebaseRemoteConfigWrapper] Initialization failed. Firebase is not available!");
        _values.emplace();
        co_return;
    }
    BackendClient::Call(
        direct::GetRemoteConfig{},
        [](const direct::GetRemoteConfig::Response& answer) { _values = answer.Values; },
        [](const BackendError&) { _values.emplace(); });
}

bool FirebaseRemoteConfigWrapper::TryToGetString(const std::string& key, std::string& value) const {
    bool isKnown = _values && _values->contains(key);
    value = isKnown ? _values->at(key) : "";
    return isKnown;
}

bool FirebaseRemoteConfigWrapper::TryToGetInt(const std::string& key, int& value) const {
    std::string text;
    auto number = TryToGetString(key, text) ? ParseNumber<int64_t>(text) : std::nullopt;
    value = int(number.value_or(-1));
    return number.has_value();
}

bool FirebaseRemoteConfigWrapper::TryToGetBool(const std::string& key, bool& value) const {
    std::string text;
    bool isKnown = TryToGetString(key, text);
    value = isKnown && TryToBool(text);
    return isKnown;
}

std::vector<std::string> FirebaseRemoteConfigWrapper::GetInitDataKeys() const {
    std::vector<std::string> keys;
    if (_values)
        for (const auto& [key, value] : *_values)
            if (key.starts_with("InitData__")) keys.push_back(key);
    return keys;
}

REGISTER(FirebaseWrapper);
