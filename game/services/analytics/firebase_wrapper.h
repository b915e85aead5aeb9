#pragma once
#include <map>
#include <memory>
#include "core/remote_config.h"
#include "core/singleton.h"
#include "engine/app/per_run.h"
#include "services/analytics/analytics_types.h"

class FirebaseWrapper;

// Hands the records to the analytics service, in its own kinds of values, and tells it who has logged in.
class FirebaseAnalyticsWrapper {
public:
    explicit FirebaseAnalyticsWrapper(FirebaseWrapper* owner) : _owner(owner) {}
    void Init();
    bool IsInit() const { return _isInit; }  // also without the service: the records are dropped then

    void SendEvent(const std::string& eventName, const AnalyticsParams& fields);
    void SendScreen(const std::string& screenName);
    void SendUserProperty(const std::string& propertyName, const std::string& value);
    void LogLogin();

private:
    FirebaseWrapper* _owner;
    bool _isInit = false;

    Routine StartUp();
};

// The values that the server sets for all players. They are fetched once in a run, and outlive a reload.
class FirebaseRemoteConfigWrapper : public RemoteConfig {
public:
    explicit FirebaseRemoteConfigWrapper(FirebaseWrapper* owner) : _owner(owner) {}
    void Init();

    bool IsInit() const override { return _values.has_value(); }
    bool TryToGetString(const std::string& key, std::string& value) const override;  // else empty
    bool TryToGetInt(const std::string& key, int& value) const override;             // else -1
    // Spare from here on: no caller in the game yet.
    bool TryToGetBool(const std::string& key, bool& value) const;  // else false
    std::vector<std::string> GetInitDataKeys() const;

private:
    static inline PerRun<std::optional<std::map<std::string, std::string>>> _values{};
    FirebaseWrapper* _owner;

    Routine StartUp();
};

// Starts the analytics service, and owns the two above. It stands on the root's own object, so that a reload
// renews it.
class FirebaseWrapper : public Singleton<FirebaseWrapper>, public IInitializable {
public:
    FirebaseAnalyticsWrapper* Analytics() const { return _analytics.get(); }  // none before its start
    FirebaseRemoteConfigWrapper* RemoteConfig() const { return _remoteConfig.get(); }

    bool IsInit() const override { return _isInit; }  // the service has answered, whatever it said
    bool IsAvailable() const { return _isAvailable; }
    void Init() override;
    void DeInit() override {}

    void Start() override;
    // Spare from here on: no caller in the game yet.
    bool IsInitializing() const { return _isInitializing; }

private:
    std::unique_ptr<FirebaseAnalyticsWrapper> _analytics;
    std::unique_ptr<FirebaseRemoteConfigWrapper> _remoteConfig;
    bool _isInitializing = false, _isInit = false, _isAvailable = false;

    void OnDependenciesChecked(const std::string& status);
    void OnDynamicLinkReceived(const std::string& link);

    BOOST_DESCRIBE_CLASS(FirebaseWrapper, (Singleton<FirebaseWrapper>), (), (), ())
};
