/*
 * Takes analytics records from static calls and holds each as a function in a first-in, first-out
 * queue until the services are ready. LogEvent, LogScreen and LogUserProperty fill the queue;
 * SendWaiting empties it, both right after a record is added and on each update. StartUp opens the
 * way once the remote config and the analytics sink are initialised. One-time keys, reported
 * errors and the current event instance live in `run`, apart from the manager, so they survive its
 * renewal. An instance must be registered and used before the next Update, which clears it.
 */
#include "services/analytics/analytics_manager.h"
#include <algorithm>
#include <set>
#include "base/call_stack.h"
#include "base/guid.h"
#include "base/json.h"
#include "base/log_event.h"
#include "base/register.h"
#include "base/string_extensions.h"
#include "core/store/prefs_keys.h"
#include "core/store/tamso_prefs.h"
#include "engine/app/prefs.h"
#include "engine/app/time.h"
#include "engine/app/window.h"
#include "engine/scenes/scene.h"
#include "platform/analytics_service.h"
#include "profile/user_profile.h"
#include "services/analytics/analytics_names.h"
#include "services/analytics/firebase_wrapper.h"
#include "ui/framework/loading_screen.h"

namespace {
// OnHandleLog cuts a logged error to the smaller limit first, so that it fits the limit LogError
// applies afterwards.
constexpr int longestErrorMessage = 255, longestLoggedError = 250;  // characters
constexpr size_t mostKnownErrors = 100;

// What outlives a reload.
struct Run {
    std::set<std::string> oneTimeSendKeys;
    std::set<std::string> logsSet;  // errors that were reported
    std::string lastScreenName;
    std::optional<AnalyticsEventInstance> eventInstance;
};
PerRun<Run> run;

std::string ActiveSceneName() { return Scenes::Active() ? Scenes::Active()->name : ""; }

bool IsRemoteConfigReady() {
    auto* services = FirebaseWrapper::Instance();
    return services && services->RemoteConfig() && services->RemoteConfig()->IsInit();
}

FirebaseAnalyticsWrapper* Sink() {
    return FirebaseWrapper::Instance() ? FirebaseWrapper::Instance()->Analytics() : nullptr;
}

void AddEventInstance(const std::string& eventName, AnalyticsParams& params) {
    auto add = [&](std::string_view key, const std::string& value) {
        // What the caller has set wins over the instance.
        if (!params.Find(key)) params.Set(key, value);
    };
    if (const auto& instance = run.eventInstance) {
        add("instance_id", instance->InstanceId);
        // An event named after the action would only repeat it: with the action open_chest, the
        // event open_chest gets instance_id and neither action nor target.
        if (instance->Action == eventName) return;
        add("action", instance->Action);
        if (!instance->Target.empty()) add("target", instance->Target);
    } else if (!params.Find("instance_id")) {
        LogWarning("Missing AnalyticsEventInstance for event: ", eventName, " params:", params.ToJson());
    }
}
}  // namespace

Routine AnalyticsManager::StartUp() {
    _sessionId = ToText(Guid::New());
    // Removing first keeps a second run of StartUp from handling each line twice.
    onLogLine.RemoveAll(this);
    onLogLine.Add(this, &AnalyticsManager::OnHandleLog);
    Window::onLowMemory.RemoveAll(this);
    Window::onLowMemory.Add(this, OnLowMemory);
    LoadingScreen::onShown.RemoveAll(this);
    LoadingScreen::onShown.Add(this, [] { LogScreen("Loading"); });

    LogInfo("Waiting for FirebaseRemoteConfigWrapper");
    co_await Until{IsRemoteConfigReady};
    LogInfo("Waiting for FirebaseAnalyticsWrapper");
    co_await Until{[] { return Sink() && Sink()->IsInit(); }};
    if (std::string group; FirebaseWrapper::Instance()->RemoteConfig()->TryToGetString("group_name", group)) {
        ABTestGroupName = group;
        LogInfo("AB TEST GROUP: ", group);
    }
    _isInit = true;
    LogGameInitialization();
    LogCheckpoint(AnalyticsCheckpointType::FirstSession);

    // The profile is awaited only after sending has been allowed, so records don't depend on a
    // login.
    co_await Until{[] { return UserProfile::Current(); }};
    AnalyticsService::Instance().SetCrashKey("UserId", UserProfile::Current()->PlayFabId);
}

void AnalyticsManager::Update() {
    ClearCurrentEventInstance();
    SendWaiting();
}

AnalyticsManager* AnalyticsManager::Existing() {
    if (!Instance()) ::LogError("Missing AnalyticsManager instance");
    return Instance();
}

// Asking uses the key up: insert reports true just the first time.
bool AnalyticsManager::IsFirstOfRun(const std::string& key) { return run.oneTimeSendKeys.insert(key).second; }

bool AnalyticsManager::CheckIfCanUse() const { return _isInit && _blockAnalyticsTill < Time::SinceStart(); }

void AnalyticsManager::BlockAnalyticsForTime(float seconds) {
    // Records wait during the block and aren't lost. The latest call decides, even if it ends
    // sooner: 30 seconds asked for at 100 blocks until 130, but 5 more asked for at 110 bring that
    // down to 115.
    if (Instance()) Instance()->_blockAnalyticsTill = Time::SinceStart() + seconds;
}

void AnalyticsManager::Queue(std::function<void()> send) {
    _waiting.push_back(std::move(send));
    SendWaiting();
}

void AnalyticsManager::SendWaiting() {
    // Sink is tested before each record because the queued functions dereference it unchecked.
    while (!_waiting.empty() && CheckIfCanUse() && Sink()) {
        auto send = std::move(_waiting.front());
        _waiting.pop_front();  // first: sending may log an error, which is one more record
        send();
    }
}

void AnalyticsManager::LogEvent(std::string eventName, AnalyticsParams eventParams, bool oneTimeEvent,
                                bool ignoreInstanceId) {
    AnalyticsManager* self = Existing();
    // The manager is checked first, so a call without one doesn't use up the one-time key.
    if (!self || (oneTimeEvent && !IsFirstOfRun(eventName))) return;
    // Copied now and not on sending: by then Update may have cleared the instance.
    if (!ignoreInstanceId) AddEventInstance(eventName, eventParams);
    std::erase_if(eventParams.entries,
                  [](const auto& entry) { return std::holds_alternative<std::monostate>(entry.second); });
    self->Queue([self, name = std::move(eventName), params = std::move(eventParams)]() mutable {
        self->Send(std::move(name), std::move(params));
    });
}

void AnalyticsManager::Send(std::string eventName, AnalyticsParams eventParams) {
    // The action moves into the name: an activity with action=open is sent as activity_open
    // without an action parameter. An empty action is just removed.
    if (eventName == "activity" || eventName == "checkpoint") {
        auto* action = std::get_if<std::string>(eventParams.Find("action"));
        if (action && !action->empty()) eventName += "_" + *action;
        eventParams.Remove("action");
    }
    // Added on sending, so records queued before StartUp made the id carry it too.
    eventParams.Set("custom_session_id", _sessionId);
    Sink()->SendEvent(eventName, eventParams);
    if (logEvents) LogInfo("[Analytics] ", eventName, " ", eventParams.ToJson());
}

void AnalyticsManager::LogScreen(std::string screenName) {
    AnalyticsManager* self = Existing();
    if (!self) return;
    // Set at once rather than queued, so a crash or low memory during the wait is reported with
    // the latest screen.
    run.lastScreenName = screenName;
    AnalyticsService::Instance().SetCrashKey("Screen", ActiveSceneName() + ":" + screenName);
    self->Queue([self, name = std::move(screenName)] {
        Sink()->SendScreen(name);
        if (self->logEvents) LogInfo("[Analytics] Screen ", name);
    });
}

void AnalyticsManager::LogUserProperty(AnalyticsUserProperty name, std::string value) {
    AnalyticsManager* self = Existing();
    if (!self) return;
    self->Queue([self, name, value = std::move(value)] {
        Sink()->SendUserProperty(AnalyticsNames::OfUserProperty(name), value);
        if (self->logEvents) LogInfo("[Analytics] UserProperty ", AnalyticsNames::Of(name), ": ", value);
    });
}

void AnalyticsManager::LogCheckpoint(AnalyticsCheckpointType checkpoint) {
    if (!Existing()) return;
    std::vector<std::string> sent;  // none, when what was stored can't be read
    FromJson(Prefs::GetString(PrefsKeys::AnalyticsOneTimeKeys), sent);
    std::string name = AnalyticsNames::Of(checkpoint);
    if (std::ranges::count(sent, name)) return;
    sent.push_back(name);
    // Stored before the record is queued: if the game ends while that still waits, the checkpoint
    // is not sent again.
    Prefs::SetString(PrefsKeys::AnalyticsOneTimeKeys, ToJson(sent));
    Prefs::Save();
    LogEvent("checkpoint", {{"action", name}});
}

void AnalyticsManager::LogError(std::string category, std::string_view message, std::string instanceId) {
    AnalyticsParams params{{"category", std::move(category)},
                           {"message", Truncate(message, longestErrorMessage)}};
    if (!instanceId.empty()) params.Set("instance_id", std::move(instanceId));
    // The one-time key is the name error_log, shared by all categories and messages.
    LogEvent("error_log", std::move(params), true);
}

void AnalyticsManager::OnHandleLog(const LogLine& line) {
    if (line.level != LogLevel::Error || run.logsSet.contains(line.text)) return;
    // The test comes before the insertion, so the set grows to 101 texts; the next new one empties
    // it and becomes its only entry. Texts seen earlier then count as new again.
    if (run.logsSet.size() > mostKnownErrors) run.logsSet.clear();
    // Marked before reporting, so an equal line logged while reporting stops at the check above.
    run.logsSet.insert(line.text);
    std::string stack = CallStack();
    AnalyticsService::Instance().WriteCrashLog(Concat("Error:", line.text, "[Stack]:", stack));
    LogError("Error", Truncate(Concat(line.text, " [Stack]:", stack), longestLoggedError));
}

void AnalyticsManager::OnLowMemory() {
    LogError("LowMemoryError", Concat("LowMemory at ", ActiveSceneName(), ":", run.lastScreenName));
}

const AnalyticsEventInstance& AnalyticsManager::RegisterEventInstance(std::string_view key,
                                                                      std::string forceTarget,
                                                                      std::string forceAction) {
    // Replaces the current instance; the reference holds until the next registration or clearing.
    return run.eventInstance.emplace(key, std::move(forceTarget), std::move(forceAction));
}

const AnalyticsEventInstance* AnalyticsManager::CurrentEventInstance() {
    return run.eventInstance ? &*run.eventInstance : nullptr;
}

void AnalyticsManager::ClearCurrentEventInstance() { run.eventInstance.reset(); }

void AnalyticsManager::LogCurrentEventInstance(AnalyticsParams eventParams) {
    if (run.eventInstance) LogEvent(run.eventInstance->Action, std::move(eventParams));
}

void AnalyticsManager::CheckIfTester(std::string publicIP) {
    IsTester = TamsoPrefs::GetInt(PrefsKeys::IsTester, 0) == 1;
    if (IsTester)
        IsTesterWasSet = true;
    else if (AnalyticsManager* self = Existing())
        self->StartRoutine(self->AskWhetherTester(std::move(publicIP)));
}

Routine AnalyticsManager::AskWhetherTester(std::string publicIP) {
    co_await Until{IsRemoteConfigReady};
    std::string text;
    FirebaseWrapper::Instance()->RemoteConfig()->TryToGetString("tester_ips", text);
    LogInfo("[Analytics] Tester IPs: ", text);
    std::vector<std::string> addresses;
    if (FromJson(text, addresses) && std::ranges::count(addresses, publicIP)) {
        IsTester = true;
        // Stored so that the next CheckIfTester has its answer without the remote config.
        TamsoPrefs::SetInt(PrefsKeys::IsTester, 1);
        if (UserProfile::IsLoggedIn && !UserProfile::IsTester) UserProfile::SetTester();
    }
    // Also set when the address isn't listed or the list can't be read: it means that the question
    // is settled, not that this is a tester.
    IsTesterWasSet = true;
}

REGISTER(AnalyticsManager);
